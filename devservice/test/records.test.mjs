import assert from 'node:assert/strict';
import { test } from 'node:test';
import { b64, joinAs, startClient } from './client.mjs';

test('the records follow what staff do, and only those who may see or change them', async (t) => {
    const client = await startClient(t);
    const staff = { session_token: await client.session('omar'), room_number: 77 };
    const join = await joinAs(client, 'camille');
    const { identity } = await join(77);
    const dashboard = (more) => client.post('get_admin_dashboard', { ...staff, ...more });
    const manageMute = (more) => client.post('/kit/manage_mute.php', { ...staff, ...more });

    await manageMute({ action: 'add', target_identity: identity, mute_type: 'all', target_name: b64('C') });
    const { mutes } = await dashboard();
    const [{ id: mute_id }] = mutes.mutes;
    assert.deepEqual([mutes.stats.active, mutes.stats.chat_mutes], [1, 0]);
    await manageMute({ action: 'update', mute_id, mute_type: 'mic' });
    const muted = await join(77);
    assert.deepEqual([muted.is_mic_muted, muted.is_chat_muted], [true, false]);
    await manageMute({ action: 'remove', mute_id });
    assert.equal((await manageMute({ action: 'remove', mute_id })).success, false);

    const ban = { ban_type: 'device', target_user_id: 1203, banned_name: b64('C') };
    await client.post('/kit/ban_user.php', { ...staff, ...ban });
    assert.equal((await join(77)).error, 'device_banned');
    const { bans, reports } = await dashboard();
    assert.deepEqual(
        reports.reports.map(({ action }) => action),
        ['ban', 'unmute', 'mute', 'mute'],
    );
    await client.post('unban', { ...staff, ban_id: bans.device_bans.at(-1).id, ban_type: 'device' });
    assert.equal((await join(77)).success, true);

    const outsider = { session_token: await client.session('james') };
    assert.equal((await dashboard(outsider)).error, 'forbidden');
    assert.equal((await client.post('get_admin_reports', { ...staff, action: 'delete_all' })).error, 'forbidden');
    assert.deepEqual((await dashboard({ room_number: 2001 })).bans, { device_bans: [], ip_bans: [] });
});
