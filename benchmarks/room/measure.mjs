#!/usr/bin/env node
// Prints how much of a core Tavu takes in a room on a real media server while nothing of it is to be seen, or nothing new:
//
//     tests/media/with-network benchmarks/room/measure.mjs [--build build/release] [--seconds 60] [--pictures FOLDER]
//
// Each state should cost about what a silent room does; to hear somebody takes some percent more. It needs what
// benchmarks/start/measure.mjs needs, pulseaudio, numbered_lines from the build, and the LiveKit server that ./test puts
// at build/livekit/server.
import { writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { setTimeout as wait } from 'node:timers/promises';
import { parseArgs } from 'node:util';
import { begin, click, end, enterRoom, environment, firstLine, home, run, source, startDesktop, startService, usage } from '../desktop.mjs';

const { values: options } = parseArgs({
    options: {
        build: { type: 'string', default: 'build/release' },
        seconds: { type: 'string', default: '60' },
        pictures: { type: 'string' }, // a folder for what was seen while it was measured
    },
});
const room = 101;

// A microphone that hears somebody speak, and a loudspeaker that nobody hears
async function startSound() {
    const sink = (name) => ['-L', `module-null-sink sink_name=${name}`];
    const microphone = ['-L', 'module-remap-source master=air.monitor source_name=microphone'];
    begin('pulseaudio', ['--daemonize=no', '--exit-idle-time=-1', '-n', '-L', 'module-native-protocol-unix', ...sink('air'), ...sink('headset'), ...microphone]);
    await wait(2000);
    run('pactl', 'set-default-sink', 'headset');
    run('pactl', 'set-default-source', 'microphone');
    environment.SDL_AUDIODRIVER = 'pulseaudio';

    const rate = 48_000;
    const speech = Int16Array.from({ length: 10 * rate }, (_, place) => {
        const time = place / rate;
        const syllable = Math.sqrt(Math.max(0, Math.sin(2 * Math.PI * 2.1 * time)));
        const pitch = 140 * time + 7 * Math.sin(4 * time);
        return 6000 * syllable * [1, 2, 3, 4, 5, 6, 7, 8].reduce((sum, tone) => sum + Math.sin(2 * Math.PI * tone * pitch) / tone, 0);
    });
    const file = join(home, 'speech');
    writeFileSync(file, speech);
    begin('sh', ['-c', `while cat "${file}"; do :; done | exec pacat --device=air --rate=${rate} --channels=1`]);
}

async function enter(account, ...orders) {
    const person = begin(join(options.build, 'bin/numbered_lines'), [environment.TAVU_SERVICE_ORIGIN, account, account], { stdio: ['pipe', 'pipe', 'ignore'] });
    await firstLine(person.stdout);
    person.stdout.resume();
    await wait(3000);
    for (const order of orders) {
        person.stdin.write(`${order}\n`);
        await wait(500);
    }
    return person;
}

const order = async (call, body) => {
    const headers = { 'Content-Type': 'application/json' };
    const reply = await fetch(`${environment.TAVU_SERVICE_ORIGIN}/_control/${call}`, { method: 'POST', headers, body: JSON.stringify(body) });
    return reply.json();
};

await startSound();
await startDesktop();
environment.TAVU_MEDIA_SERVER = join(source, 'build/livekit/server');
await startService();
await order('wheel', { minutes: 0, has_challenge: true });
const app = begin(join(options.build, 'bin/tavu_app'), [`tavu://${room}`]);
await wait(7000);
await enterRoom();
const window = run('xdotool', 'search', '--onlyvisible', '--name', '^Tavu$').trim().split('\n').at(-1);

async function measure(name) {
    await wait(3000);
    if (options.pictures) run('import', '-window', 'root', join(options.pictures, `${name.replaceAll(/\W+/g, '-')}.png`));
    const before = usage(app).processor;
    await wait(options.seconds * 1000);
    const percent = (usage(app).processor - before) / options.seconds / 10;
    console.log(`${name.padEnd(40)}${percent.toFixed(1).padStart(5)} %`);
}

await wait(10_000); // until the hint comes
await click(1247, 57); // the menu
await click(1190, 205); // the chat's settings
await measure('a hint behind a dialog');
run('xdotool', 'key', 'Escape');
await wait(1500);
await click(1234, 122); // closes the hint
await wait(10_000); // until the caret stands still
await measure('a silent room');

const omar = await enter('omar');
await click(200, 268); // Omar
await click(302, 525); // "Send a gift"
await wait(2000);
await click(640, 350); // a rose
await click(820, 163); // "Send"
await wait(190_000); // until the program counts its user as away
await measure("a gift's picture, and nobody there");
await end(omar);

const people = [await enter('omar', 'write', 'speak'), await enter('james', 'write'), await enter('camille', 'write')];
run('xdotool', 'windowminimize', window);
await measure('somebody speaks, others write, minimised');
run('xdotool', 'windowactivate', window);
await end(people[0]);
const other = begin('display', ['-title', 'other', '-size', '100x100', 'xc:gray']);
run('xdotool', 'search', '--sync', '--onlyvisible', '--name', '^other$', 'windowactivate');
run('wmctrl', '-r', 'other', '-b', 'add,fullscreen');
await measure('two write, covered');
await end(other);
for (const person of people.slice(1)) await end(person);

const { people: present } = await order('media/people', { room_number: room });
await order('faults', { endpoint: '/rtc', status: 503 });
await order('media/cut', { room_number: room, identity: present.find(({ name }) => name === 'Layla').identity });
await wait(20_000); // until its spinner has become slow
await measure('the connection is broken');
process.exit(0);
