import assert from 'node:assert/strict';
import { test } from 'node:test';
import { startClient } from './client.mjs';

test('a member spins the wheel once, and it stops at his prize', async (t) => {
    const client = await startClient(t);
    await client.post('/_control/wheel', { minutes: 1, prize: 25 });
    const session_token = await client.session('layla');
    const status = () => client.post('lucky_wheel/status', { session_token, room_number: 77 });
    const { can_spin, room_auto_show_minutes, segments } = await status();
    assert.deepEqual([can_spin, room_auto_show_minutes], [true, 1]);

    const { prize_points, rotation_degrees } = await client.post('lucky_wheel/spin', { session_token, room_number: 77 });
    assert.equal(prize_points, 25);
    const under = (((-rotation_degrees % 360) + 360) % 360) / (360 / segments.length);
    assert.equal(segments[Math.floor(under)].prize_points, 25);

    assert.equal((await status()).can_spin, false);
    assert.equal((await client.post('lucky_wheel/spin', { session_token })).success, false);
});
