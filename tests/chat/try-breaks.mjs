#!/usr/bin/env node
// Two people write a numbered line each second, and one watches the other's camera. This program breaks their
// connections in many ways. Meanwhile one of them, who is staff, gives orders. Afterwards it checks that nothing is
// missing, and that no order was read twice. That takes minutes, so it is run by hand, as root:
//
//     tests/chat/try-breaks.mjs [--build FOLDER] [--log] [--service silent|overloaded] [BREAK...]
//
// With --service, the web service doesn't answer from the break on, or has no room tokens to give.
//
// It needs the program numbered_lines from the build, nft, and the LiveKit server that ./test puts at
// build/livekit/server.
//
// Each break runs in a network of its own (a namespace, in which this program starts itself again), and each writer in
// another one inside it, so that one of them can be cut off while the other isn't.
import { execFileSync, spawn } from 'node:child_process';
import { connect, createServer } from 'node:net';
import { createInterface } from 'node:readline';
import { fileURLToPath } from 'node:url';
import { parseArgs } from 'node:util';

const host = '10.47.8.1';
const seconds = (count) => new Promise((resolve) => setTimeout(resolve, count * 1000));

const breaks = {
    'udp-one': ({ omar }) => omar.without('udp', 20),
    'udp-both': ({ layla, omar }) => Promise.all([layla.without('udp', 20), omar.without('udp', 20)]),
    hang: ({ media }) => media.sleep(15),
    'restart-2': ({ media }) => media.restart(2),
    'restart-20': ({ media }) => media.restart(20),
    'restart-90': ({ media }) => media.restart(90),
    sleep: ({ omar }) => omar.sleep(60),
    'staff-away-3': ({ layla }) => layla.unplug(3),
    'staff-away-30': ({ layla }) => layla.unplug(30),
    'member-away-3': ({ omar }) => omar.unplug(3),
    'member-away-30': ({ omar }) => omar.unplug(30),
};

// He is removed while his connection, or that of the staff member, is broken for so many seconds. He must be gone ten
// seconds after it is back.
const removals = {
    'removed-3': ({ omar }) => omar.unplug(3),
    'removed-30': ({ omar }) => omar.unplug(30),
    'removed-by-staff-away-3': ({ layla }) => layla.unplug(3),
    'removed-by-staff-away-30': ({ layla }) => layla.unplug(30),
};

// All ways for sound and pictures are blocked before he enters, as in the networks of some countries. He must be told
// why he can't enter.
const closed = 'closed';

const { values: options, positionals } = parseArgs({
    allowPositionals: true,
    options: {
        build: { type: 'string', default: 'build/dev' },
        log: { type: 'boolean', default: false },
        service: { type: 'string' },
        inside: { type: 'boolean', default: false },
    },
});
const source = fileURLToPath(new URL('../..', import.meta.url));
const run = (command) => execFileSync('sh', ['-c', command], { stdio: ['ignore', 'ignore', 'inherit'] });

async function tryAll(names) {
    const waiting = [...names];
    let failures = 0;
    const work = async () => {
        for (let name; (name = waiting.shift()); ) {
            const given = ['--build', options.build, ...(options.log ? ['--log'] : []), ...(options.service ? ['--service', options.service] : [])];
            const child = spawn('unshare', ['--net', process.execPath, process.argv[1], '--inside', ...given, name], {
                stdio: ['ignore', 'inherit', 'inherit'],
            });
            failures += (await new Promise((resolve) => child.on('exit', resolve))) !== 0;
        }
    };
    await Promise.all([work(), work(), work()]);
    process.exit(failures ? 1 : 0);
}

