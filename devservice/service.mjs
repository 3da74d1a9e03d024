// The web server that all subjects (accounts, rooms, gifts, ...) share: it finds the function for a call, checks what
// was sent, makes ordered faults, and keeps the log and the state.
import { createServer } from 'node:http';
import { setTimeout as sleep } from 'node:timers/promises';
import { complaints } from './contract.mjs';
import { answerWithFault, Faults } from './faults.mjs';
import { Random } from './random.mjs';
import { html, json, Refusal, Reply } from './replies.mjs';
import { RequestLog } from './request-log.mjs';
import { isToldToRoom, Unkindness } from './unkindness.mjs';

import { accounts, ownerOf } from './accounts.mjs';
import { assistant } from './assistant.mjs';
import { cameras } from './cameras.mjs';
import { company } from './company.mjs';
import { control } from './control.mjs';
import { floor } from './floor.mjs';
import { games } from './games.mjs';
import { gifts } from './gifts.mjs';
import { joining } from './joining.mjs';
import { leaving } from './leaving.mjs';
import { media } from './media/media.mjs';
import { members } from './members.mjs';
import { moderation } from './moderation.mjs';
import { music } from './music.mjs';
import { pages } from './pages.mjs';
import { photos } from './photos.mjs';
import { pictures } from './pictures.mjs';
import { polls } from './polls.mjs';
import { profiles } from './profiles.mjs';
import { quiz } from './quiz.mjs';
import { records } from './records.mjs';
import { roomSettings } from './room-settings.mjs';
import { rooms } from './rooms.mjs';
import { settings } from './settings.mjs';
import { showcases } from './showcases.mjs';
import { signIn } from './sign-in.mjs';
import { songs } from './songs.mjs';
import { stickers } from './stickers.mjs';
import { supporters } from './supporters.mjs';
import { transitions } from './transitions.mjs';
import { userSongs } from './user-songs.mjs';
import { voiceNotes } from './voice-notes.mjs';
import { wheel } from './wheel.mjs';

// To add a subject, write a file for it and add its function here, below the subjects from whose state its own is made.
// Where two calls fit a path, the upper subject's answers.
const subjects = [
    settings,
    accounts,
    signIn,
    rooms,
    roomSettings,
    songs,
    joining,
    leaving,
    media,
    floor,
    transitions,
    music,
    userSongs,
    moderation,
    records,
    members,
    company,
    cameras,
    stickers,
    gifts,
    showcases,
    supporters,
    photos,
    voiceNotes,
    polls,
    wheel,
    games,
    assistant,
    profiles,
    quiz,
    pictures,
    pages,
    control,
];

const largestBody = 1 << 20;
const largestUpload = 32 << 20;

