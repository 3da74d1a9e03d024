import assert from 'node:assert/strict';
import { test } from 'node:test';
import { startClient } from './client.mjs';

test('the pages of the list hold every room once, and its totals', async (t) => {
    const client = await startClient(t);
    const rooms = [];
    let page;
    do {
        page = await client.rooms((page?.page ?? 0) + 1);
        assert.equal(page.success, true);
        rooms.push(...page.rooms);
    } while (page.has_more);

    assert.equal(new Set(rooms.map((room) => room.room_number)).size, rooms.length);
    assert.equal(rooms.length, page.total_count);
    assert.equal(
        rooms.reduce((sum, room) => sum + room.online_count, 0),
        page.total_online,
    );
    const inKuwait = rooms.filter((room) => room.country_code?.split(',').includes('KW'));
    assert.equal(page.country_counts.KW, inKuwait.length);
    assert.ok(rooms.length > 250 && Object.keys(page.country_counts).length > 25);
});

test('a number finds its room', async (t) => {
    const client = await startClient(t);
    const { rooms } = await client.rooms(1, { limit: 50, search: '1000' });
    assert.equal(rooms[0].room_name, 'الدعم الفني');
});

test('a test can lay out the list that it needs', async (t) => {
    const client = await startClient(t);
    await client.post('/_control/rooms', { only: true, rooms: [{ room_number: 5, room_name: 'one' }] });
    assert.deepEqual(
        (await client.rooms()).rooms.map((room) => room.room_name),
        ['one'],
    );
    await client.post('/_control/reset', {});
    assert.ok((await client.rooms()).has_more);
});
