// One media room: the record of who is in it, which the service's own calls read and change, and what its members
// are told about it. It speaks of messages as the media protocol names them; a member's client encodes them.
import { secret } from '../tokens.mjs';

// Numbers of the media protocol
export const reasons = {
    untold: 0,
    left: 1,
    joinedElsewhere: 2,
    serverStopped: 3,
    removed: 4,
    roomClosed: 5,
    connectionLost: 9,
};
export const sources = { camera: 1, microphone: 2, screen: 3, screen_sound: 4 };
export const trackTypes = { sound: 0, video: 1 };
export const qualities = { poor: 0, good: 1, excellent: 2, lost: 3 };

// A track of a simulated member. If it gives packets to its listeners, it can be heard.
export const soundTrack = (name) => ({
    sid: newSid('TR'),
    name,
    type: trackTypes.sound,
    source: sources.microphone,
    muted: false,
    mimeType: 'audio/opus',
    listeners: new Set(),
    askForWholePicture() {},
});

// A member's state, as the media protocol numbers it
const present = 2;
const gone = 3;
const speakersMs = 400; // how often the members are told who speaks
const newsMs = 3000; // how often the others are told of silent members
const withSuccessor = [reasons.untold, reasons.joinedElsewhere]; // the others don't see him leave, as he comes in again

export const newSid = (kind) => `${kind}_${secret(9)}`;

export class Room {
    sid = newSid('RM');
    people = new Map(); // by identity; a simulated one has no client, but may hear(packet)
    past = []; // who has left, and when
    #decided = new Map(); // what the service has changed for each member: it is also valid when he comes again
    #stamped = new Map(); // the metadata of those changes that were told at once
    #speaking = new Map(); // sid -> loudness, as it was last told
    #speakersTimer;
    #news = new Map(); // silent members of whom the others haven't been told yet, by identity
    #newsTimer;
    onLeave = () => {};
    onMessage = () => {}; // called with each message from a member to all others

    constructor(name) {
        this.name = name;
    }

    get clients() {
        return [...this.people.values()].flatMap(({ client }) => client ?? []);
    }

    // A member with the same identity who is still in the room is removed. If his token is the same, it is his own
    // program, which connects anew.
    enter({ identity, name, metadata = {}, tokenId, client = null }) {
        const isSame = tokenId && tokenId === this.people.get(identity)?.tokenId;
        this.leave(identity, isSame ? reasons.untold : reasons.joinedElsewhere);
        const person = {
            sid: newSid('PA'),
            identity,
            name,
            metadata,
            stamp: { ...metadata, ...this.#stamped.get(identity) }, // what the others are told of it
            tokenId,
            client,
            canPublish: true,
            joinedAt: Date.now(),
            tracks: new Map(), // by sid
            hasPublished: false,
            permissions: null, // who may have which of his tracks; null: all may have all
            level: 0, // how loud he spoke since that was last told, from 0 to 1
        };
        apply(this.#decided.get(identity), person);
        if (client) this.#tellInTime(person);
        else this.#tellAbout(person); // simulated members speak at once, so the others must know them first
        this.people.set(identity, person);
        if (client) {
            this.#speakersTimer ??= setInterval(() => this.#tellSpeakers(), speakersMs);
            this.#newsTimer ??= setInterval(() => this.#tellNews(), newsMs);
        }
        return person;
    }

    leave(identity, reason = reasons.left) {
        const person = this.people.get(identity);
        if (!person) return;
        this.people.delete(identity);
        this.past.push({ name: person.name, metadata: person.metadata, joinedAt: person.joinedAt, leftAt: Date.now() });
        person.client?.end(reason);
        this.onLeave(identity);
        for (const { client } of this.people.values()) client?.forget(person);
        this.#tellInTime(person, { state: gone, disconnectReason: reason });
        if (this.clients.length === 0) this.#stopTimers();
    }

    close(reason = reasons.roomClosed) {
        for (const identity of [...this.people.keys()]) this.leave(identity, reason);
        this.#stopTimers();
    }

    #stopTimers() {
        clearInterval(this.#speakersTimer);
        clearInterval(this.#newsTimer);
        this.#speakersTimer = this.#newsTimer = undefined;
        this.#news.clear();
    }

    // Changes what the service says of a member: keys of his metadata such as tp, his name, whether he may publish. The
    // others needn't be told of the metadata before he enters anew.
    change(identity, changes, isStamped = true) {
        const before = this.#decided.get(identity);
        this.#decided.set(identity, {
            ...before,
            ...changes,
            metadata: { ...before?.metadata, ...changes.metadata },
        });
        if (isStamped) this.#stamped.set(identity, { ...this.#stamped.get(identity), ...changes.metadata });
        const person = this.people.get(identity);
        if (!person) return;
        apply(changes, person);
        person.stamp = { ...person.stamp, ...this.#stamped.get(identity) };
        if (!person.canPublish) person.client?.silence();
        this.#tellAbout(person);
    }

    // Sends a message of the service itself, which has no sender.
    say(message, { topic, to = [] } = {}) {
        const payload = Buffer.from(typeof message === 'string' ? message : JSON.stringify(message));
        this.deliver({ value: { case: 'user', value: { payload, topic } }, destinationIdentities: to });
    }

    // Sends a packet to those it is meant for, but never back to its sender.
    deliver(packet, reliable = true) {
        const to = packet.destinationIdentities;
        if (to.length === 0 && packet.participantIdentity) this.onMessage(read(packet), packet.participantIdentity);
        for (const { identity, client, hear } of [...this.people.values()]) {
            if (identity === packet.participantIdentity || (to.length > 0 && !to.includes(identity))) continue;
            client?.receive(packet, reliable);
            hear?.(packet);
        }
    }

    publish(person, track) {
        person.tracks.set(track.sid, track);
        person.hasPublished = true;
        this.#tellAbout(person);
        for (const { client } of this.people.values())
            if (client !== person.client) client?.offerTrack(person, track);
    }

    unpublish(person, track) {
        person.tracks.delete(track.sid);
        this.#tellAbout(person);
        for (const { client } of this.people.values()) client?.forget(person, track);
    }

    mute(person, track, muted) {
        track.muted = muted;
        this.#tellAbout(person);
    }

    // The same by the service's order, which the member's own program has to be told.
    muteByService(person, track, muted) {
        this.mute(person, track, muted);
        person.client?.tell('mute', { sid: track.sid, muted });
    }

    rate(person, quality) {
        this.#tell('connectionQuality', {
            updates: [{ participantSid: person.sid, quality: qualities[quality], score: 4 }],
        });
    }

