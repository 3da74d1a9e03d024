// Lets tests order faults: which call goes wrong, how, and how often.
import { html, json, Refusal, Reply } from './replies.mjs';
import { bool, from, int, is, object, optional, text } from './contract.mjs';

export const faultFields = {
    endpoint: text, // as the call is named here; * for every one
    times: optional(from(1)), // until the next reset when absent
    delay_ms: optional(from(0)),
    error: optional(text), // refuses with this code, such as rate_limited, without handling the call
    status: optional(int), // answers with this status; the call is handled only for 200
    merge: optional(object), // handles the call and puts these keys into its reply
    reply: optional(object), // handles the call and answers with this instead
    body: optional(is('empty', 'html', 'cut', 'list', 'wrong_types')),
    front: optional(from(200)), // handles the call, but a page with this status is sent, as if a proxy had answered
    swallow: optional(is('drop', 'silent')), // handles the call, then drops the connection or never answers
    unhandled: optional(bool), // with reply or swallow: does not even handle the call
};

export class Faults {
    #ordered = [];

    add(fault) {
        this.#ordered.push({ ...fault, left: fault.times ?? Infinity });
    }

    clear() {
        this.#ordered = [];
    }

    // The fault for this request, if there is one: the oldest of those with `times`, else the latest of the others.
    take(endpoint) {
        const faults = this.#ordered.filter((each) => each.endpoint === endpoint || each.endpoint === '*');
        const fault = faults.find(({ left }) => left !== Infinity) ?? faults.at(-1);
        if (fault && --fault.left === 0) this.#ordered.splice(this.#ordered.indexOf(fault), 1);
        return fault;
    }
}

// Answers a request as the fault says. `handle` gives the true reply; null means that none is sent.
export async function answerWithFault(fault, handle) {
    if (fault.delay_ms) await new Promise((resolve) => setTimeout(resolve, fault.delay_ms));
    if (fault.error) return new Refusal(fault.error, fault.reply?.message ?? '', fault.reply).reply;
    const unhandled = fault.unhandled || (fault.status ?? 200) !== 200;
    const reply = unhandled ? new Reply(fault.status ?? 200, 'application/json', '{}') : await handle();
    if (fault.front) return html('<html><h1>Not found, or signed out</h1></html>', fault.front);
    return fault.swallow ? null : spoiled(reply, fault);
}

function spoiled(reply, { merge, reply: instead, body, status = 200 }) {
    const send = (value) => new Reply(reply.status, reply.headers['Content-Type'], value);
    if (instead) return json(instead, status);
    if (merge) return send(JSON.stringify({ ...JSON.parse(reply.body), ...merge }));
    switch (body) {
        case 'empty':
            return send('');
        case 'html':
            return new Reply(
                reply.status,
                'text/html',
                `<html><head><title>${reply.status}</title></head><body><h1>Bad gateway</h1></body></html>`,
            );
        case 'cut':
            return send(reply.body.subarray(0, reply.body.length / 2));
        case 'list':
            return send('[1, 2, 3]');
        case 'wrong_types':
            return send(
                JSON.stringify(JSON.parse(reply.body), (_, value) =>
                    typeof value === 'number'
                        ? String(value)
                        : typeof value === 'string'
                          ? value.length
                          : value,
                ),
            );
        default:
            return reply;
    }
}
