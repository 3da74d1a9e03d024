// The songs that a room plays by itself. Clients learn from the stage's state whether one plays.
import { bool, file, filled, from, like, upTo } from './contract.mjs';
import { bits, staffFor } from './moderation.mjs';
import { Refusal } from './replies.mjs';
import { findRoom } from './rooms.mjs';

const largest = 15_728_640;
const most = 20;
const first = [
    { title: 'يا ليل يا عين', duration_seconds: 272, file_size: 4_358_144 },
    { title: 'نسم علينا الهوا', duration_seconds: 185, file_size: 2_961_408 },
    { title: 'سماعي بياتي العريان — عزف منفرد على العود في أمسية الخميس', duration_seconds: 611, file_size: 9_780_224 },
];

export function songs(service) {
    service.keep('songs', () => ({ latestId: 0, rooms: new Map() }));
    const songsIn = (sent) => {
        staffFor(service, sent, bits.songs | bits.settings);
        return songsOf(service, sent.room_number);
    };

    const inRoom = { session_token: filled, room_number: from(1) };
    service.post('get_room_songs', inRoom, (sent) => {
        const { isOn, list } = songsIn(sent);
        return { success: true, music_enabled: isOn, songs: list, max_songs: most };
    });
    service.post('toggle_room_music', { ...inRoom, enabled: bool }, (sent) => {
        songsIn(sent).isOn = sent.enabled;
        service.state.floors.get(sent.room_number)?.tell();
        return { success: true };
    });
    const ids = { name: 'a list', accepts: Array.isArray, required: true };
    service.post('reorder_room_songs', { ...inRoom, song_ids: ids }, (sent) => {
        const room = songsIn(sent);
        const ordered = sent.song_ids.map((id) => room.list.find((song) => song.id === id));
        if (ordered.length !== room.list.length || ordered.includes(undefined))
            throw new Refusal('songs_changed', 'تغيّرت قائمة الأغاني');
        room.list = ordered;
        return { success: true };
    });
    service.post('delete_room_song', { ...inRoom, song_id: from(1) }, (sent) => {
        const room = songsIn(sent);
        const rest = room.list.filter(({ id }) => id !== sent.song_id);
        const success = rest.length < room.list.length;
        room.list = rest;
        return { success };
    });

    const form = { session_token: filled, room_number: like('a number', /^[1-9]\d*$/), title: upTo(200), file };
    service.upload('upload_room_song', form, ({ title, file: { name, bytes }, ...sent }) => {
        const { list } = songsIn({ ...sent, room_number: Number(sent.room_number) });
        if (!/\.(mp3|ogg|wav|m4a|aac)$/i.test(name)) throw new Refusal('invalid_file', 'نوع الملف غير مدعوم');
        if (bytes.length > largest) throw new Refusal('file_too_large', 'الملف كبير جداً');
        if (list.length >= most) throw new Refusal('too_many_songs', 'بلغت الغرفة الحد الأقصى من الأغاني');
        const duration_seconds = Math.ceil(bytes.length / 16_000); // as if it were an MP3 file of 128 kbit/s
        const song = { id: ++service.state.songs.latestId, title, duration_seconds, file_size: bytes.length };
        service.state.music.remember(song, bytes);
        list.push(song);
        return { success: true, song };
    });
}

export function songsOf(service, room_number) {
    const { songs } = service.state;
    if (!songs.rooms.has(room_number)) {
        const isPremium = findRoom(service, room_number)?.is_premium === 1;
        const list = isPremium ? first.map((song) => ({ id: ++songs.latestId, ...song })) : [];
        songs.rooms.set(room_number, { isOn: isPremium, list });
    }
    return songs.rooms.get(room_number);
}
