import assert from 'node:assert/strict';
import { test } from 'node:test';
import { refusing } from '../contents/rooms.mjs';
import { mediaSecret } from '../joining.mjs';
import { verify } from '../tokens.mjs';
import { joinAs, startClient } from './client.mjs';

test('a room token names the member, the room and the rights that the service gave', async (t) => {
    const client = await startClient(t);
    const join = await joinAs(client, 'omar');
    const reply = await join(77, 'عمر الشامي');
    assert.deepEqual([reply.tp, reply.role, reply.registration_type], [9, 'Root', 'P']);

    const claims = verify(reply.token, mediaSecret);
    assert.deepEqual([claims.sub, claims.name, claims.video.room], [reply.identity, 'عمر الشامي', '77']);
    const metadata = JSON.parse(claims.metadata);
    assert.deepEqual([metadata.tp, metadata.RT, metadata.user_id], [9, 'P', 1202]);
    assert.equal((await join(77, 'عمر الشامي')).identity, reply.identity);
    assert.notEqual((await join(707, 'عمر الشامي')).identity, reply.identity);
});

test('a room greets in its own language', async (t) => {
    const client = await startClient(t);
    const join = await joinAs(client, 'omar');
    for (const [place, greeting] of Object.entries({ الرياض: 'أهلاً', Paris: 'Bienvenue', Sydney: 'Welcome' })) {
        const { rooms } = await client.rooms(1, { search: place });
        assert.ok((await join(rooms[0].room_number)).welcome_message.startsWith(greeting), place);
    }
});

test('every reason to refuse has its room', async (t) => {
    const client = await startClient(t);
    const join = await joinAs(client, 'james');
    const { rooms } = await client.rooms(1, { limit: 50, search: '90' });
    for (const { code, name, hours } of refusing) {
        const room = rooms.find((each) => each.room_name === name);
        const reply = await join(room.room_number);
        assert.equal(reply.error, code);
        assert.equal(reply.expires_at > Date.now() / 1000, hours !== undefined);
    }
    const muted = await join(9000 + refusing.length);
    assert.deepEqual([muted.is_chat_muted, muted.is_camera_muted], [true, false]);
});

test('names that belong to somebody are refused to others', async (t) => {
    const client = await startClient(t);
    for (const [account, name, error] of [
        ['james', 'ليلى', 'reserved_registered_name'],
        ['guest', 'ليلى', 'name_requires_signin'],
        ['james', 'Master', 'reserved_master_name'],
        ['james', 'Admin', 'reserved_name'],
        ['layla', 'ليلى', undefined],
        ['master', 'Master', undefined],
    ])
        assert.equal(
            (await (await joinAs(client, account))(101, name)).error,
            error,
            `${account} as ${name}`,
        );
});
