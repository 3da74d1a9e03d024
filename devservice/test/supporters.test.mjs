import assert from 'node:assert/strict';
import { test } from 'node:test';
import { joinAs, startClient } from './client.mjs';

test('the boards say what the ledger says', async (t) => {
    const client = await startClient(t, { hasCompany: true });
    const session_token = await client.session('camille');
    const board = (period) => client.get(`/api/gifts/leaderboard?period=${period}&limit=20&session_token=${session_token}`);
    const { ledger } = await client.get('/_control/gifts');
    const { entries, viewer } = await board('all');
    const sum = (id) => ledger.filter(({ sender }) => sender.userId === id).reduce((all, { price }) => all + price, 0);
    assert.equal(entries.length, 20);
    assert.deepEqual(entries.map(({ total_credits }) => total_credits), entries.map(({ user_id }) => sum(user_id)));
    assert.deepEqual(entries.map(({ total_credits }) => total_credits), entries.map(({ total_credits }) => total_credits).sort((a, b) => b - a));
    assert.equal(viewer.is_ranked, false);
    const week = await board('week');
    assert.ok(week.entries[0].total_credits < entries[0].total_credits);
});

test('one whom all honour comes or goes at once', async (t) => {
    const client = await startClient(t, { hasCompany: true });
    await (await joinAs(client, 'layla'))(101);
    const { entries } = await client.get('/api/gifts/presence-vip?limit=20');
    const { name } = await client.post('/_control/supporters/visit', { room_number: 101 });
    assert.ok(entries.some(({ display_name }) => display_name === name));
});
