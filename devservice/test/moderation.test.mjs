import assert from 'node:assert/strict';
import { test } from 'node:test';
import { b64, joinAs, startClient } from './client.mjs';

test('mutes and bans hold until their end, also for who comes again, and only staff decide them', async (t) => {
    const client = await startClient(t);
    const staff = { session_token: await client.session('omar'), room_number: 77 };
    const join = await joinAs(client, 'camille');
    const { identity } = await join(77);
    const target = { target_identity: identity, duration_minutes: 5 };
    const mute = { ...target, action: 'add', mute_type: 'mic', target_name: b64('C') };

    const byMember = { ...mute, room_number: 77, session_token: await client.session('james') };
    assert.equal((await client.post('/kit/manage_mute.php', byMember)).error, 'forbidden');
    assert.equal((await client.post('/kit/manage_mute.php', { ...staff, ...mute })).success, true);
    const muted = await join(77);
    assert.ok(muted.is_mic_muted && !muted.is_chat_muted && muted.mic_expires_at > Date.now() / 1000);

    await client.post('/kit/ban_user.php', { ...staff, ...target, ban_type: 'ip', banned_name: b64('C') });
    const refused = await join(77);
    assert.deepEqual([refused.error, refused.expires_at > Date.now() / 1000], ['ip_banned', true]);
    await client.post('/_control/moderation/end', {});
    assert.equal((await join(77)).is_mic_muted, false);
});

test('members may warn each other', async (t) => {
    const client = await startClient(t);
    await client.post('/_control/rooms', { rooms: [{ room_number: 77, staff: { james: 1 } }] });
    const { identity } = await (await joinAs(client, 'camille'))(77);
    const warning = { room_number: 77, target_identity: identity, target_tp: 0, text: 'Please' };
    const warn = async (by) => client.post('/kit/send_warning.php', { ...warning, session_token: await client.session(by) });
    assert.equal((await warn('james')).success, true);
    assert.equal((await warn('guest')).error, 'forbidden');
});
