import assert from 'node:assert/strict';
import { test } from 'node:test';
import { polls } from '../polls.mjs';

// The room has no network: everybody gets a message at once, and what was planned for later happens at once and in
// order.
test('simulated members vote, and the one who asked tells the tally', async () => {
    const habits = [];
    const service = { habits, state: {}, keep: (name, begin) => (service.state[name] = begin()), post: (_, __, answer) => (service.order = answer) };
    polls(service);
    const sent = [];
    const planned = [];
    const present = ['a', 'b', 'c', 'd'].map((identity, index) => ({ identity, name: identity, metadata: { tp: index === 1 ? 2 : 0 } }));
    const random = { of: ([first]) => first, chance: () => false, between: (least) => least, whole: (_, most) => most };
    const gathering = { number: 77, language: 'en', present, random };
    gathering.later = (person, ms, act) => planned.push({ ms, act });
    gathering.send = (from, message) => {
        sent.push(message);
        for (const person of present) if (person !== from) habits[0].hear(gathering, person, message, from.identity);
    };
    service.order({ room_number: 77, seconds: 30 });
    habits[0].beat(gathering);
    habits[0].beat(gathering);
    for (const { act } of planned.sort((one, other) => one.ms - other.ms)) act();
    assert.deepEqual(sent.map(({ type }) => type), ['poll_create', 'poll_vote', 'poll_vote', 'poll_vote', 'poll_close', 'poll_results']);
    assert.deepEqual(sent.at(-1).poll.votes, { 0: [], 1: [], 2: [], 3: ['a', 'c', 'd'] });
});
