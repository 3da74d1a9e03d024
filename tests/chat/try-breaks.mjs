#!/usr/bin/env node
// Three people write a numbered line every two seconds. Two of them are on the stage, and one watches another's camera. This
// program breaks their connections in many ways. Meanwhile one of them, who is staff, gives orders. Afterwards it checks
// that everybody is still there and heard, that nothing is missing, and that no order was read twice. That takes minutes,
// so it is run by hand, as root:
//
//     tests/chat/try-breaks.mjs [--build FOLDER] [--log] [--at-once N] [--service silent|overloaded|CODE]
//                               [--tokens SECONDS] [--taken] [BREAK...]
//
// With --service, the web service doesn't answer from the break on, has no time for anybody, or refuses all with that code,
// until the connections have been back for a while. Room tokens last as long as --tokens says. With --taken, somebody loses
// his place on the stage within the break.
//
// It needs the program numbered_lines from the build, nft, and the LiveKit server that ./test puts at
// build/livekit/server.
//
// Each break runs in a network of its own, and so does each writer (support/networks.mjs).
import { parseArgs } from 'node:util';
import { Person, published, seconds, serve, tryAll } from '../support/networks.mjs';

const udp = ['meta l4proto udp'];
const breaks = {
    'udp-one': ({ omar }) => omar.without(udp, 20),
    'udp-both': ({ layla, omar }) => Promise.all([layla.without(udp, 20), omar.without(udp, 20)]),
    hang: ({ media }) => media.sleep(15),
    'restart-2': ({ media }) => media.restart(2),
    'restart-20': ({ media }) => media.restart(20),
    'restart-90': ({ media }) => media.restart(90),
    sleep: ({ omar }) => omar.sleep(60),
    'staff-away-3': ({ layla }) => layla.unplug(3),
    'staff-away-30': ({ layla }) => layla.unplug(30),
    'member-away-3': ({ omar }) => omar.unplug(3),
    'member-away-30': ({ omar }) => omar.unplug(30),
    'member-away-60': ({ omar }) => omar.unplug(60),
};
const waysToFail = {
    silent: { swallow: 'silent', unhandled: true },
    overloaded: { status: 503 },
};
const longBreaks = ['restart-90', 'sleep', 'member-away-60']; // a poll is over by then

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
        'at-once': { type: 'string', default: '3' },
        service: { type: 'string' },
        tokens: { type: 'string', default: '21600' },
        taken: { type: 'boolean', default: false },
        inside: { type: 'boolean', default: false },
    },
});

const places = { Layla: 2, Omar: 3, Camille: 4 }; // in the network

class Writer extends Person {
    interruptions = 0;

    constructor(name, origin, closed = []) {
        const command = `${options.build}/bin/numbered_lines ${origin} ${name.toLowerCase()} ${name}`;
        super(name, places[name], command, { closed, log: options.log });
        this.lines.on('line', (line) => {
            const { state, identity } = JSON.parse(line);
            if (state === 3) ++this.interruptions;
            this.state = state ?? this.state;
            this.identity = identity ?? this.identity;
        });
    }

    // Whether he is in the room, or out of it, within so many seconds
    async isIn(wanted, time) {
        const is = () => this.state === (wanted ? 2 : 0);
        for (const end = Date.now() + time * 1000; !is() && Date.now() < end; ) await seconds(0.1);
        return is();
    }

    async look() {
        this.order('look');
        return (await this.line('sees')).sees;
    }

    report() {
        this.order('report');
        return this.line('rows');
    }
}

