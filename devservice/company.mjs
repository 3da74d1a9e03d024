// Simulated members, so that whoever tries the program is not alone: they take turns on the stage, chat, answer, come
// and go, and obey the room's staff as any client does.
import { answers, lines, members } from './contents/company.mjs';
import { countries } from './contents/rooms.mjs';
import { newSid, sources } from './media/room.mjs';

const beatMs = 300;
const patienceMs = 60_000; // for somebody real

export function company(service) {
    service.keep(
        'company',
        (random) => new Company(service, random),
        (all) => all.end(),
    );
}

class Company {
    #gatherings = new Map(); // by room number

    constructor(service, random) {
        this.service = service;
        this.random = random;
    }

    // Before somebody enters, so that he finds them there.
    gather(room) {
        if (!this.service.hasCompany || this.#gatherings.has(room.room_number)) return;
        const forget = () => this.#gatherings.delete(room.room_number);
        this.#gatherings.set(room.room_number, new Gathering(this.service, room, this.random, forget));
    }

    end() {
        for (const gathering of [...this.#gatherings.values()]) gathering.end();
    }
}

class Gathering {
    #away = [];
    #language;
    #lastVisit = Date.now();
    #timer = setInterval(() => this.#beat(), beatMs).unref();

    constructor({ origin, state }, { room_number, country_code, online_count }, random, forget) {
        this.origin = origin;
        this.random = random;
        this.forget = forget;
        this.room = state.media.room(room_number);
        this.stage = () => state.floors?.get(room_number);
        this.#language = countries[country_code?.split(',')[0]]?.[0] ?? 'ar';
        const all = members[this.#language].map((member, index) => ({
            ...member,
            identity: `user_${5001 + index}_${room_number}`,
            userId: 5001 + index,
        }));
        const present = Math.min(all.length - 1, online_count);
        this.#away = all.slice(present);
        all.slice(0, present).forEach((member) => this.#enter(member));
    }

    end() {
        clearInterval(this.#timer);
        for (const person of this.#present) this.room.leave(person.identity);
        this.forget();
    }

    get #present() {
        return [...this.room.people.values()].filter(({ member }) => member);
    }

    #enter(member) {
        const { name, tp = 0, RT, MOD, name_bg, is_guest = false, is_reseller = false } = member;
        const metadata = {
            tp,
            user_id: member.userId,
            display_name: name,
            is_guest,
            is_registered: Boolean(RT),
            ...(RT && { RT, MOD, name_bg }),
            is_reseller,
        };
        const person = this.room.enter({ identity: member.identity, name, metadata });
        Object.assign(person, { member, mutes: new Set(), hear: (packet) => this.#hear(person, packet) });
        this.#introduce(person);
    }

    // What happens by itself. The chances are those of one beat.
    #beat() {
        const { random, room } = this;
        if (room.clients.length > 0) this.#lastVisit = Date.now();
        else if (Date.now() - this.#lastVisit > patienceMs) return this.end();
        const present = this.#present;
        if (present.length === 0 || room.clients.length === 0) return;
        for (const person of present) this.#speak(person);
        if (random.chance(0.03)) this.#write(random.of(present), random.of(lines[this.#language]));
        if (random.chance(0.01)) this.#takeTurn(random.of(present));
        if (random.chance(0.004)) {
            const goes = random.of(present);
            room.leave(goes.identity);
            this.#enter(this.#away.shift());
            this.#away.push(goes.member);
        }
    }

    #takeTurn(person) {
        const stage = this.stage();
        if (!stage) return;
        const talks = this.#present.find(({ identity }) => stage.speakers.includes(identity));
        if (talks) stage.release(talks.identity);
        else if (stage.speakers.length === 0 && !person.mutes.has('mic')) stage.request(person.identity);
    }

    #speak(person) {
        const isOnStage = this.stage()?.speakers.includes(person.identity) ?? false;
        const [track] = person.tracks.values();
        if (isOnStage && !track) this.room.publish(person, microphone());
        if (!isOnStage && track) this.room.unpublish(person, track);
        if (isOnStage && this.random.chance(0.85)) person.level = this.random.between(0.2, 0.9);
        const othersWait = isOnStage && this.stage().queue.length > 0;
        if (othersWait && this.random.chance(0.06)) this.stage().release(person.identity);
    }

    #hear(person, { value, participantIdentity: from }) {
        const message = JSON.parse(Buffer.from(value.value.payload));
        const isForHim = message.target === undefined || message.target === person.identity;
        if (message.action === 'request_profile' && isForHim) this.#introduce(person);
        if (message.type === 'chat' && message.private) this.#answer(person, message, from);
        const isByStaff = !from || this.room.people.get(from)?.metadata.tp >= 2;
        if (message.type === 'floor_control' && message.target === person.identity && isByStaff)
            this.#obey(person, message.action);
    }

    #obey(person, action) {
        if (action === 'KICK') {
            this.room.leave(person.identity);
            this.#away.push(person.member);
        }
        const [, un, kind] = /^(UN)?MUTE_(\w+)$/.exec(action) ?? [];
        if (!kind) return;
        const kinds = kind === 'ALL' ? ['chat', 'mic', 'camera', 'private'] : [kind.toLowerCase()];
        for (const each of kinds) un ? person.mutes.delete(each) : person.mutes.add(each);
        if (person.mutes.has('mic')) this.stage()?.release(person.identity);
        this.#introduce(person);
    }