// A program that is started for the test: the service, the media server or a writer's. It can be stopped for a while.
class Program {
    constructor(command, args, env = {}) {
        this.start = () => {
            this.process = spawn(command, args, { cwd: source, env: { ...process.env, ...env }, stdio: ['pipe', 'pipe', options.log ? 'inherit' : 'ignore'] });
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

class Writer extends Program {
    constructor(name, place, origin, isClosed = false) {
        // Waits until it has a network.
        const program = `read go; exec ${options.build}/bin/numbered_lines ${origin} ${name.toLowerCase()} ${name}`;
        super('unshare', ['--net', 'sh', '-c', program]);
        const begin = Date.now();
        const { pid } = this.process;
        this.inside = `nsenter --net --target ${pid}`;
        run(`while [ "$(readlink /proc/${pid}/ns/net)" = "$(readlink /proc/self/ns/net)" ]; do sleep 0.05; done
            ip link add to${place} type veth peer name net netns ${pid} && ip link set to${place} master tavu up
            ${this.inside} sh -c 'ip link set lo up; ip address add 10.47.8.${place}/24 dev net; ip link set net up'`);
        this.lines.on('line', (line) => {
            if (options.log && !line.includes('"rows"')) console.log(`  ${((Date.now() - begin) / 1000).toFixed(1)} ${name} ${line}`);
        });
        if (isClosed) this.close('meta l4proto udp', 'tcp dport { 7881 }');
        this.process.stdin.write('go\n');
    }

    close(...ways) {
        const chain = (way) => `add chain inet cut ${way} { type filter hook ${way} priority 0; }`;
        const rules = ways.flatMap((what) => ['input', 'output'].map((way) => `add rule inet cut ${way} ${what} drop`));
        run(`${this.inside} nft '${['add table inet cut', chain('input'), chain('output'), ...rules].join('; ')}'`);
    }

    async without(what, time) {
        this.close(`meta l4proto ${what}`);
        await seconds(time);
        run(`${this.inside} nft 'delete table inet cut'`);
    }

    async unplug(time) {
        run(`${this.inside} ip link set net down`);
        await seconds(time);
        run(`${this.inside} ip link set net up`);
    }

    end() {
        this.process.stdin.end();
        return this.line('rows');
    }
}

async function tryBreak(name) {
    run(`ip link set lo up; ip link add tavu type bridge; ip address add ${host}/24 dev tavu; ip link set tavu up`);
    const [key, secret] = ['development', 'a-secret-of-at-least-32-characters'];
    const service = new Program('node', ['devservice/main.mjs', '--with-parent'], { TAVU_MEDIA_KEY: key, TAVU_MEDIA_SECRET: secret });
    const { origin } = await service.line('origin');
    const port = Number(new URL(origin).port);
    createServer((socket) => {
        const further = connect(port, '127.0.0.1');
        socket.pipe(further).pipe(socket);
        for (const end of [socket, further]) end.on('error', () => (socket.destroy(), further.destroy()));
    }).listen(port, host);

    const rtc = `{ node_ip: ${host}, udp_port: 7882, tcp_port: 7881, interfaces: { includes: [tavu] } }`;
    const media = new Program('build/livekit/server', ['--config-body', `{ port: 7880, keys: { ${key}: ${secret} }, rtc: ${rtc}, logging: { level: error } }`]);
    const orderFault = (fault) =>
        fetch(`${origin}/_control/faults`, { method: 'POST', body: JSON.stringify(fault), headers: { 'Content-Type': 'application/json' } });
    await orderFault({ endpoint: 'generate_token', merge: { livekit_url: `ws://${host}:7880` } });
    await seconds(2);

    if (name === closed) {
        const begin = Date.now();
        const { refused } = await new Writer('Layla', 2, `http://${host}:${port}`, true).line('refused');
        console.log(`${name}: after ${Math.round((Date.now() - begin) / 1000)} s she reads "${refused}"`);
        for (const program of [service, media]) program.process.kill('SIGKILL');
        process.exit(0);
    }
    const layla = new Writer('Layla', 2, `http://${host}:${port}`);
    await layla.line('in');
    const omar = new Writer('Omar', 3, `http://${host}:${port}`);
    await omar.line('in');
    await seconds(5); // until the server has told them of each other
    if (name in removals) {
        const isOver = removals[name]({ layla, omar });
        const isGone = new Promise((resolve) => omar.lines.on('line', (line) => JSON.parse(line).state === 0 && resolve(true)));
        await seconds(1);
        layla.process.stdin.write('remove\n');
        await isOver;
        const begin = Date.now();
        const isInTime = await Promise.race([isGone, seconds(60)]);
        const time = `${((Date.now() - begin) / 1000).toFixed(1)} s after the break`;
        console.log(`${name}: ${isInTime ? `he was gone ${time}` : 'wrong, he is still there'}`);
        for (const program of [service, media]) program.process.kill('SIGKILL');
        process.exit(isInTime ? 0 : 1);
    }
    const order = (word) => [layla, omar].forEach((writer) => writer.process.stdin.write(`${word}\n`));
    layla.process.stdin.write('show\n');
    await seconds(3);
    omar.process.stdin.write('watch\n');
    await seconds(2);
    order('write');
    await seconds(8);
    if (options.service === 'silent') await orderFault({ endpoint: '*', swallow: 'silent', unhandled: true });
    if (options.service === 'overloaded') await orderFault({ endpoint: 'generate_token', error: 'rate_limited' });
    const isOver = breaks[name]({ layla, omar, media });
    await seconds(1);
    layla.process.stdin.write('order\n');
    await isOver;
    await seconds(20); // to come back
    order('rest');
    await seconds(40); // so that the lost messages are sent again

    const ends = await Promise.all([layla, omar].map((writer) => writer.end()));
    const faults = ends.flatMap((end, place) => faultsOf(end, ends, ['Layla', 'Omar'], place));
    const { sent } = ends[0], { heard } = ends[1];
    const all = 6;
    for (const type of sent) if (heard[type] !== 1) faults.push(`Omar has read ${type} ${heard[type] ?? 0} times`);
    if (sent.length < all) console.log(`(Layla was told that ${all - sent.length} of her orders weren't sent)`);
    for (const type of Object.keys(heard)) if (!sent.includes(type)) faults.push(`Layla was told that ${type} wasn't sent`);
    if (!ends[1].watches) faults.push("Omar no longer sees Layla's camera");
    console.log(`${name}: ${faults.length ? 'wrong' : 'as it should be'}`);
    for (const fault of faults) console.log(`  ${fault}`);
    for (const program of [service, media]) program.process.kill('SIGKILL');
    process.exit(faults.length ? 1 : 0);
}

function faultsOf({ rows }, ends, names, place) {
    const faults = [];
    const isWarned = rows.some(({ type }) => type === 'gap');
    for (const [other, { written }] of ends.entries()) {
        const numbers = rows.filter(({ text, type }) => !type && text.startsWith(names[other])).map(({ text }) => Number(text.split(' ')[1]));
        const missing = Array.from({ length: written }, (_, index) => index + 1).filter((number) => !numbers.includes(number));
        const lack = `lacks ${missing.length} of ${names[other]}'s ${written}: ${missing}`;
        if (missing.length && isWarned) console.log(`(${names[place]} ${lack}, and reads that some may be missing)`);
        else if (missing.length) faults.push(lack);
        if (new Set(numbers).size < numbers.length) faults.push(`holds lines of ${names[other]} twice`);
        const late = numbers.filter((number, index) => number < Math.max(...numbers.slice(0, index)));
        if (late.length) faults.push(`out of order: ${numbers}`);
    }
    const news = rows.filter(({ type }) => type === 'join' || type === 'leave').map(({ type }) => type);
    news.unshift(place === 0 ? 'leave' : 'join'); // Layla was there first
    const isBackWithoutLeaving = news.some((type, index) => type === 'join' && news[index - 1] === 'join');
    if (isBackWithoutLeaving) faults.push('reads that somebody came who never left');
    return faults.map((fault) => `${names[place]} ${fault}`);
}

if (options.inside) await tryBreak(positionals[0]);
else await tryAll(positionals.length ? positionals : [...Object.keys(breaks), ...Object.keys(removals), closed]);
