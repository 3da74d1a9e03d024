// Notes what clients sent, so that tests can look at it. Secrets are replaced by their length or owner, and files by
// their name and size.

const secretKeys = new Set([
    'session_token',
    'google_id_token',
    'apple_id_token',
    'id_token',
    'access_token',
    'code',
    'token',
    'x-app-key',
    'x-livekit-token',
    'authorization',
    'cookie',
    'ALK',
]);
const longest = 1000; // requests: older ones are forgotten

export class RequestLog {
    #entries = [];
    #lastId = 0;
    #ownerOf;

    // `ownerOf` returns the account to which a session token belongs, or nothing.
    constructor(ownerOf) {
        this.#ownerOf = ownerOf;
    }

    add(method, endpoint, headers, query, body) {
        const entry = {
            id: ++this.#lastId,
            method,
            endpoint,
            headers: this.#masked(headers),
            query: this.#masked(query),
            body: this.#masked(body),
            status: 0,
            problems: [],
        };
        this.#entries.push(entry);
        if (this.#entries.length > longest) this.#entries.shift();
        return entry;
    }

    entries(endpoint) {
        return this.#entries.filter((entry) => !endpoint || entry.endpoint === endpoint);
    }

    clear() {
        this.#entries = [];
    }

    #masked(fields) {
        return Object.fromEntries(
            Object.entries(fields).map(([key, value]) => [
                key,
                Buffer.isBuffer(value?.bytes)
                    ? { name: value.name, size: value.bytes.length }
                    : secretKeys.has(key) && value !== ''
                      ? this.#describe(String(value))
                      : value,
            ]),
        );
    }

    #describe(secret) {
        const owner = this.#ownerOf(secret);
        return owner ? `(session of ${owner})` : `(${secret.length} characters)`;
    }
}