    #introduce(person) {
        const { identity, member, metadata, mutes } = person;
        const profile = {
            type: 'floor',
            action: 'profile',
            from: identity,
            avatar: `${this.origin}/avtr/uploads/avatar_${member.avatar}.png`,
            status: member.status ?? '',
            tp: metadata.tp,
            rejectPM: false,
            RT: member.RT ?? '',
            is_registered: metadata.is_registered,
            is_reseller: metadata.is_reseller,
            is_muted: false,
            is_broadcast_muted: false,
            ...Object.fromEntries(
                ['chat', 'mic', 'camera', 'private'].map((kind) => [`is_${kind}_muted`, mutes.has(kind)]),
            ),
        };
        this.#send(person, profile, 'floor');
    }

    #answer(person, { messageId }, from) {
        const later = (ms, act) =>
            setTimeout(() => this.room.people.get(person.identity) === person && act(), ms).unref();
        const receipt = { type: 'read_receipt', messageId, recipientIdentity: from, ts: Date.now() };
        later(1000, () => this.#send(person, receipt, 'chat', [from]));
        later(3000, () => this.#write(person, this.random.of(answers[this.#language]), from));
    }

    #write(person, text, to) {
        if (person.mutes.has(to ? 'private' : 'chat')) return;
        const message = {
            type: 'chat',
            messageId: Date.now() * 1000,
            text,
            private: Boolean(to),
            senderName: person.name,
            senderTp: person.metadata.tp,
            ...(to && { to }),
            toLabel: to ? (this.room.people.get(to)?.name ?? '') : null,
            ts: Date.now(),
            textColor: 0xff000000,
        };
        this.#send(person, message, 'chat', to ? [to] : []);
    }

    #send({ identity, sid }, message, topic, to = []) {
        const sender = { participantIdentity: identity, participantSid: sid };
        const payload = Buffer.from(JSON.stringify(message));
        const value = { case: 'user', value: { payload, topic, ...sender } };
        this.room.deliver({ ...sender, destinationIdentities: to, value });
    }
}

// It is silent: the others see that he speaks, but there is nothing to hear.
const microphone = () => ({
    sid: newSid('TR'),
    name: 'microphone',
    type: 0,
    source: sources.microphone,
    muted: false,
    mimeType: 'audio/opus',
    listeners: new Set(),
    askForWholePicture() {},
});
