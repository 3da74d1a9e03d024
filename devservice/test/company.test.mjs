import assert from 'node:assert/strict';
import { test } from 'node:test';
import { roles } from '../roles.mjs';
import { b64, joinAs, startClient } from './client.mjs';

test('simulated people are there before the first client, hear what is meant for them, and obey the staff', async (t) => {
    const client = await startClient(t, { hasCompany: true });
    const people = async () => (await client.post('/_control/media/people', { room_number: 505 })).people;
    assert.deepEqual(await people(), []);
    await (await joinAs(client, 'camille'))(505);
    const present = await people();
    assert.ok(present.length > 5 && present.every((person) => person.is_simulated));

    const [{ identity }] = present;
    const message = { type: 'floor_control', action: 'KICK', target: identity };
    await client.post('/_control/media/say', { room_number: 505, message });
    assert.equal((await people()).length, present.length - 1);
});

test('who is promoted in the control panel has his role in the room at once', async (t) => {
    const client = await startClient(t, { hasCompany: true });
    await (await joinAs(client, 'camille'))(505);
    const salma = { target_name: b64('Salma'), target_google_id: '', tp: roles.admin, permissions: 0 };
    const master = { session_token: await client.session('master'), room_number: 505 };
    assert.equal((await client.post('/kit/manage_member.php', { ...master, ...salma, action: 'update' })).success, true);
    const { people } = await client.post('/_control/media/people', { room_number: 505 });
    assert.equal(people.find(({ name }) => name === 'Salma').metadata.tp, roles.admin);
});

test('a crowd comes, and leaves the room as it was', async (t) => {
    const client = await startClient(t, { hasCompany: true });
    const count = async () => (await client.post('/_control/media/people', { room_number: 505 })).people.length;
    const until = async (holds) => {
        while (!holds(await count())) await new Promise((resolve) => setTimeout(resolve, 20));
    };
    await (await joinAs(client, 'camille'))(505);
    const before = await count();
    await client.post('/_control/company/crowd', { room_number: 505, people: 100, seconds: 1 });
    await until((now) => now > before + 50);
    await until((now) => now <= before + 1); // one of the others may come or go
});
