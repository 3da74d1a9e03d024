import assert from 'node:assert/strict';
import { randomUUID } from 'node:crypto';
import { test } from 'node:test';
import { startClient } from './client.mjs';

test('what a key is good for can be chosen', async (t) => {
    const client = await startClient(t);
    const session_token = await client.session('layla');
    const { accounts } = await client.get('/_control/accounts');
    const order = (more) => ({
        room_number: 77,
        gift_id: 1,
        sender_google_id: accounts.find(({ key }) => key === 'layla').google_id,
        sender_display_name: 'ليلى',
        sender_identity: 'user_1201_77',
        receiver_identity: 'user_1202_77',
        receiver_display_name: 'عمر',
        session_token,
        idempotency_key: randomUUID(),
        ...more,
    });
    const balance = async () => (await client.get(`/api/gifts/wallet?session_token=${session_token}`)).send_balance;
    const before = await balance();

    const rose = order();
    await client.post('/_control/faults', { endpoint: 'gifts/send', swallow: 'drop', times: 1 });
    await assert.rejects(client.post('gifts/send', rose));
    const sent = await client.post('gifts/send', rose);
    assert.deepEqual([sent.success, sent.send_balance], [true, before - 20]);
    await client.post('/_control/gifts', { keys: 'known' });
    assert.deepEqual(await client.post('gifts/send', rose), sent);
    await client.post('/_control/gifts', { keys: 'refused' });
    assert.equal((await client.post('gifts/send', rose)).error, 'duplicate');
    assert.equal((await client.post('gifts/send', order({ gift_id: 10 }))).error, 'insufficient_balance');
    assert.equal((await client.post('gifts/send', order({ room_number: 1000 }))).error, 'gifts_disabled');
    assert.equal(await balance(), before - 20);
    const { ledger } = await client.get('/_control/gifts');
    assert.deepEqual(ledger.map(({ id, gift }) => [id, gift]), [
        [sent.transaction_id - 1, 1],
        [sent.transaction_id, 1],
    ]);
});

test('each gift has its files, but for those that give a client trouble', async (t) => {
    const client = await startClient(t);
    const { gifts } = await client.get('/api/gifts/catalog');
    assert.equal(gifts.length, 12);
    const addresses = gifts.flatMap((gift) => [gift.thumb_url, gift.anim_small_url, gift.anim_large_url]).filter(Boolean);
    const missing = [];
    for (const address of addresses) {
        const reply = await client.fetch(address);
        const bytes = await reply.arrayBuffer();
        if (reply.status !== 200) missing.push(address.split('/').at(-1));
        else assert.ok(bytes.byteLength > 20 && bytes.byteLength < 400_000, `${address}: ${bytes.byteLength}`);
    }
    assert.deepEqual(missing, ['cake.mp4', 'missing.png', 'missing.json']);
});
