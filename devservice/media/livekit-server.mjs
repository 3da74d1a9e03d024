// Runs a real LiveKit server in place of the stand-in's own: its process, its calls for services, and its events.
import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { createServer } from 'node:http';
import { networkInterfaces } from 'node:os';
import { WebhookEvent } from '@livekit/protocol';
import { mediaKey, mediaSecret } from '../joining.mjs';
import { sign, verify } from '../tokens.mjs';
import { LiveKitRoom } from './livekit-room.mjs';

// The server must end with this process, even if this one crashes: then its standard input closes, and the shell ends
// it.
const guarded = '"$0" & server=$!; read -r _; kill -9 $server';
const startMs = 20_000;

export class LiveKitServer {
    onEvent = () => {}; // {event, room, participant, track}
    #process;
    #events;
    #latestCall = Promise.resolve();

    // `program` is the file to run.
    async start(program) {
        this.#events = createServer((request, response) => this.#hear(request, response));
        const port = await freePort();
        this.origin = `127.0.0.1:${port}`;
        const address = ownAddress();
        const config = {
            port,
            bind_addresses: ['127.0.0.1'],
            // Without a given address, clients would ask a public server for theirs.
            rtc: { node_ip: address, use_external_ip: false, tcp_port: 0, stun_servers: [`${address}:${port}`] },
            keys: { [mediaKey]: mediaSecret },
            room: { enable_remote_unmute: true },
            webhook: { api_key: mediaKey, urls: [`http://127.0.0.1:${await listen(this.#events)}/`] },
            logging: { level: 'error', pion_level: 'error' },
        };
        this.#process = spawn('sh', ['-c', guarded, program], {
            env: { ...process.env, LIVEKIT_CONFIG: JSON.stringify(config) },
            stdio: ['pipe', 2, 2],
        });
        for (const end = Date.now() + startMs; Date.now() < end; await new Promise((next) => setTimeout(next, 20)))
            if (await fetch(`http://${this.origin}/`).catch(() => null)) return this;
        throw new Error(`${program} doesn't start`);
    }

    async stop() {
        this.#process.stdin.end();
        this.#events.close();
        this.#events.closeAllConnections();
        if (this.#process.exitCode === null) await once(this.#process, 'exit');
    }

    makeRoom(name) {
        return new LiveKitRoom(this, name);
    }

    // Makes one call at a time, as some of them change the same thing. A call about a member who has just left counts
    // as successful.
    call(name, request) {
        this.#latestCall = this.#latestCall.then(async () => {
            const video = { roomAdmin: true, roomCreate: true, room: request.room };
            const token = sign({ iss: mediaKey, exp: Math.floor(Date.now() / 1000) + 60, video }, mediaSecret);
            const reply = await fetch(`http://${this.origin}/twirp/livekit.RoomService/${name}`, {
                method: 'POST',
                headers: { Authorization: `Bearer ${token}`, 'Content-Type': 'application/json' },
                body: JSON.stringify(request),
            }).catch((failure) => ({ ok: false, text: () => String(failure) }));
            if (!reply.ok && reply.status !== 404) console.error(name, await reply.text());
        });
        return this.#latestCall;
    }

    // Waits until all calls are answered.
    get isSettled() {
        return this.#latestCall;
    }

    async #hear(request, response) {
        const parts = [];
        for await (const part of request) parts.push(part);
        response.end();
        if (!verify(request.headers.authorization ?? '', mediaSecret)) return;
        this.onEvent(WebhookEvent.fromJsonString(Buffer.concat(parts).toString(), { ignoreUnknownFields: true }));
    }
}

async function listen(server, port = 0) {
    await once(server.listen(port, '127.0.0.1'), 'listening');
    return server.address().port;
}

async function freePort() {
    const server = createServer();
    const port = await listen(server);
    server.close();
    return port;
}

// An address of this machine other than the loopback one, as clients never try that to reach a media server.
function ownAddress() {
    const addresses = Object.values(networkInterfaces()).flat();
    const found = addresses.find(({ internal, family }) => !internal && family === 'IPv4');
    if (!found) throw new Error('a LiveKit server needs an interface other than the loopback one');
    return found.address;
}
