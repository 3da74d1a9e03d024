// A desktop with settings, a message bus and a stand-in service of its own, for scripts that measure Tavu as a user has it.
// It never touches the user's key ring.
import { execFileSync, spawn } from 'node:child_process';
import { chmodSync, mkdirSync, mkdtempSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { createInterface } from 'node:readline';
import { setTimeout as wait } from 'node:timers/promises';
import { fileURLToPath } from 'node:url';

export const source = fileURLToPath(new URL('..', import.meta.url));
export const [width, height] = [1280, 800];

export const home = mkdtempSync(join(tmpdir(), 'tavu-measure-'));
const children = [];
process.on('exit', () => {
    for (const child of children) child.kill('SIGKILL');
    rmSync(home, { recursive: true, force: true });
});
for (const signal of ['SIGINT', 'SIGTERM']) process.on(signal, () => process.exit(1));

export const environment = { ...process.env, PATH: `${home}:${process.env.PATH}`, DBUS_SESSION_BUS_ADDRESS: 'disabled:', LP_NUM_THREADS: '1' };
for (const name of ['CONFIG', 'CACHE', 'DATA', 'STATE', 'RUNTIME']) {
    const folder = join(home, name);
    mkdirSync(folder, { mode: 0o700 });
    environment[name === 'RUNTIME' ? 'XDG_RUNTIME_DIR' : `XDG_${name}_HOME`] = folder;
}
delete environment.QT_QPA_PLATFORM;

export function begin(command, args, more = {}) {
    const child = spawn(command, args, { cwd: source, env: environment, stdio: ['pipe', 'ignore', 'ignore'], ...more });
    children.push(child);
    return child;
}

export const run = (command, ...args) => execFileSync(command, args.map(String), { env: environment, stdio: ['ignore', 'pipe', 'ignore'] }).toString();
export const firstLine = (stream) => new Promise((done) => createInterface({ input: stream }).once('line', done));

export async function end(child) {
    const ended = new Promise((done) => child.once('exit', done));
    child.kill();
    await ended;
    await wait(500); // until its window is gone from the screen
}

// The X server writes the screen into a file, in the format xwd. Reading that file takes no time from the program, as a
// screenshot would.
export async function startDesktop() {
    const screen = begin('Xvfb', ['-displayfd', '3', '-fbdir', home, '-screen', '0', `${width}x${height}x24`], { stdio: ['ignore', 'ignore', 'ignore', 'pipe'] });
    environment.DISPLAY = `:${await firstLine(screen.stdio[3])}`;
    // The window manager needs a message bus of its own. Both end when the X server ends.
    spawn('dbus-run-session', ['xfwm4', '--compositor=off'], { env: { ...environment, DBUS_SESSION_BUS_ADDRESS: '' }, stdio: 'ignore' }).unref();
    await wait(2000);
}

export async function startService(...args) {
    const service = begin('node', ['devservice/main.mjs', '--with-parent', '--kind', ...args], { stdio: ['pipe', 'pipe', 'ignore'] });
    const { origin } = JSON.parse(await firstLine(service.stdout));
    for (const name of ['SERVICE', 'GOOGLE', 'APPLE']) environment[`TAVU_${name}_ORIGIN`] = origin;
    return service;
}

const tick = 1000 / Number(run('getconf', 'CLK_TCK'));
export function usage({ pid }) {
    const fields = readFileSync(`/proc/${pid}/stat`, 'latin1').split(') ')[1].split(' ');
    const wakeups = readdirSync(`/proc/${pid}/task`).map((task) => {
        const status = readFileSync(`/proc/${pid}/task/${task}/status`, 'latin1');
        return [task, Number(/^voluntary_ctxt_switches:\s*(\d+)/m.exec(status)[1])];
    });
    // The time in the program's own code and in the system's
    return { processor: (Number(fields[11]) + Number(fields[12])) * tick, wakeups: new Map(wakeups) };
}

export async function click(x, y) {
    run('xdotool', 'mousemove', x, y, 'click', 1);
    await wait(1500);
}

// Goes into the room that the program was started with a link to. The link has only searched for it.
export async function enterRoom() {
    await click(330, 187); // the room
    await click(548, 540); // Google's sign-in
    await wait(2000);
    run('xdotool', 'type', 'Layla');
    await wait(1000);
    await click(711, 471); // "Enter room"
    await wait(2000);
}

// This script stands for the browser, and signs in as Layla.
writeFileSync(join(home, 'xdg-open'), '#!/bin/sh\ncurl -sL "$1&account=layla" >/dev/null\n');
chmodSync(join(home, 'xdg-open'), 0o755);
Object.assign(environment, { TAVU_APP_KEY: 'development-key-of-32-characters', TAVU_GOOGLE_CLIENT_ID: 'development', TAVU_APPLE_CLIENT_ID: 'development' });
mkdirSync(join(environment.XDG_CONFIG_HOME, 'tavu'));
writeFileSync(join(environment.XDG_CONFIG_HOME, 'tavu/settings.json'), JSON.stringify({ terms_accepted: true, app_language_selected: true, locale: 'en' }));
