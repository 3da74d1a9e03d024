// The cameras of simulated members. The members switch them on and off, answer those who want to watch, and ask to
// watch the cameras of real people.
import { readdirSync, readFileSync } from 'node:fs';
import { newSid, sources, trackTypes } from './media/room.mjs';

const pictureMs = 150;
const mostCameras = 3; // in one room at a time
const longestPacket = 1100;

// The pictures by portrait. Each file holds one WebP chunk, which is a whole VP8 picture and can be sent as it is.
const folder = new URL('contents/cameras/', import.meta.url);
const films = new Map();
for (const name of readdirSync(folder).sort()) {
    const portrait = Number(name.split('-')[0]);
    const file = readFileSync(new URL(name, folder));
    const picture = file.subarray(20, 20 + file.readUInt32LE(16));
    films.set(portrait, [...(films.get(portrait) ?? []), picture]);
}

class Camera {
    viewers = new Set(); // identities
    track = {
        sid: newSid('TR'),
        name: 'camera',
        type: trackTypes.video,
        source: sources.camera,
        muted: false,
        width: 320,
        height: 240,
        mimeType: 'video/VP8',
        listeners: new Set(),
        askForWholePicture() {}, // each picture is a whole one anyway
    };
    #step = 0;
    #sequence = 0;

    constructor(film, isOver) {
        const timer = setInterval(() => (isOver() ? clearInterval(timer) : this.#send(film)), pictureMs).unref();
    }

    #send(film) {
        const picture = film[this.#step++ % film.length];
        const timestamp = (this.#step * pictureMs * 90) % 2 ** 32; // the clock of videos counts 90 in a millisecond
        for (let at = 0; at < picture.length; at += longestPacket) {
            // VP8's own header in each packet: whether a picture begins there.
            const begins = Buffer.from([at === 0 ? 0x10 : 0]);
            const marker = at + longestPacket >= picture.length;
            const header = { sequenceNumber: this.#sequence++ % 2 ** 16, timestamp, marker };
            const payload = Buffer.concat([begins, picture.subarray(at, at + longestPacket)]);
            for (const listener of this.track.listeners) listener({ header, payload });
        }
    }
}

export function cameras(service) {
    const tell = (gathering, person, to, message) =>
        gathering.send(person, { ...message, ts: Date.now() }, 'chat', to);

    const switchOn = ({ room }, person) => {
        const camera = new Camera(
            films.get(person.member.avatar),
            () => person.camera !== camera || room.people.get(person.identity) !== person,
        );
        person.camera = camera;
        room.publish(person, camera.track);
    };
    const switchOff = (gathering, person) => {
        const { track, viewers } = person.camera;
        person.camera = undefined;
        gathering.room.unpublish(person, track);
        if (viewers.size > 0)
            tell(gathering, person, [...viewers], { type: 'camera_view_revoke', reason: 'camera_disabled' });
    };

    const beat = (gathering) => {
        const { random, present, room } = gathering;
        const filmed = present.filter(({ camera }) => camera);
        for (const person of filmed) {
            if (person.mutes.has('camera') || random.chance(0.001)) switchOff(gathering, person);
        }
        const able = present.filter(({ member, camera, mutes }) => films.has(member.avatar) && !camera && !mutes.has('camera'));
        if (filmed.length < mostCameras && able.length > 0 && random.chance(filmed.length === 0 ? 1 : 0.02))
            switchOn(gathering, random.of(able));

        // The simulated members ask one after the other to watch a real person's camera.
        for (const { identity, client, tracks } of room.people.values()) {
            if (!client || ![...tracks.values()].some(({ source, muted }) => source === sources.camera && !muted)) continue;
            if (!random.chance(0.01)) continue;
            const person = random.of(present);
            tell(gathering, person, [identity], { type: 'camera_view_request', requesterName: person.name });
        }
    };

    const hear = (gathering, person, { type }, from) => {
        const { camera } = person;
        if (type === 'camera_view_stop') camera?.viewers.delete(from);
        if (type !== 'camera_view_request' || !camera) return;
        const approved = camera.viewers.has(from) || gathering.random.chance(0.8);
        gathering.later(person, 1200, () => {
            if (person.camera !== camera) return;
            if (approved) camera.viewers.add(from);
            tell(gathering, person, [from], { type: 'camera_view_response', approved });
        });
    };
    service.habits.push({ beat, hear });
}
