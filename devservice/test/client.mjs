// Speaks to the service as the program does.
import { startService } from '../service.mjs';

export const appKey = 'development-key-of-32-characters';

export const b64 = (text) => `B64:${Buffer.from(text).toString('base64')}`;

// The kind service, as tests compare whole replies.
export async function startClient(test, options) {
    const service = await startService({ isKind: true, ...options });
    test.after(() => service.stop());
    return new Client(service.origin);
}

export class Client {
    constructor(origin) {
        this.origin = origin;
    }

    fetch(path, options = {}) {
        return fetch(new URL(path, this.origin), { redirect: 'manual', ...options });
    }

    async post(endpoint, body) {
        const reply = await this.fetch(endpoint.startsWith('/') ? endpoint : `/api/${endpoint}`, {
            method: 'POST',
            headers: { 'Content-Type': 'application/json; charset=utf-8', 'X-App-Key': appKey },
            body: JSON.stringify(body),
        });
        return { status: reply.status, ...(await reply.json()) };
    }

    async get(path) {
        const reply = await this.fetch(path, { headers: { 'X-App-Key': appKey } });
        return { status: reply.status, ...(await reply.json()) };
    }

    // Sends a form. A file in it is [bytes, name].
    upload(path, fields) {
        const body = new FormData();
        for (const [key, value] of Object.entries(fields))
            if (Array.isArray(value)) body.set(key, new Blob([value[0]]), value[1]);
            else body.set(key, String(value));
        return this.fetch(path, { method: 'POST', headers: { 'X-App-Key': appKey }, body });
    }

    rooms(page = 1, more = {}) {
        return this.post('get_rooms_list', { page, limit: 30, _ts: Date.now(), ...more });
    }

    async session(account = 'layla') {
        return (await this.post('/_control/sessions', { account })).session_token;
    }
}

const device = {
    device_id: 'kestrel_1',
    app_version: '1.0.27',
    persistent_id: 'p',
    app_uuid: 'u',
    platform: 'windows',
};

// Signs in, and returns a function that asks for room tokens.
export async function joinAs(client, account) {
    const session_token = await client.session(account);
    return (room_number, name = '') =>
        client.post('generate_token', {
            session_token,
            room_number,
            display_name: name && b64(name),
            ...device,
        });
}