async function tryBreak(name) {
    const { origin, media, control, end } = await serve({ isApart: true, tokenSeconds: options.tokens, log: options.log });

    if (name === closed) {
        const begin = Date.now();
        const { refused } = await new Writer('Layla', origin, [...udp, 'tcp dport { 7881 }']).line('refused');
        console.log(`${name}: after ${Math.round((Date.now() - begin) / 1000)} s she reads "${refused}"`);
        return end(0);
    }
    const people = {};
    for (const who of Object.keys(places)) await (people[who] = new Writer(who, origin)).line('in');
    const { Layla: layla, Omar: omar } = people;
    await seconds(5); // until the server has told them of each other
    if (name in removals) {
        const isOver = removals[name]({ layla, omar });
        await seconds(1);
        layla.order('remove Omar');
        await isOver;
        const begin = Date.now();
        const isInTime = await omar.isIn(false, 60);
        const time = `${((Date.now() - begin) / 1000).toFixed(1)} s after the break`;
        console.log(`${name}: ${isInTime ? `he was gone ${time}` : 'wrong, he is still there'}`);
        return end(isInTime ? 0 : 1);
    }
    const all = Object.values(people);
    const orderAll = (words) => all.forEach((one) => one.order(words));
    layla.order('show');
    await seconds(3);
    omar.order('watch Layla');
    layla.order('speak');
    omar.order('speak');
    await seconds(2);
    orderAll('write');
    await seconds(8);

    const before = await Promise.all(all.map((one) => one.look()));
    const faults = faultsInSight(before, ['Layla', 'Omar']).map((fault) => `before the break, ${fault}`);
    if (options.service) await control('faults', { endpoint: '*', ...(waysToFail[options.service] ?? { error: options.service }) });
    const isOver = breaks[name]({ layla, omar, media });
    await seconds(1);
    layla.order('order Omar');
    const loser = options.taken && (name.startsWith('staff') ? 'Layla' : 'Omar');
    if (loser) await control('floor', { room_number: 101, action: 'revoke_speaker', identity: people[loser].identity });
    await isOver;
    const begin = Date.now();
    await seconds(25); // to come back
    if (options.service) await control('faults', null, 'DELETE');
    const areBack = await Promise.all(all.map((one) => one.isIn(true, 120)));
    const time = Math.round((Date.now() - begin) / 1000);
    if (time > 26) console.log(`(${name}: all were back ${time} s after the break)`);
    await seconds(15);
    orderAll('rest');
    await seconds(40); // so that the lost messages are sent again

    Object.keys(people).forEach((who, index) => areBack[index] || faults.push(`${who} is out`));
    const speakers = ['Layla', 'Omar'].filter((who) => who !== loser);
    faults.push(...faultsInSight(await Promise.all(all.map((one) => one.look())), speakers));
    for (const [who, tracks] of Object.entries(await published('101'))) {
        const right = [who === 'Layla' && 'CAMERA', speakers.includes(who) && 'MICROPHONE'].filter(Boolean).join();
        if (tracks !== right) faults.push(`${who} publishes "${tracks}"`);
    }
    const ends = await Promise.all(all.map((one) => one.report()));
    faults.push(...ends.flatMap((_, place) => faultsInChat(ends, place)));
    const { sent } = ends[0];
    const orders = 7;
    if (sent.length < orders) console.log(`(Layla was told that ${orders - sent.length} of her orders weren't sent)`);
    for (const [who, { heard }] of [['Omar', ends[1]], ['Camille', ends[2]]]) {
        for (const type of sent) {
            const isTooLate = type === 'poll_create' && (longBreaks.includes(name) || time > 26) && !heard[type];
            if (heard[type] !== 1 && !isTooLate) faults.push(`${who} has read ${type} ${heard[type] ?? 0} times`);
        }
        for (const type of Object.keys(heard)) if (!sent.includes(type)) faults.push(`Layla was told that ${type} wasn't sent`);
    }
    for (const [who, { interruptions }] of Object.entries(people))
        if (interruptions > 1) faults.push(`${who} was back and lost the connection again`);
    if (!ends[1].watches) faults.push("Omar no longer sees Layla's camera");
    const given = process.argv.slice(process.argv.indexOf('--inside') + 1, -1).join(' ');
    console.log([`${name} ${given}: ${faults.length ? 'wrong' : 'as it should be'}`, ...faults].join('\n  '));
    end(faults.length ? 1 : 0);
}

// Everybody must see the same: all who are there, and only the speakers heard. `sights` has what each of them sees.
function faultsInSight(sights, speakers) {
    const names = Object.keys(places);
    return sights.flatMap((sight, place) =>
        names.flatMap((who) => {
            const { isSpeaker, isHeard, isShownHeard, showsCamera } = sight?.[who] ?? {};
            const isRight = [isSpeaker, isHeard, isShownHeard].every((is) => is === speakers.includes(who)) && showsCamera === (who === 'Layla');
            return isRight ? [] : [`${names[place]} sees ${who} like this: ${JSON.stringify(sight?.[who])}`];
        }),
    );
}

function faultsInChat(ends, place) {
    const names = Object.keys(places);
    const { rows } = ends[place];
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

        const news = rows.filter(({ type, text }) => ['join', 'leave'].includes(type) && text.startsWith(names[other])).map(({ type }) => type);
        news.unshift(place < other ? 'leave' : 'join'); // who was there first has seen the others come
        const isBackWithoutLeaving = news.some((type, index) => type === 'join' && news[index - 1] === 'join');
        if (isBackWithoutLeaving) faults.push(`reads that ${names[other]} came who never left`);
        if (news.at(-1) === 'leave') faults.push(`reads that ${names[other]} left and not that he is back`);
    }
    return faults.map((fault) => `${names[place]} ${fault}`);
}

if (options.inside) {
    await tryBreak(positionals[0]);
} else {
    const given = ['--inside', ...process.argv.slice(2).filter((each) => !positionals.includes(each))];
    await tryAll(positionals.length ? positionals : [...Object.keys(breaks), ...Object.keys(removals), closed], given, Number(options['at-once']));
}
