import assert from 'node:assert/strict';
import { test } from 'node:test';
import { joinAs, startClient } from './client.mjs';

async function staffOf(t, account, room_number) {
    const client = await startClient(t);
    const session_token = await client.session(account);
    const staff = { session_token, room_number };
    const upload = async (call, fields) => (await client.upload(`/api/${call}`, { ...staff, ...fields })).json();
    return { client, staff, post: (call, more) => client.post(call, { ...staff, ...more }), upload };
}

test('what staff save of a room holds for who comes next', async (t) => {
    const { client, post, upload } = await staffOf(t, 'omar', 77);
    const read = async () => (await post('get_room_settings')).settings;
    const before = await read();
    const keys =
        'shared_talk_enabled camera_mode voice_message_mode room_locked lock_message private_chat_members_only welcome_message talk_time_visitor talk_time_member talk_time_admin chat_template description';
    const same = Object.fromEntries(keys.split(' ').map((key) => [key, before[key]]));
    assert.equal((await post('update_room_settings', same)).success, true);
    assert.deepEqual(await read(), before);

    const changes = { camera_mode: 2, private_chat_members_only: true, welcome_message: 'هلا', chat_template: 19, description: '' };
    await post('update_room_settings', { ...same, ...changes });
    const join = await joinAs(client, 'james');
    const reply = await join(77);
    assert.deepEqual([reply.camera_mode, reply.private_chat_members_only, reply.welcome_message], [2, true, 'هلا']);
    assert.equal((await client.post('get_chat_template', { room_number: 77 })).chat_template, 19);

    await post('update_room_settings', { ...same, room_locked: true, lock_message: 'نعود مساءً' });
    assert.deepEqual([(await join(77)).error, (await join(77)).detail], ['room_locked', 'نعود مساءً']);
    assert.equal((await post('update_room_settings', { ...same, talk_time_member: 700 })).error, 'bad_request');

    const { accounts } = await client.get('/_control/accounts');
    const google_id = accounts.find(({ key }) => key === 'omar').google_id;
    const { image_url } = await upload('upload_room_image', { google_id, room_image: ['picture', 'room.jpg'] });
    assert.equal(await (await client.fetch(image_url)).text(), 'picture');
    assert.equal((await client.rooms(1, { search: '77' })).rooms[0].room_image_url, image_url);
});

test('a room has its songs, up to their size and number', async (t) => {
    const { post, upload } = await staffOf(t, 'omar', 77);
    const titles = async () => (await post('get_room_songs')).songs.map(({ title }) => title);
    const { songs } = await post('get_room_songs');
    await post('reorder_room_songs', { song_ids: [songs[2].id, songs[0].id, songs[1].id] });
    await post('delete_room_song', { song_id: songs[0].id });
    assert.deepEqual(await titles(), [songs[2].title, songs[1].title]);
    assert.equal((await post('reorder_room_songs', { song_ids: [songs[0].id] })).error, 'songs_changed');

    const add = (title, bytes, name) => upload('upload_room_song', { title, file: [bytes, name] });
    assert.equal((await add('A', new Uint8Array(15_728_640), 'a.mp3')).song.title, 'A');
    assert.equal((await add('B', new Uint8Array(15_728_641), 'b.mp3')).error, 'file_too_large');
    assert.equal((await add('B', 'B', 'b.txt')).error, 'invalid_file');
    assert.equal((await titles()).length, 3);
});