export class Service {
    state = {};
    faults = new Faults();
    // What simulated members do besides talking: `beat(gathering)` comes about three times a second, `hear(gathering,
    // person, message, from)` with each message that reaches one of them. A subject adds its own.
    habits = [];
    requests = new RequestLog((secret) => ownerOf(this, secret)?.key);
    #seed;
    #isKind;
    #log;
    #calls = [];
    #doors = new Map();
    #open = new Set(); // the open websockets
    #keepers = new Map();
    #server = createServer((request, response) => {
        this.#serve(request, response).catch((failure) => {
            console.error(failure);
            response.destroy();
        });
    });

    constructor({ seed, isKind, log, hasCompany, mediaServer }) {
        this.#server.on('upgrade', (request, socket, head) => {
            this.#upgrade(request, socket, head).catch((failure) => {
                console.error(failure);
                socket.destroy();
            });
        });
        this.#seed = seed;
        this.#isKind = isKind;
        this.sessionKey = `sessions of ${seed}`;
        this.#log = log;
        this.hasCompany = hasCompany;
        this.mediaServer = mediaServer; // the program of a real media server, to use it in place of our own
        for (const subject of subjects) subject(this);
    }

    // Takes any free port when the wanted one is in use.
    async start(port) {
        this.#server.keepAliveTimeout = 60_000;
        const listen = (wanted) =>
            new Promise((resolve, reject) => {
                this.#server.once('error', reject).listen(wanted, '127.0.0.1', resolve);
            });
        await listen(port).catch(() => listen(0));
        this.origin = `http://127.0.0.1:${this.#server.address().port}`;
        this.reset();
    }

    async stop() {
        const closed = new Promise((resolve) => this.#server.close(resolve));
        this.#end();
        this.#server.closeAllConnections();
        for (const socket of this.#open) socket.destroy();
        await closed;
        await this.mediaServer?.stop();
    }

    // Adds `state[name]`. `begin` makes its value at the start and after each reset; `end` closes what is open in the
    // old one.
    keep(name, begin, end = () => {}) {
        this.#keepers.set(name, { begin, end });
    }

    reset() {
        this.faults.clear();
        this.unkindness = this.#isKind ? null : new Unkindness(process.env.TAVU_UNKINDNESS ?? this.#seed);
        this.requests.clear();
        this.#end();
        for (const [name, { begin }] of this.#keepers)
            this.state[name] = begin(new Random(`${this.#seed} ${name}`));
    }

    #end() {
        for (const [name, { end }] of this.#keepers) if (this.state[name]) end(this.state[name]);
    }

    // Adds a call. `name` is its name in the API (get_rooms_list), its whole path, or a regular expression for many
    // paths, whose groups `answer` gets as `request.parts`. `fields` describes what must be sent (contract.mjs), or is
    // a function that returns the description for what was sent. With null, anything may be sent.
    get(name, fields, answer) {
        this.#calls.push({ method: 'GET', name, fields, answer });
    }

    post(name, fields, answer) {
        this.#calls.push({ method: 'POST', name, fields, answer });
    }

    // The same for the form of a web page.
    form(name, fields, answer) {
        this.#calls.push({ method: 'POST', name, fields, answer, isForm: true });
    }

    // The same for a form with a file, which `answer` gets as {name, bytes}.
    upload(name, fields, answer) {
        this.#calls.push({ method: 'POST', name, fields, answer, isUpload: true });
    }

    delete(name, fields, answer) {
        this.#calls.push({ method: 'DELETE', name, fields, answer });
    }

    // Of the calls that clients send by POST. The others only read.
    names() {
        const isOfClients = ({ method, name }) => method === 'POST' && !name.startsWith('/_control/');
        return this.#calls.filter(isOfClients).map(({ name }) => name);
    }

    // A path for websockets. `answer` gets the query, the headers and a function `accept`. It returns a reply that refuses,
    // or awaits accept(), which opens the socket and gives it.
    socket(path, answer) {
        this.#doors.set(path, answer);
    }

    async #upgrade(incoming, socket, head) {
        this.#open.add(socket);
        socket.on('close', () => this.#open.delete(socket)).on('error', () => {});
        const address = new URL(incoming.url, this.origin);
        const endpoint = address.pathname;
        const query = Object.fromEntries(address.searchParams);
        const entry = this.requests.add('GET', endpoint, incoming.headers, query, {});
        const fault = this.faults.take(endpoint);
        const accept = async () => {
            const { WebSocketServer } = await import('ws');
            return new Promise((resolve) => {
                new WebSocketServer({ noServer: true }).handleUpgrade(incoming, socket, head, resolve);
            });
        };
        const enter = this.#doors.get(endpoint) ?? (() => new Reply(404, 'text/plain', 'no such path'));
        // Whoever shall be left without an answer must not be let in before.
        const reply = fault
            ? await answerWithFault({ ...fault, unhandled: Boolean(fault.swallow) }, () =>
                  enter(query, incoming.headers, accept),
              )
            : await enter(query, incoming.headers, accept);
        entry.status = reply?.status ?? (fault?.swallow ? 0 : 101);
        this.#report('GET', endpoint, entry);
        if (reply)
            socket.end(
                `HTTP/1.1 ${reply.status} Refused\r\nContent-Length: ${reply.body.length}\r\n\r\n${reply.body}`,
            );
        else if (fault?.swallow === 'drop') socket.destroy();
    }

    async #serve(incoming, response) {
        const address = new URL(incoming.url, this.origin);
        const endpoint = address.pathname.replace(/^\/api\//, '');
        const query = Object.fromEntries(address.searchParams);
        const call = this.#find(incoming.method, endpoint);
        const bytes = await readBody(incoming, call?.isUpload ? largestUpload : largestBody);
        if (!bytes) return response.destroy();
        const { body, problem } = call?.isUpload ? await parseUpload(incoming, bytes) : parseBody(incoming, bytes, call);
        const isControl = endpoint.startsWith('/_control');
        const entry = isControl
            ? { problems: [] }
            : this.requests.add(incoming.method, endpoint, incoming.headers, query, body);

        const handle = () =>
            this.#answer(call, { endpoint, query, body, headers: incoming.headers, problem }, entry);
        const fault = isControl ? null : this.faults.take(endpoint);
        const reply = fault ? await answerWithFault(fault, handle) : await handle();

        entry.status = reply?.status ?? 0;
        this.#report(incoming.method, endpoint, entry);
        if (reply?.pieces) await reply.sendTo(response);
        else if (reply)
            response
                .writeHead(reply.status, { ...reply.headers, 'Content-Length': reply.body.length })
                .end(reply.body);
        else if (fault.swallow === 'drop') incoming.socket.destroy();
    }

    #find(method, endpoint) {
        for (const call of this.#calls) {
            if (call.method !== method) continue;
            const parts = call.name instanceof RegExp ? call.name.exec(endpoint) : null;
            if (parts || call.name === endpoint) return { ...call, parts: parts?.slice(1) };
        }
        return null;
    }

    async #answer(call, request, entry) {
        const isApi = !request.endpoint.startsWith('/');
        const unkindness = isApi || request.endpoint.startsWith('/kit/') ? this.unkindness : null;
        const refuse = (refusal) => unkindness?.refusal(request.endpoint, refusal) ?? refusal.reply;
        if (!call) {
            entry.problems.push('there is no such call');
            return isApi
                ? new Refusal('endpoint_not_found', `No call ${request.endpoint}`).reply
                : html('<!doctype html><title>404</title><h1>Page not found</h1>', 404);
        }
        if (request.problem) entry.problems.push(request.problem);
        if (isApi && request.headers['x-app-key']?.length !== 32)
            entry.problems.push('the header X-App-Key must hold 32 characters');
        const sent = call.method === 'GET' ? request.query : request.body;
        const fields = typeof call.fields === 'function' ? call.fields(sent) : call.fields;
        if (fields) entry.problems.push(...complaints(sent, fields));
        if (entry.problems.length > 0) return new Refusal('bad_request', entry.problems.join('; ')).reply;
        try {
            const answer = await call.answer(sent, { ...request, parts: call.parts });
            if (unkindness && isToldToRoom(request.endpoint, sent)) await sleep(unkindness.delay(request.endpoint));
            if (answer instanceof Reply) return answer;
            const sentAs = unkindness?.answer(request.endpoint, answer) ?? answer;
            return sentAs instanceof Reply ? sentAs : json(sentAs);
        } catch (failure) {
            if (failure instanceof Refusal) return refuse(failure);
            console.error(failure);
            return new Refusal('server_error', 'The stand-in service has a fault of its own').reply;
        }
    }

    #report(method, endpoint, { status, problems }) {
        if (this.#log) console.error(`${method} ${endpoint} ${status || 'unanswered'}`);
        for (const problem of problems) console.error(`  ${endpoint}: ${problem}`);
    }
}

