import assert from 'node:assert/strict';
import { readFileSync } from 'node:fs';
import { test } from 'node:test';
import { inflateSync } from 'node:zlib';
import { startClient } from './client.mjs';

// Checks that the file is whole, and returns the picture's width and height.
async function sizeOf(client, address) {
    const reply = await client.fetch(address);
    assert.equal(reply.status, 200, address);
    const file = Buffer.from(await reply.arrayBuffer());
    const [width, height] = [file.readUInt32BE(16), file.readUInt32BE(20)];
    const content = file.subarray(41, 41 + file.readUInt32BE(33));
    assert.equal(inflateSync(content).length, height * (width * 4 + 1), address);
    return [width, height];
}

test('the pictures that the lists name are there', async (t) => {
    const client = await startClient(t);
    const { rooms } = await client.rooms();
    const { avatars } = await client.get('/avtr/list.php');
    for (const address of [
        rooms[0].room_image_url,
        avatars[0],
        '/list-img/default.png',
        '/list-img/lock.png',
        '/list-img/prem-lock.png',
        '/profile/profiles_photos/9.png',
    ])
        assert.ok((await sizeOf(client, address))[0] >= 128);
    assert.deepEqual(await sizeOf(client, '/flags/w80/sa.png'), [80, 53]);
});

test('the service has the program\'s own logo', async (t) => {
    const client = await startClient(t);
    const logo = Buffer.from(await (await client.fetch('/app/logo.png')).arrayBuffer());
    assert.deepEqual(logo, readFileSync(new URL('../../assets/images/logo-primary.png', import.meta.url)));
    assert.match(await (await client.fetch('/favicon.ico')).text(), /<svg/);
});

test('some room pictures give trouble', async (t) => {
    const client = await startClient(t);
    const { rooms } = await client.rooms(1, { search: '200' });
    const [missing, , broken] = [2001, 2002, 2003].map(
        (number) => rooms.find((room) => room.room_number === number).room_image_url,
    );
    assert.equal((await client.fetch(missing)).status, 404);
    await assert.rejects(sizeOf(client, broken));
});
