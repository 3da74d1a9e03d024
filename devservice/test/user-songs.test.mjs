import assert from 'node:assert/strict';
import { test } from 'node:test';
import { appKey, joinAs, startClient } from './client.mjs';

const room_number = 101;

// A sound file with one tone.
function wave(seconds = 2, rate = 8000) {
    const samples = Int16Array.from({ length: rate * seconds }, (_, at) => 8000 * Math.sin((2 * Math.PI * 440 * at) / rate));
    const head = Buffer.alloc(44);
    head.write('RIFF');
    head.writeUInt32LE(36 + samples.byteLength, 4);
    head.write('WAVEfmt ', 8);
    [16, 1, 1].forEach((value, at) => (at ? head.writeUInt16LE(value, 18 + 2 * at) : head.writeUInt32LE(value, 16)));
    head.writeUInt32LE(rate, 24);
    head.writeUInt32LE(2 * rate, 28);
    head.writeUInt16LE(2, 32);
    head.writeUInt16LE(16, 34);
    head.write('data', 36);
    head.writeUInt32LE(samples.byteLength, 40);
    return Buffer.concat([head, Buffer.from(samples.buffer)]);
}

async function prepare(test) {
    const client = await startClient(test);
    const session_token = await client.session('layla');
    const post = (name, more) => client.post(name, { session_token, ...more });
    const upload = async (name, bytes) =>
        (await client.upload('/api/upload_user_song', { session_token, title: name, file: [bytes, name] })).json();
    return { client, post, upload };
}

test('members keep songs that can be heard', async (t) => {
    const { post, upload } = await prepare(t);
    const { song } = await upload('a.wav', wave());
    assert.equal(song.duration_seconds, 2);
    assert.equal((await upload('b.mp3', Buffer.alloc(1000))).error, 'invalid_file');
    assert.deepEqual((await post('get_user_songs')).songs, [song]);
    assert.equal((await post('delete_user_song', { song_id: song.id })).success, true);
    assert.equal((await post('get_user_songs')).total_bytes, 0);
});

test('a song plays for one who is alone on the stage', async (t) => {
    const { client, post, upload } = await prepare(t);
    const { song } = await upload('a.wav', wave(60));
    const { identity, token } = await (await joinAs(client, 'layla'))(room_number);
    const play = () => post('play_user_song', { room_number, song_id: song.id, requester_identity: identity });
    assert.equal((await play()).error, 'not_alone_on_stage');
    await client.fetch('/api/floor?action=request', { headers: { 'X-App-Key': appKey, 'X-LiveKit-Token': token } });
    assert.equal((await play()).duration_seconds, 60);
    const state = () => client.post('/_control/songs', { room_number });
    await post('seek_user_song', { room_number, position_ms: 30_000 });
    assert.ok((await state()).position_ms >= 30_000);
    await post('pause_user_song', { room_number });
    assert.equal((await state()).is_running, false);
    await post('stop_user_song', { room_number });
    assert.equal((await state()).owner, null);
    assert.equal((await post('stop_user_song', { room_number })).error, 'not_playing');
});
