// The songs that members keep for themselves. A member can play one to the room while he is alone on the stage. The
// service doesn't stop it by itself: his client has to.
import { signedIn } from './accounts.mjs';
import { file, filled, from, upTo } from './contract.mjs';
import { packetMs } from './media/opus.mjs';
import { Refusal } from './replies.mjs';
import { songsOf } from './songs.mjs';

const max_songs = 10;
const max_bytes = 50 << 20;

export function userSongs(service) {
    service.keep('userSongs', () => ({ latestId: 0, lists: new Map() })); // by account
    const listOf = (session_token) => {
        const { lists } = service.state.userSongs;
        const { key } = signedIn(service, session_token);
        if (!lists.has(key)) lists.set(key, []);
        return lists.get(key);
    };
    const bytesOf = (list) => list.reduce((sum, { file_size }) => sum + file_size, 0);
    const find = ({ session_token, song_id }) => {
        const song = listOf(session_token).find(({ id }) => id === song_id);
        if (!song) throw new Refusal('song_not_found', 'لم نجد هذه الأغنية');
        return song;
    };

    service.post('get_user_songs', { session_token: filled }, ({ session_token }) => {
        const songs = listOf(session_token);
        return { success: true, songs, max_songs, total_bytes: bytesOf(songs), max_bytes };
    });

    const form = { session_token: filled, title: upTo(200), file };
    service.upload('upload_user_song', form, async ({ session_token, title, file: { name, bytes } }) => {
        const list = listOf(session_token);
        if (list.length >= max_songs) throw new Refusal('too_many_songs', 'بلغت الحد الأقصى من الأغاني');
        if (bytesOf(list) + bytes.length > max_bytes) throw new Refusal('storage_full', 'لا توجد مساحة كافية لهذه الأغنية');
        const { music, userSongs } = service.state;
        const song = { id: ++userSongs.latestId, title, file_size: bytes.length };
        music.remember(song, bytes);
        const packets = /\.(mp3|ogg|wav|m4a|aac)$/i.test(name) && (await music.packetsOf(song).catch(() => null));
        if (!packets) throw new Refusal('invalid_file', 'تعذّرت قراءة هذا الملف كأغنية');
        song.duration_seconds = Math.ceil((packets.length * packetMs) / 1000);
        list.push(song);
        return { success: true, song };
    });

    const one = { session_token: filled, song_id: from(1) };
    service.post('delete_user_song', one, (sent) => {
        const list = listOf(sent.session_token);
        list.splice(list.indexOf(find(sent)), 1);
        return { success: true };
    });

    const inRoom = { session_token: filled, room_number: from(1) };
    service.post('play_user_song', { ...one, ...inRoom, requester_identity: filled }, async (sent) => {
        const song = find(sent);
        const speakers = service.state.floors.get(sent.room_number)?.speakers ?? [];
        if (speakers.length !== 1 || speakers[0] !== sent.requester_identity)
            throw new Refusal('not_alone_on_stage', 'يمكنك تشغيل أغنية عندما تكون وحدك على المنصة');
        const packets = await service.state.music.packetsOf(song);
        const owner = signedIn(service, sent.session_token).key;
        const ms = packets.length * packetMs;
        service.state.music.player(sent.room_number).bot.play({ packets, ms, owner });
        return { success: true, duration_seconds: song.duration_seconds };
    });

    // What a song's owner can do while it plays.
    const control = (name, more, act) =>
        service.post(name, { ...inRoom, ...more }, (sent) => {
            const { bot } = service.state.music.player(sent.room_number);
            if (bot.song?.owner !== signedIn(service, sent.session_token).key)
                throw new Refusal('not_playing', 'لا توجد أغنية لك قيد التشغيل');
            act(bot, sent);
            return { success: true };
        });
    control('stop_user_song', {}, (bot) => bot.stop());
    control('pause_user_song', {}, (bot) => bot.pause());
    control('resume_user_song', {}, (bot) => bot.resume());
    control('seek_user_song', { position_ms: from(0) }, (bot, { position_ms }) => bot.seek(position_ms));

    service.post('get_room_music_status', inRoom, ({ session_token, room_number }) => {
        signedIn(service, session_token);
        return { success: true, enabled: songsOf(service, room_number).isOn };
    });

    // What plays now, for tests, which can't hear it.
    service.post('/_control/songs', { room_number: from(1) }, ({ room_number }) => {
        const { bot } = service.state.music.player(room_number);
        return { owner: bot.song?.owner ?? null, is_running: bot.isRunning, position_ms: bot.positionMs };
    });
}
