// The participant that plays the service's songs in a room. It comes with the first song.
import { packetMs } from './opus.mjs';
import { soundTrack } from './room.mjs';

const ticks = packetMs * 48; // how far the track's clock advances with each packet

export class MusicBot {
    #room;
    #person;
    #track;
    #song = null;
    #timer;
    #next = 0; // number of the song's next packet
    #sent = 0;
    #due = 0; // when the next one goes out

    constructor(room) {
        this.#room = room;
    }

    get song() {
        return this.#song;
    }

    get isRunning() {
        return Boolean(this.#timer);
    }

    get positionMs() {
        return this.#next * packetMs;
    }

    // Plays a song from its beginning, and ends the one before. A song has `packets`, which are repeated until its `ms`
    // are over, and `isOfRoom` when nobody has asked for it.
    play(song) {
        this.stop();
        this.#song = song;
        this.#next = 0;
        this.#enter();
        this.#tell(Boolean(song.isOfRoom));
        this.resume();
    }

    stop() {
        this.pause();
        if (this.#song?.isOfRoom) this.#tell(false);
        this.#song = null;
    }

    pause() {
        clearInterval(this.#timer);
        this.#timer = undefined;
    }

    resume() {
        if (this.#timer || !this.#song) return;
        this.#due = Date.now();
        this.#timer = setInterval(() => this.#send(), packetMs).unref();
    }

    seek(ms) {
        this.#next = Math.floor(ms / packetMs);
    }

    #enter() {
        const identity = `music_bot_${this.#room.name}`;
        if (this.#person && this.#room.people.get(identity) === this.#person) return;
        this.#person = this.#room.enter({ identity, name: 'Music', metadata: { bg_playing: false } });
        this.#track = soundTrack('music');
        this.#room.publish(this.#person, this.#track);
    }

    #tell(bg_playing) {
        this.#room.change(this.#person.identity, { metadata: { bg_playing } });
    }

    // Sends all packets that are due by now: on a busy machine, timers come late.
    #send() {
        const { packets, ms } = this.#song;
        for (; this.#due <= Date.now(); this.#due += packetMs) {
            if (this.positionMs >= ms) return this.stop();
            const payload = packets[this.#next++ % packets.length];
            const timestamp = (Math.floor(this.#due / packetMs) * ticks) % 2 ** 32;
            const header = { sequenceNumber: this.#sent++ % 2 ** 16, timestamp, marker: false };
            for (const listener of this.#track.listeners) listener({ header, payload });
            this.#person.level = 0.4;
        }
    }
}
