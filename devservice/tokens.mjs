// Signed tokens (JWT, HS256) and random secrets.
import { createHmac, randomBytes, timingSafeEqual } from 'node:crypto';

const encode = (value) => Buffer.from(JSON.stringify(value)).toString('base64url');
const signature = (text, key) => createHmac('sha256', key).update(text).digest();

export const secret = (bytes = 32) => randomBytes(bytes).toString('base64url');

export function sign(payload, key) {
    const text = `${encode({ alg: 'HS256', typ: 'JWT' })}.${encode(payload)}`;
    return `${text}.${signature(text, key).toString('base64url')}`;
}

// Returns the contents of a token if it was signed with this key and hasn't expired, else null.
export function verify(token, key) {
    const [header, payload, given] = token.split('.');
    if (!given) return null;
    const right = signature(`${header}.${payload}`, key);
    const sent = Buffer.from(given, 'base64url');
    if (sent.length !== right.length || !timingSafeEqual(sent, right)) return null;
    const claims = JSON.parse(Buffer.from(payload, 'base64url'));
    return claims.exp > Date.now() / 1000 ? claims : null;
}
