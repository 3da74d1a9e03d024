import assert from 'node:assert/strict';
import { randomUUID } from 'node:crypto';
import { test } from 'node:test';
import { startClient } from './client.mjs';

// Layla's user id is 1201, Omar's 1202.
const showcase = (client, user_id, session_token) => client.get(`/api/gifts/showcase?user_id=${user_id}&session_token=${session_token}`);

test('what was redeemed stands in the ledger, and the sums are taken from there', async (t) => {
    const client = await startClient(t);
    const session_token = await client.session('omar');
    const own = () => showcase(client, 1202, session_token).then((reply) => reply.wallet);
    const before = await own();
    assert.ok(before.frozen_earnings > 0 && before.available_earnings === before.earnings_balance - before.frozen_earnings);

    const order = (more) => ({ session_token, type: 'gift', amount: 5263, ...more });
    const answer = await client.post('gifts/redeem', order());
    assert.deepEqual([answer.success, answer.net], [true, 5000]);
    assert.equal((await client.post('gifts/redeem', order({ amount: 5262 }))).error, 'below_min');
    assert.equal((await client.post('gifts/redeem', order({ amount: before.earnings_balance }))).error, 'insufficient');
    const after = await own();
    assert.equal(after.earnings_balance, before.earnings_balance - 5263);
    assert.equal(after.send_balance, before.send_balance + 5000);

    await client.post('/_control/showcases/free', {});
    assert.equal((await own()).available_earnings, after.earnings_balance);
    const log = await client.get(`/api/gifts/ledger?session_token=${session_token}&page=1&limit=20&category=redemption`);
    assert.deepEqual(log.entries.map(({ credits_converted, credits_received }) => [credits_converted, credits_received]), [[5263, 5000]]);
});

test('others see what the owner shows, and can follow him', async (t) => {
    const client = await startClient(t);
    const [omar, layla] = [await client.session('omar'), await client.session('layla')];
    const hidden = await showcase(client, 1202, layla);
    assert.deepEqual([hidden.is_owner, hidden.wallet, hidden.received_hidden, hidden.sent_wall], [false, undefined, false, []]);
    assert.deepEqual([hidden.social.follower_count, hidden.social.followers], [45, []]);
    const { privacy_settings } = await showcase(client, 1202, omar);
    const settings = { ...privacy_settings, show_received_wall: false, show_social_names: true };
    assert.equal((await client.post('gifts/showcase/privacy', { session_token: omar, ...settings })).success, true);
    const followed = await client.post('gifts/showcase/social', { session_token: layla, showcase_user_id: 1202, action: 'follow' });
    assert.deepEqual([followed.social.follower_count, followed.social.is_following], [46, true]);
    const shown = await showcase(client, 1202, layla);
    assert.deepEqual([shown.received_hidden, shown.received_wall, shown.social.followers[0].user_id], [true, [], 1201]);
    const last = await client.get(`/api/gifts/showcase/social/list?session_token=${omar}&showcase_user_id=1202&type=followers&page=3&limit=20`);
    assert.deepEqual([last.total, last.users.length], [46, 6]);
});

test('a gift stands in both logs and balances', async (t) => {
    const client = await startClient(t);
    const [omar, layla] = [await client.session('omar'), await client.session('layla')];
    const logOf = async (token, category) => (await client.get(`/api/gifts/ledger?session_token=${token}&page=1&limit=20&category=${category}`)).entries[0];
    const before = [await showcase(client, 1201, layla), await showcase(client, 1202, omar)].map(({ wallet }) => wallet);
    const { accounts } = await client.get('/_control/accounts');
    await client.post('gifts/send', {
        room_number: 77,
        gift_id: 6,
        sender_google_id: accounts.find(({ key }) => key === 'layla').google_id,
        sender_display_name: 'ليلى',
        sender_identity: 'user_1201_77',
        receiver_identity: 'user_1202_77',
        receiver_display_name: 'عمر',
        session_token: layla,
        idempotency_key: randomUUID(),
    });
    const after = [await showcase(client, 1201, layla), await showcase(client, 1202, omar)].map(({ wallet }) => wallet);
    assert.equal(after[0].send_balance, before[0].send_balance - 100);
    assert.equal(after[1].earnings_balance, before[1].earnings_balance + 70);
    assert.equal(after[1].frozen_earnings, before[1].frozen_earnings + 70);
    const [sent, received] = [await logOf(layla, 'gift_send'), await logOf(omar, 'gift_receive')];
    assert.deepEqual([sent.id, sent.amount, received.amount, received.net_amount], [received.id, -100, 100, 70]);
});
