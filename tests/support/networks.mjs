// For trials in which the connections of real people break. Each trial runs in a network of its own (a namespace, in
// which the script starts itself again), and each person's program in another one inside it, so that one of them can be
// cut off while the others aren't. That needs root, nft, and the LiveKit server that ./test puts at build/livekit/server.
import { execFileSync, spawn } from 'node:child_process';
import { connect, createServer } from 'node:net';
import { createInterface } from 'node:readline';
import { fileURLToPath } from 'node:url';
import { sign } from '../../devservice/tokens.mjs';

const source = fileURLToPath(new URL('../..', import.meta.url));
const host = '10.47.8.1';
const [key, secret] = ['development', 'a-secret-of-at-least-32-characters'];
export const seconds = (count) => new Promise((resolve) => setTimeout(resolve, count * 1000));
const run = (command) => execFileSync('sh', ['-c', command], { stdio: ['ignore', 'ignore', 'inherit'] });

// Starts the script again for each name, with the name as its last argument, and ends when all have ended.
export async function tryAll(names, given, atOnce = 3) {
    const waiting = [...names];
    let failures = 0;
    const work = async () => {
        for (let name; (name = waiting.shift()); ) {
            const child = spawn('unshare', ['--net', process.execPath, process.argv[1], ...given, name], {
                stdio: ['ignore', 'inherit', 'inherit'],
            });
            failures += (await new Promise((resolve) => child.on('exit', resolve))) !== 0;
        }
    };
    await Promise.all(Array.from({ length: atOnce }, work));
    process.exit(failures ? 1 : 0);
}

// A program that is started for the trial. It can be stopped for a while.
export class Program {
    constructor(command, args, { env = {}, log = false } = {}) {
        this.start = () => {
            this.process = spawn(command, args, { cwd: source, env: { ...process.env, ...env }, stdio: ['pipe', 'pipe', log ? 'inherit' : 'ignore'] });
            this.lines = createInterface({ input: this.process.stdout });
        };
        this.start();
    }

    async sleep(time) {
        this.process.kill('SIGSTOP');
        await seconds(time);
        this.process.kill('SIGCONT');
    }

    async restart(after) {
        this.process.kill('SIGKILL');
        await seconds(after);
        this.start();
    }

    line(wanted) {
        return new Promise((resolve, reject) => {
            this.lines.on('line', (line) => {
                const told = JSON.parse(line);
                if (wanted in told) resolve(told);
            });
            const end = () => reject(new Error(`it ended before it told of "${wanted}"`));
            this.process.exitCode === null && !this.process.signalCode ? this.process.on('exit', end) : end();
        });
    }
}

// A person's program in a network of its own. `place` tells the networks apart; it begins with 2. What is `closed` is so
// from the beginning.
export class Person extends Program {
    constructor(name, place, command, { closed = [], log = false } = {}) {
        super('unshare', ['--net', 'sh', '-c', `read go; exec ${command}`], { log }); // it waits until it has a network
        const begin = Date.now();
        const { pid } = this.process;
        this.inside = `nsenter --net --target ${pid}`;
        run(`while [ "$(readlink /proc/${pid}/ns/net)" = "$(readlink /proc/self/ns/net)" ]; do sleep 0.05; done
            ip link add to${place} type veth peer name net netns ${pid} && ip link set to${place} master tavu up
            ${this.inside} sh -c 'ip link set lo up; ip address add 10.47.8.${place}/24 dev net; ip link set net up'`);
        this.lines.on('line', (line) => {
            if (log && !line.includes('"rows"')) console.log(`  ${((Date.now() - begin) / 1000).toFixed(1)} ${name} ${line}`);
        });
        if (closed.length) this.close(...closed);
        this.order('go');
    }

    order(line) {
        this.process.stdin.write(`${line}\n`);
    }

    close(...ways) {
        const chain = (way) => `add chain inet cut ${way} { type filter hook ${way} priority 0; }`;
        const rules = ways.flatMap((what) => ['input', 'output'].map((way) => `add rule inet cut ${way} ${what} drop`));
        run(`${this.inside} nft '${['add table inet cut', chain('input'), chain('output'), ...rules].join('; ')}'`);
    }

    // What is sent gets lost, and nobody is told.
    async without(ways, time) {
        this.close(...ways);
        await seconds(time);
        run(`${this.inside} nft 'delete table inet cut'`);
    }

    async unplug(time) {
        run(`${this.inside} ip link set net down`);
        await seconds(time);
        run(`${this.inside} ip link set net up`);
    }
}

// Starts the service and its media server. People reach them at `origin` and at the port of `mediaWays`, so that they can
// lose one and keep the other. With `isApart`, the media server is a program of its own, which can be stopped; then the
// service can't tell it anything. control() gives the service orders.
export async function serve({ isApart = false, tokenSeconds, log = false } = {}) {
    run(`ip link set lo up; ip link add tavu type bridge; ip address add ${host}/24 dev tavu; ip link set tavu up`);
    const env = {
        TAVU_MEDIA_KEY: key,
        TAVU_MEDIA_SECRET: secret,
        TAVU_MEDIA_ADDRESS: `ws://${host}:7880`,
        ...(tokenSeconds && { TAVU_TOKEN_SECONDS: tokenSeconds }),
        ...(!isApart && { TAVU_MEDIA_SERVER: `${source}/build/livekit/server` }),
    };
    const service = new Program('node', ['devservice/main.mjs', '--with-parent'], { env, log });
    const { origin } = await service.line('origin');
    const port = Number(new URL(origin).port);
    const lead = (from) =>
        createServer((socket) => {
            const further = connect(port, '127.0.0.1');
            socket.pipe(further).pipe(socket);
            for (const end of [socket, further]) end.on('error', () => (socket.destroy(), further.destroy()));
        }).listen(from, host);
    lead(port);

    const rtc = `{ node_ip: ${host}, udp_port: 7882, tcp_port: 7881, interfaces: { includes: [tavu] } }`;
    const config = `{ port: 7880, keys: { ${key}: ${secret} }, rtc: ${rtc}, logging: { level: error } }`;
    const media = isApart ? new Program('build/livekit/server', ['--config-body', config], { log }) : null;
    if (!isApart) lead(7880);
    const control = async (name, body, method = body ? 'POST' : 'GET') => {
        const content = body && { body: JSON.stringify(body), headers: { 'Content-Type': 'application/json' } };
        return (await fetch(`${origin}/_control/${name}`, { method, ...content })).json();
    };
    await seconds(2);
    return {
        origin: `http://${host}:${port}`,
        media,
        control,
        end: (code) => {
            media?.process.kill('SIGKILL');
            service.process.kill('SIGTERM'); // it ends its media server
            setTimeout(() => process.exit(code), 500);
        },
    };
}

// Whom the media server knows in a room, with what they publish, such as "CAMERA,MICROPHONE"
export async function published(room) {
    const token = sign({ iss: key, exp: Date.now() / 1000 + 60, video: { roomAdmin: true, room } }, secret);
    const reply = await fetch(`http://${host}:7880/twirp/livekit.RoomService/ListParticipants`, {
        method: 'POST',
        headers: { Authorization: `Bearer ${token}`, 'Content-Type': 'application/json' },
        body: JSON.stringify({ room }),
    });
    const { participants = [] } = await reply.json();
    return Object.fromEntries(participants.map(({ name, tracks = [] }) => [name, tracks.map(({ source }) => source).sort().join()]));
}

export const mediaWays = ['meta l4proto udp', 'tcp dport 7880', 'tcp sport 7880'];
