// What a call can answer with. A plain object is sent as JSON with status 200.

export class Reply {
    constructor(status, type, body, headers = {}) {
        this.status = status;
        this.headers = type ? { 'Content-Type': type, ...headers } : headers;
        this.body = typeof body === 'string' ? Buffer.from(body) : body;
    }
}

// A reply that is sent while it is made. `pieces` gives its parts one after the other, as long as the client listens.
export class StreamedReply extends Reply {
    constructor(type, pieces) {
        super(200, type, '');
        this.pieces = pieces;
    }

    async sendTo(response) {
        response.writeHead(this.status, this.headers);
        try {
            for await (const piece of this.pieces) {
                if (response.destroyed) return;
                response.write(piece);
            }
            response.end();
        } catch {
            response.destroy();
        }
    }
}

export const json = (value, status = 200) =>
    new Reply(status, 'application/json; charset=utf-8', JSON.stringify(value));

export const html = (text, status = 200) => new Reply(status, 'text/html; charset=utf-8', text);

export const png = (bytes) => new Reply(200, 'image/png', bytes, { 'Cache-Control': 'max-age=300' });

export const redirect = (address) => new Reply(303, null, '', { Location: address });

// A time as most replies hold it, in UTC
export const written = (ms) => new Date(ms).toISOString().slice(0, 19).replace('T', ' ');

const statusOfCode = {
    bad_request: 400,
    invalid_session: 401,
    no_google_id: 401,
    device_changed: 401,
    invalid_token: 401,
    endpoint_not_found: 404,
    name_in_use: 409,
    rate_limited: 429,
    server_error: 500,
};

// Thrown to refuse a call. `more` is added to the reply, such as detail and expires_at.
export class Refusal extends Error {
    constructor(code, message, more = {}) {
        super(message);
        this.code = code;
        this.more = more;
        this.status = statusOfCode[code] ?? 403;
    }

    get reply() {
        const { code, message, more, status } = this;
        return json({ success: false, error: code, message, ...more }, status);
    }
}
