#!/usr/bin/env node
// A room's staff member gives an order about somebody while one of their connections is broken, or while he is at home.
// A minute later the screens of both, that of a third person in the room, and the service's record have to say the same,
// and whoever may not write any more has to be silent ten seconds after the connection is back. That takes minutes, so it
// is run by hand, as root:
//
//     tests/admin/try-orders.mjs [--build FOLDER] [--log] [--at-once 4] [ORDER] [ORDER/BREAK...]
//
// It needs the program room_member from the build; each trial runs in a network of its own (support/networks.mjs).
import { parseArgs } from 'node:util';
import { Client, appKey, joinAs } from '../../devservice/test/client.mjs';
import { Person, mediaWays, seconds, serve, tryAll } from '../support/networks.mjs';

const room_number = 101;
const [visitor, admin, root] = [0, 2, 9];
const everything = ['meta l4proto { tcp, udp }'];

// Whose connection is broken, how, and for how long. Without the room, only the media server can't be reached: the service
// can, so it records what the others don't hear of.
const breaks = Object.fromEntries(
    ['staff', 'member'].flatMap((who) =>
        [3, 30].flatMap((time) => [
            [`${who}-offline-${time}`, { who, time, ways: everything }],
            [`${who}-without-room-${time}`, { who, time, ways: mediaWays }],
        ]),
    ),
);
breaks.home = { who: 'member', time: 0 };

// `order` is what the staff member does. `isDone` tells by the service's record whether it is so; nothing where it keeps
// none. `member` and `third` tell whether those two see it, and `told` is what the staff member reads then.
const isOut = ({ people }) => !people.Omar;
const reads = (words) => ({ why }) => words.test(why);
const isSilent = ({ people }) => !people.Omar?.speaks;
const hasRow = (words) => ({ rows }) => rows.some((row) => words.test(row));
const hasRole = (role) => ({ people }) => people.Omar?.role === role;
const orders = {
    ban: {
        order: 'choose ban_device',
        isDone: ({ entry }) => entry.error === 'device_banned',
        told: /banned/,
        // The service's words are Arabic. While nobody knows of the ban, he is only removed.
        member: ({ why }) => (/removed/.test(why) ? undefined : /banned|محظور/.test(why)),
        third: (sees, isHome) => isOut(sees) && hasRow(/Layla banned Omar/)(sees) !== isHome, // he had already gone
        endsWriting: true,
    },
    remove: {
        order: 'choose kick',
        told: /was removed/,
        member: reads(/removed/),
        third: (sees) => isOut(sees) && hasRow(/Layla removed Omar/)(sees),
        endsWriting: true,
    },
    warn: {
        order: 'warn Please be kind',
        isDone: ({ warnings }, told) => (/may not have recorded/.test(told) ? undefined : warnings.length === 1),
        told: /warning was sent/i,
        member: ({ dialogs }) => dialogs.filter((name) => name === 'ReceivedWarningDialog').length === 1,
    },
    mute: {
        order: 'choose mute_chat',
        isDone: ({ entry }) => entry.is_chat_muted === true,
        told: /is muted/,
        member: ({ people }) => people.Omar?.isMuted,
        third: (sees) => sees.people.Omar?.isMuted && hasRow(/Layla muted Omar/)(sees),
        endsWriting: true,
    },
    unmute: {
        first: 'choose mute_chat',
        order: 'choose unmute_chat',
        isDone: ({ entry }) => !entry.is_chat_muted,
        told: /Lifted for Omar/,
        member: ({ people }) => !people.Omar?.isMuted,
        third: ({ people, rows }) => !people.Omar?.isMuted && rows.at(-1).startsWith('Omar'), // they read him again
    },
    clear: {
        order: 'clear',
        told: /cleared/,
        member: (sees) => !hasRow(/^Camille 1$/)(sees),
        third: (sees) => !hasRow(/^Camille 1$/)(sees),
    },
    announce: {
        order: 'announce Tonight: a quiz',
        member: (sees, isHome) => isHome || hasRow(/^Tonight: a quiz$/)(sees), // newcomers don't get it
        third: hasRow(/^Tonight: a quiz$/),
    },
    promote: {
        order: 'choose add_admin',
        isDone: ({ entry }) => entry.tp === admin,
        told: /Omar/,
        member: hasRole(admin),
        third: hasRole(admin),
    },
    'take-microphone': {
        before: 1, // members may speak for two minutes
        prepare: 'speak',
        order: 'choose stop_mic',
        isDone: ({ stage, omar }) => !stage.speakers?.includes(omar),
        member: isSilent,
        third: isSilent,
    },
    demote: {
        before: admin,
        order: 'choose demote_member',
        isDone: ({ entry }) => entry.tp === 1,
        told: /Omar/,
        member: hasRole(1),
        third: hasRole(1),
    },
};

