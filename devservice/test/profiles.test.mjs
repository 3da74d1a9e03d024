import assert from 'node:assert/strict';
import { test } from 'node:test';
import { b64, joinAs, startClient } from './client.mjs';

const profileOf = async (client, name) => (await client.post('get_registered_name', { display_name: b64(name), increment_views: false })).data;
const photosOf = async (client, name) => (await client.get(`/api/get_profile_gallery?user_name=${encodeURIComponent(name)}`)).images;
const form = (client, page, fields) =>
    client.fetch(`/kit/${page}.php`, { method: 'POST', body: new URLSearchParams(fields) }).then((reply) => reply.json());

test('what the owner saves is what others see, and what the room is told', async (t) => {
    const client = await startClient(t);
    const before = await profileOf(client, 'ليلى');
    const { ALK, GND, RNM, BDT, CNT, LIV, RSP, WRK, ABT, MOD, FCB, TWT, TIKTOK, INST, name_bg } = before;
    const own = { ALK, GND, RNM, BDT, CNT, LIV, RSP, WRK, ABT, MOD, FCB, TWT, TIKTOK, INST, name_bg };
    assert.equal((await client.post('/kit/update_profile.php', own)).success, true);
    assert.deepEqual(await profileOf(client, 'ليلى'), before);

    assert.equal((await client.post('/kit/update_profile.php', { ...own, MOD: 'شاي اليوم' })).success, true);
    assert.equal((await client.post('/kit/update_profile.php', { ...own, ALK: 'x' })).success, false);
    const join = await joinAs(client, 'layla');
    const granted = await join(101, 'ليلى');
    assert.deepEqual([granted.registration_message, granted.registration_alk], ['شاي اليوم', ALK]);
    await client.post('/_control/reset', {});
    assert.equal((await profileOf(client, 'ليلى')).MOD, before.MOD);
});

// ALK is a profile's key. Whoever has it may change the profile.
test('the key lets its owner add and delete photos, and comments are deleted by their writer or with the key', async (t) => {
    const client = await startClient(t);
    const { ALK, google_id } = await profileOf(client, 'ليلى');
    const add = async (bytes) => {
        const reply = await client.upload('/api/upload_gallery_image', { ALK, google_id, gallery_image: [bytes, 'photo.jpg'] });
        return (await reply.json()).success;
    };
    assert.equal(await add(new Uint8Array([0xff, 0xd8, 0xff])), true);
    assert.equal(await add('text'), false);
    const photo = (await photosOf(client, 'ليلى')).at(-1);
    assert.equal((await client.fetch(`/profile/profiles_images/${photo.filename}`)).headers.get('content-type'), 'image/jpeg');

    const comments = async () => (await client.post('get_image_comments', { gallery_id: photo.id })).comments;
    const omar = await client.session('omar');
    const words = { gallery_id: photo.id, commenter_rt: 'P', comment_type: 'text', comment_text: 'جميلة' };
    const write = (session_token, commenter_name) => form(client, 'add_image_comment', { session_token, commenter_name, ...words });
    assert.equal((await write(omar, 'ليلى')).success, false);
    assert.equal((await write(omar, 'عمر الشامي')).success, true);
    assert.equal((await write(omar, 'عمر الشامي')).success, true);
    const [first, second] = await comments();
    const erase = async (comment, right) => (await form(client, 'delete_image_comment', { comment_id: comment.id, ...right })).success;
    assert.equal(await erase(first, { session_token: await client.session('camille') }), false);
    assert.equal(await erase(first, { session_token: omar }), true);
    assert.equal(await erase(second, { ALK }), true);
    assert.deepEqual(await comments(), []);

    assert.equal((await client.post('/kit/delete_gallery_image.php', { image_id: photo.id, ALK })).success, true);
    assert.equal((await photosOf(client, 'ليلى')).length, 3);
});
