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
// Each break runs in a network of its own, and so does each writer (support/networks.mjs).
import { parseArgs } from 'node:util';
import { Person, seconds, serve, tryAll } from '../support/networks.mjs';

const breaks = {
    'udp-one': ({ omar }) => omar.without(['meta l4proto udp'], 20),
    'udp-both': ({ layla, omar }) => Promise.all([layla.without(['meta l4proto udp'], 20), omar.without(['meta l4proto udp'], 20)]),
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

class Writer extends Person {
    constructor(name, place, origin, closed = []) {
        super(name, place, `${options.build}/bin/numbered_lines ${origin} ${name.toLowerCase()} ${name}`, { closed, log: options.log });
    }

    end() {
        this.process.stdin.end();
        return this.line('rows');
    }
}

async function tryBreak(name) {
    const { origin, media, control, end } = await serve({ isApart: true, log: options.log });

    if (name === closed) {
        const begin = Date.now();
        const { refused } = await new Writer('Layla', 2, origin, ['meta l4proto udp', 'tcp dport { 7881 }']).line('refused');
        console.log(`${name}: after ${Math.round((Date.now() - begin) / 1000)} s she reads "${refused}"`);
        return end(0);
    }
    const layla = new Writer('Layla', 2, origin);
    await layla.line('in');
    const omar = new Writer('Omar', 3, origin);
    await omar.line('in');
    await seconds(5); // until the server has told them of each other
    if (name in removals) {
        const isOver = removals[name]({ layla, omar });
        const isGone = new Promise((resolve) => omar.lines.on('line', (line) => JSON.parse(line).state === 0 && resolve(true)));
        await seconds(1);
        layla.order('remove');
        await isOver;
        const begin = Date.now();
        const isInTime = await Promise.race([isGone, seconds(60)]);
        const time = `${((Date.now() - begin) / 1000).toFixed(1)} s after the break`;
        console.log(`${name}: ${isInTime ? `he was gone ${time}` : 'wrong, he is still there'}`);
        return end(isInTime ? 0 : 1);
    }
    const order = (word) => [layla, omar].forEach((writer) => writer.order(word));
    layla.order('show');
    await seconds(3);
    omar.order('watch');
    await seconds(2);
    order('write');
    await seconds(8);
    if (options.service === 'silent') await control('faults', { endpoint: '*', swallow: 'silent', unhandled: true });
    if (options.service === 'overloaded') await control('faults', { endpoint: 'generate_token', error: 'rate_limited' });
    const isOver = breaks[name]({ layla, omar, media });
    await seconds(1);
    layla.order('order');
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
    end(faults.length ? 1 : 0);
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

if (options.inside) {
    await tryBreak(positionals[0]);
} else {
    const given = ['--inside', '--build', options.build, ...(options.log ? ['--log'] : []), ...(options.service ? ['--service', options.service] : [])];
    await tryAll(positionals.length ? positionals : [...Object.keys(breaks), ...Object.keys(removals), closed], given);
}
