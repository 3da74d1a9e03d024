import assert from 'node:assert/strict';
import { test } from 'node:test';
import { startClient } from './client.mjs';

test('a member keeps up to ten stickers', async (t) => {
    const client = await startClient(t);
    const session_token = await client.session('layla');
    const upload = async (name) =>
        (await client.upload('/api/upload_sticker', { session_token, sticker: ['a picture', name] })).text();
    const mine = async () => (await client.post('get_my_stickers', { session_token })).stickers;

    const before = await mine();
    const text = await upload('sticker.webp');
    assert.match(text, /http:\\\/\\\//);
    const { url } = JSON.parse(text);
    assert.deepEqual(await mine(), [url, ...before]);
    const sticker = await client.fetch(url);
    assert.deepEqual([sticker.headers.get('content-type'), await sticker.text()], ['image/webp', 'a picture']);

    for (let count = before.length + 1; count < 10; ++count) await upload('sticker.png');
    assert.equal(JSON.parse(await upload('sticker.png')).error, 'limit_reached');
    const other = { session_token, sticker_url: 'https://elsewhere.example/a.png' };
    assert.equal((await client.post('save_sticker', other)).error, 'limit_reached');
    assert.equal((await client.post('delete_sticker', { session_token, sticker_url: url })).success, true);
    assert.equal((await client.post('delete_sticker', { session_token, sticker_url: url })).success, false);
    assert.equal((await client.post('save_sticker', other)).success, true);
    assert.equal((await mine())[0], other.sticker_url);

    const { requests } = await client.get('/_control/requests?endpoint=upload_sticker');
    assert.deepEqual(requests[0].body, { session_token: '(session of layla)', sticker: { name: 'sticker.webp', size: 9 } });
});
