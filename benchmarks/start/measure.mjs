#!/usr/bin/env node
// Starts Tavu as a user would. Prints how soon it can be used, and how much of the processor and memory it takes
// afterwards:
//
//     benchmarks/start/measure.mjs [--build build/release] [--starts 7] [--seconds 10]
//
// Give it two builds (--build A --build B) to compare them: they take turns, so both have the same load beside them. It
// needs Xvfb, xfwm4, xdotool, wmctrl and display (imagemagick). It brings its own desktop, settings and stand-in
// service, and never touches the user's key ring.
//
// Memory is counted twice: with the program's share of the libraries, which is smaller the more other programs use them,
// and what it has for itself.
import { closeSync, openSync, readFileSync, readSync } from 'node:fs';
import { join, resolve } from 'node:path';
import { setTimeout as wait } from 'node:timers/promises';
import { parseArgs } from 'node:util';
import { begin, end, enterRoom, height, home, run, startDesktop, startService, usage, width } from '../desktop.mjs';

const { values: options } = parseArgs({
    options: {
        build: { type: 'string', multiple: true, default: ['build/release'] },
        starts: { type: 'string', default: '7' },
        seconds: { type: 'string', default: '10' },
        pictures: { type: 'string' }, // a folder for what was seen while it was measured
    },
});
const seconds = Number(options.seconds);
const room = 707;
const median = (numbers) => numbers.toSorted((a, b) => a - b)[Math.floor(numbers.length / 2)];

// Only every eighth point of every eighth line is looked at.
const step = 8;
const line = Buffer.alloc(width * 4);
const screenFile = () => openSync(join(home, 'Xvfb_screen0'), 'r');
function look(file) {
    const head = Buffer.alloc(100);
    readSync(file, head, 0, 100, 0);
    const [headerSize, colourCount] = [head.readUInt32BE(0), head.readUInt32BE(76)];
    const begins = headerSize + colourCount * 12; // where the points begin
    const points = new Uint32Array((width / step) * (height / step));
    for (let y = 0, at = 0; y < height; y += step) {
        readSync(file, line, 0, line.length, begins + y * line.length);
        for (let x = 0; x < width; x += step) points[at++] = line.readUInt32LE(x * 4) & 0xffffff;
    }
    return points;
}

const difference = (a, b) => a.reduce((count, point, at) => count + (point !== b[at]), 0) / a.length;

// Whether the middle of the window shows anything but its background.
function hasContent(points) {
    const row = width / step;
    const colours = new Set();
    for (let y = 35; y < 65; ++y) for (let x = 65; x < 95; ++x) colours.add(points[y * row + x]);
    return colours.size > 8;
}

function memory({ pid }) {
    const kinds = readFileSync(`/proc/${pid}/smaps_rollup`, 'latin1');
    return ['Pss', 'Pss_Anon'].map((kind) => Number(new RegExp(`^${kind}:\\s*(\\d+)`, 'm').exec(kinds)[1]) / 1024);
}

async function start(build, ...args) {
    const program = resolve(build, 'bin/tavu_app');
    const file = screenFile();
    const before = look(file);
    const began = performance.now();
    const app = begin(program, args);
    const seen = [];
    while (performance.now() - began < 5000) {
        seen.push([performance.now() - began, look(file)]);
        await wait(10);
    }
    closeSync(file);
    const last = seen.at(-1)[1];
    const window = seen.find(([, points]) => difference(points, before) > 0.5)?.[0];
    const content = seen.find(([time, points]) => time >= window && hasContent(points))?.[0];
    const complete = seen[seen.findLastIndex(([, points]) => difference(points, last) > 0.02) + 1][0];
    if (!content) throw new Error(`${program} showed nothing within five seconds`);
    return { app, window, content, complete, processor: usage(app).processor };
}

async function measure(name, app) {
    await wait(3000);
    const before = usage(app);
    await wait(seconds * 1000);
    const after = usage(app);
    let wakeups = 0;
    for (const [task, count] of after.wakeups) wakeups += count - (before.wakeups.get(task) ?? 0);
    const figures = [wakeups / seconds, (after.processor - before.processor) / seconds, ...memory(app)];
    console.log(name.padEnd(36) + figures.map((figure) => figure.toFixed(0).padStart(9)).join(''));
    if (options.pictures) run('import', '-window', 'root', join(options.pictures, `${name.replaceAll(/\W+/g, '-')}.png`));
}

async function measureAll(place, app) {
    const window = run('xdotool', 'search', '--onlyvisible', '--name', '^Tavu$').trim().split('\n').at(-1);
    await measure(`${place}, in front`, app);
    // Another program's window is opened beside ours, and then over all of it.
    for (const [how, size] of [['beside another program', '200x100'], ['covered', `${width}x${height}`]]) {
        const other = begin('display', ['-title', 'other', '-size', size, 'xc:gray']);
        run('xdotool', 'search', '--sync', '--onlyvisible', '--name', '^other$', 'windowactivate');
        if (how === 'covered') run('wmctrl', '-r', 'other', '-b', 'add,fullscreen');
        await measure(`${place}, ${how}`, app);
        await end(other);
    }
    run('xdotool', 'windowminimize', window);
    await measure(`${place}, minimised`, app);
    run('xdotool', 'windowactivate', window);
}

async function startInRoom(build) {
    const { app } = await start(build, `tavu://${room}`);
    await enterRoom();
    await wait(8000); // until hints and greetings have disappeared
    return app;
}

await startDesktop();
let service = await startService();
const starts = new Map(options.build.map((build) => [build, []]));
// The very first start reads everything from the disk, so it isn't counted.
for (const build of starts.keys()) await end((await start(build)).app);
for (let count = 0; count < Number(options.starts); ++count) {
    for (const [build, done] of starts) {
        done.push(await start(build));
        await end(done.at(-1).app);
    }
}
console.log(`${'ms'.padEnd(36)}   window  content complete cpu, 5 s`);
for (const [build, done] of starts) {
    const figures = ['window', 'content', 'complete', 'processor'].map((name) => median(done.map((each) => each[name])));
    console.log(`start, ${build}`.padEnd(36) + figures.map((figure) => figure.toFixed(0).padStart(9)).join(''));
}
console.log(`\n${''.padEnd(36)}  wakes/s     ms/s       MB  its own`);

async function compare(place, enter, ...simulated) {
    for (const build of options.build) {
        service = await startService(...simulated);
        if (options.build.length > 1) console.log(build);
        const app = await enter(build);
        await measureAll(place, app);
        await end(app);
        await end(service);
    }
}

await end(service);
await compare('home', async (build) => (await start(build)).app);
await compare('silent room', startInRoom);
await compare('lively room', startInRoom, '--company');
process.exit(0);
