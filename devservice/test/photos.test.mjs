import assert from 'node:assert/strict';
import { test } from 'node:test';
import { startClient } from './client.mjs';

test('a photo is handed out as it came, and nothing else is taken', async (t) => {
    const client = await startClient(t);
    const session_token = await client.session('layla');
    const upload = async (name, bytes) => {
        const photo = { session_token, room_number: 101, photo: [bytes, name] };
        return (await client.upload('/photos/upload.php', photo)).text();
    };
    const large = new Uint8Array(3 << 20).fill(7); // more than other calls may send
    const photo = await client.fetch((await upload('photo.jpg', large)).trim());
    assert.equal(photo.headers.get('content-type'), 'image/jpeg');
    assert.deepEqual(new Uint8Array(await photo.arrayBuffer()), large);
    assert.equal(await upload('photo.webp', 'x'), 'not accepted');
    assert.equal(await upload('photo.png', new Uint8Array(10_485_761)), 'not accepted');
});