const { values: options, positionals } = parseArgs({
    allowPositionals: true,
    options: {
        build: { type: 'string', default: 'build/dev' },
        log: { type: 'boolean', default: false },
        'at-once': { type: 'string', default: '4' },
        inside: { type: 'boolean', default: false },
    },
});

async function tryOrder(name) {
    const [what, way] = name.split('/');
    const isHome = way === 'home';
    const { order, before = visitor, prepare, first, ...expected } = orders[what];
    const { who, time, ways } = breaks[way];
    const { origin, control, end } = await serve({ log: options.log });
    await control('rooms', { rooms: [{ room_number, staff: { layla: root, omar: before } }] });

    const people = {};
    for (const [place, each] of ['Layla', 'Omar', 'Camille'].entries()) {
        const command = `${options.build}/bin/room_member ${origin} ${each.toLowerCase()} ${each}`;
        const person = (people[each] = new Person(each, place + 2, command, { log: options.log }));
        await person.line('ready');
        person.order('enter');
        const { in: isIn, refusal } = await person.line('in');
        if (!isIn) throw new Error(`${each} can't enter: ${refusal}`);
    }
    const { Layla: layla, Omar: omar, Camille: camille } = people;
    await seconds(5); // until the server has told them of each other
    camille.order('say Camille 1');
    omar.order('write');
    if (prepare) omar.order(prepare);
    let lastLineAt = Date.now(); // of Omar, as Camille reads them
    camille.lines.on('line', (line) => {
        if (JSON.parse(line).from === 'Omar') lastLineAt = Date.now();
    });
    await seconds(3);
    layla.order('menu Omar');
    await layla.line('menu');
    if (first) layla.order(first);
    if (first) await seconds(12); // until the media server knows of it, too

    const broken = who === 'staff' ? layla : omar;
    let backAt = 0;
    broken.lines.on('line', (line) => {
        if (JSON.parse(line).isConnected) backAt = Date.now();
    });
    if (isHome) {
        omar.order('home');
        await omar.line('home');
        await seconds(5); // the media server tells late that he has gone
        layla.order(order);
        await seconds(20);
        omar.order('enter');
    } else {
        const isOver = broken.without(ways, time);
        await seconds(1);
        layla.order(order);
        await isOver;
    }
    const overAt = Date.now();
    await seconds(60);

    const sees = {};
    for (const [each, person] of Object.entries(people)) {
        person.order('look');
        ({ sees: sees[each] } = await person.line('sees'));
    }
    const enter = await joinAs(new Client(origin), 'omar');
    const entry = await enter(room_number, 'Omar');
    const stage = await fetch(`${origin}/api/floor?action=status`, { headers: { 'X-App-Key': appKey, 'X-LiveKit-Token': entry.token ?? '' } });
    const record = { entry, omar: entry.identity, stage: await stage.json(), ...(await control('moderation')) };
    const wroteFor = (lastLineAt - Math.max(overAt, backAt)) / 1000;
    const told = sees.Layla.told.join(' | ');
    const said = {
        record: expected.isDone?.(record, told),
        staff: expected.told?.test(told),
        member: expected.member(sees.Omar, isHome),
        third: expected.third?.(sees.Camille, isHome),
    };
    const isSame = new Set(Object.values(said).filter((each) => each !== undefined).map(Boolean)).size === 1;
    const isQuiet = !expected.endsWriting || !said.member || wroteFor <= 10;
    console.log(`${name}: ${isSame && isQuiet ? 'they say the same' : 'WRONG'} ${JSON.stringify(said)}`);
    console.log(`  Layla reads: ${told}`);
    if (sees.Omar.why) console.log(`  Omar reads: ${sees.Omar.why}`);
    if (expected.endsWriting) console.log(`  Omar's last line came ${wroteFor.toFixed(1)} s after the connection was back${backAt > overAt ? ` (${((backAt - overAt) / 1000).toFixed(1)} s after the break)` : ''}`);
    if (!isSame) for (const [each, { rows, people: present }] of Object.entries(sees)) console.log(`  ${each}: ${JSON.stringify({ present, rows: rows.slice(-8) })}`);
    end(isSame && isQuiet ? 0 : 1);
}

if (options.inside) {
    await tryOrder(positionals[0]);
} else {
    const all = Object.keys(orders).flatMap((order) => Object.keys(breaks).map((each) => `${order}/${each}`));
    const chosen = positionals.length ? all.filter((name) => positionals.some((each) => name === each || name.split('/').includes(each))) : all;
    const given = ['--inside', '--build', options.build, ...(options.log ? ['--log'] : [])];
    await tryAll(chosen, given, Number(options['at-once']));
}