    describeOthers(identity) {
        return [...this.people.values()].filter((person) => person.identity !== identity).map(describe);
    }

    // Stores who may get which of his tracks, as his client has told it.
    permit(person, permissions) {
        person.permissions = permissions;
        for (const client of this.clients) client.checkPermissions(person);
    }

    #tell(name, value) {
        for (const client of this.clients) client.tell(name, value);
    }

    #tellAbout(person) {
        this.#news.delete(person.identity);
        this.#tell('update', { participants: [describe(person)] });
    }

    // Tells the others about a member: at once when he has published something, and later for silent members, together
    // with all other news, as a real server does. What a silent member sends before that comes from somebody whom the
    // others' programs don't know yet. When a member has entered again before the others were told of his earlier stay,
    // they are told at once.
    #tellInTime(person, more) {
        const isNewStay = this.#news.has(person.identity) && this.#news.get(person.identity).sid !== person.sid;
        this.#news.set(person.identity, { ...describe(person), ...more });
        if (person.hasPublished) this.#tellNews([person.identity]);
        else if (isNewStay) queueMicrotask(() => this.#tellNews([person.identity])); // when he has entered, so that he is told, too
    }

    #tellNews(identities = [...this.#news.keys()]) {
        const participants = identities.flatMap((identity) => this.#news.get(identity) ?? []);
        for (const identity of identities) this.#news.delete(identity);
        const told = participants.filter(({ disconnectReason }) => !withSuccessor.includes(disconnectReason));
        if (told.length > 0) this.#tell('update', { participants: told });
    }

    #tellSpeakers() {
        const speakers = [];
        for (const person of this.people.values()) {
            const level = person.level < 0.01 ? 0 : Math.ceil(person.level * 10) / 10;
            person.level = 0;
            if (level === (this.#speaking.get(person.sid) ?? 0)) continue;
            this.#speaking.set(person.sid, level);
            speakers.push({ sid: person.sid, level, active: level > 0 });
        }
        if (speakers.length > 0) this.#tell('speakersChanged', { speakers });
    }
}

function read({ value }) {
    try {
        return JSON.parse(Buffer.from(value.value.payload)) ?? {};
    } catch {
        return {}; // not one of our messages
    }
}

function apply({ metadata, ...others } = {}, person) {
    Object.assign(person, others, { metadata: { ...person.metadata, ...metadata } });
}

export const mayHave = ({ permissions }, track, { sid, identity }) =>
    !permissions ||
    permissions.some(
        ({ participantSid, participantIdentity, allTracks, trackSids }) =>
            (participantIdentity === identity || participantSid === sid) && (allTracks || trackSids.includes(track.sid)),
    );

export function describe({ sid, identity, name, stamp, canPublish, joinedAt, tracks, hasPublished }) {
    return {
        sid,
        identity,
        name,
        state: present,
        metadata: JSON.stringify(stamp),
        joinedAt: BigInt(Math.floor(joinedAt / 1000)),
        joinedAtMs: BigInt(joinedAt),
        isPublisher: hasPublished,
        permission: { canSubscribe: true, canPublish, canPublishData: true, canUpdateMetadata: false },
        tracks: [...tracks.values()].map(({ sid, name, type, source, muted, width, height, mimeType }) => ({
            sid,
            name,
            type,
            source,
            muted,
            width,
            height,
            mimeType,
        })),
    };
}
