// Plays songs in the rooms: one of a member's own songs, or the room's songs while nobody is on the stage.
import { tune } from './drawing/humming.mjs';
import { MusicBot } from './media/music-bot.mjs';
import { toOpus } from './media/opus.mjs';
import { songsOf } from './songs.mjs';

const lookMs = 1000;
const quietMs = 10_000; // how long the stage must be empty before the room's songs play

export function music(service) {
    service.keep(
        'music',
        (random) => new Music(service, random),
        (all) => all.end(),
    );
}

class Music {
    #players = new Map(); // by room number
    #files = new WeakMap(); // the files of songs; a song without one is hummed
    #packets = new WeakMap(); // a promise for each song's packets
    #timer;

    constructor(service, random) {
        this.service = service;
        this.random = random;
        // Rooms have music only together with simulated members (`--company`), as tests don't expect any.
        if (service.hasCompany) this.#timer = setInterval(() => this.#look(), lookMs).unref();
    }

    remember(song, bytes) {
        this.#files.set(song, bytes);
    }

    // Returns a promise that fails when the song's file is no sound.
    packetsOf(song) {
        if (!this.#packets.has(song)) {
            const bytes = this.#files.get(song);
            const rate = 48_000;
            const hummed = () => ({ samples: tune(this.random, { rate, notes: 60 }), sampleRate: rate });
            this.#packets.set(song, toOpus(bytes ? { bytes } : hummed()));
        }
        return this.#packets.get(song);
    }

    player(room_number) {
        if (!this.#players.has(room_number)) {
            const bot = new MusicBot(this.service.state.media.room(room_number));
            this.#players.set(room_number, { bot, next: 0, waitsUntil: 0 });
        }
        return this.#players.get(room_number);
    }

    end() {
        clearInterval(this.#timer);
        for (const { bot } of this.#players.values()) bot.stop();
    }

    #look() {
        const { media, floors } = this.service.state;
        for (const [number, room] of media) {
            const player = this.player(number);
            const { isOn, list } = songsOf(this.service, number);
            if (floors.get(number)?.speakers.length > 0) player.waitsUntil = Date.now() + quietMs;
            const mayPlay = isOn && list.length > 0 && room.clients.length > 0 && Date.now() > player.waitsUntil;
            if (!mayPlay && player.bot.song?.isOfRoom) player.bot.stop();
            if (mayPlay && !player.bot.song) this.#playNext(player, list);
        }
    }

    async #playNext(player, list) {
        const song = list[player.next++ % list.length];
        player.waitsUntil = Infinity; // until its sound is ready
        const packets = await this.packetsOf(song).catch(() => null);
        player.waitsUntil = 0;
        if (packets && !player.bot.song)
            player.bot.play({ packets, ms: song.duration_seconds * 1000, isOfRoom: true });
    }
}