async function readBody(incoming, longest) {
    const chunks = [];
    let length = 0;
    try {
        for await (const chunk of incoming) {
            length += chunk.length;
            if (length > longest) return null;
            chunks.push(chunk);
        }
    } catch {
        return null; // The client went away.
    }
    return Buffer.concat(chunks);
}

function parseBody(incoming, bytes, call) {
    if (incoming.method === 'GET' || (incoming.method === 'DELETE' && bytes.length === 0))
        return { body: {} };
    const type = incoming.headers['content-type'] ?? '';
    if (call?.isForm) return { body: Object.fromEntries(new URLSearchParams(bytes.toString('utf8'))) };
    try {
        const body = JSON.parse(bytes.toString('utf8'));
        if (body?.constructor !== Object) return { body: {}, problem: 'the body must be a JSON object' };
        return type.startsWith('application/json')
            ? { body }
            : { body, problem: 'the header Content-Type must be application/json' };
    } catch {
        return { body: {}, problem: 'the body is not JSON' };
    }
}

async function parseUpload(incoming, bytes) {
    try {
        const form = await new Response(bytes, { headers: { 'Content-Type': incoming.headers['content-type'] } }).formData();
        const body = {};
        for (const [key, value] of form)
            body[key] =
                typeof value === 'string'
                    ? value
                    : { name: value.name, bytes: Buffer.from(await value.arrayBuffer()) };
        return { body };
    } catch {
        return { body: {}, problem: 'the body must be multipart/form-data' };
    }
}

// `mediaServer` is the path of a LiveKit server, to use it in place of the service's own media server.
export async function startService({ port = 0, mediaServer: program, ...options } = {}) {
    const { LiveKitServer } = program ? await import('./media/livekit-server.mjs') : {};
    const mediaServer = program && (await new LiveKitServer().start(program));
    const service = new Service({ seed: 'tavu', isKind: false, log: false, hasCompany: false, ...options, mediaServer });
    await service.start(port);
    return service;
}
