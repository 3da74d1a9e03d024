import assert from 'node:assert/strict';
import { test } from 'node:test';
import { appKey, startClient } from './client.mjs';

test('members hand the microphone on, and staff may take and give it', async (t) => {
    const client = await startClient(t);
    const control = (name, body) => client.post(`/_control/${name}`, { room_number: 77, ...body });
    const tokens = {};
    for (const identity of ['ali', 'nour', 'sami'])
        tokens[identity] = (await control('media/token', { identity })).token;
    const ask = async (identity, action, target) => {
        const headers = { 'X-App-Key': appKey, 'X-LiveKit-Token': tokens[identity] ?? 'none' };
        const query = new URLSearchParams({ action, ...(target && { identity: target }) });
        const reply = await (await client.fetch(`/api/floor?${query}`, { headers })).json();
        return reply.error ?? [reply.speakers.join(), reply.queue.join()];
    };

    assert.equal(await ask('nobody', 'status'), 'invalid_token');
    assert.deepEqual(await ask('ali', 'request'), ['ali', '']);
    assert.deepEqual(await ask('nour', 'request'), ['ali', 'nour']);
    assert.deepEqual(await ask('sami', 'request'), ['ali', 'nour,sami']);
    assert.deepEqual(await ask('ali', 'release'), ['nour', 'sami']);
    assert.deepEqual(await ask('sami', 'cancel'), ['nour', '']);
    assert.equal(await ask('sami', 'revoke_speaker', 'nour'), 'forbidden');
    await control('floor', { action: 'transfer_mic', identity: 'sami' });
    assert.deepEqual(await ask('ali', 'status'), ['sami', '']);
    await control('floor', { action: 'revoke_speaker', identity: 'sami' });
    assert.deepEqual(await ask('ali', 'status'), ['', '']);
});
