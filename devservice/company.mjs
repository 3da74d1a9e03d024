// Simulated members, so that whoever tries the program is not alone. They take turns on the stage, chat, quote, react,
// write to newcomers, come and go, and obey the room's staff as any client does.
import { googleIdOf } from './accounts.mjs';
import { answers, lines, members, reactions } from './contents/company.mjs';
import { from } from './contract.mjs';
import { roomLanguage } from './contents/rooms.mjs';
import { soundTrack, sources } from './media/room.mjs';
import { banOf } from './moderation.mjs';
import { Refusal } from './replies.mjs';
import { isStaff, roles } from './roles.mjs';

const beatMs = 300;
const patienceMs = 60_000; // how long they stay after the last real person has left
const greetingMs = 15_000; // how long after his arrival somebody gets a first private message
const firstStranger = 20_000; // the ids of strangers begin here; no member has one

export function company(service) {
    service.keep(
        'company',
        (random) => new Company(service, random),
        (all) => all.end(),
    );

    const crowd = { room_number: from(1), people: from(1, 2000), seconds: from(1) };
    service.post('/_control/company/crowd', crowd, ({ room_number, people, seconds }) => {
        const gathering = service.state.company.gathering(room_number);
        if (!gathering) throw new Refusal('bad_request', `Nobody is in room ${room_number}`);
        gathering.passBy(people, seconds * 1000);
        return {};
    });
}

class Company {
    #gatherings = new Map(); // by room number

    constructor(service, random) {
        this.service = service;
        this.random = random;
    }

    // Called before somebody enters, so that he finds them there.
    gather(room) {
        if (!this.service.hasCompany || this.#gatherings.has(room.room_number)) return;
        const forget = () => this.#gatherings.delete(room.room_number);
        this.#gatherings.set(room.room_number, new Gathering(this.service, room, this.random, forget));
    }

    gathering(room_number) {
        return this.#gatherings.get(room_number);
    }

    end() {
        for (const gathering of [...this.#gatherings.values()]) gathering.end();
    }
}

// The simulated members in one room. Other files add habits to it (`Service.habits`).
class Gathering {
    #away = [];
    #said = []; // what was lately said to all
    #greeted = new Set(); // who has got a private message as a newcomer, by identity
    #met = new Set(); // the clients that have been told who the members are, by sid
    #lastVisit = Date.now();
    #timer = setInterval(() => this.#beat(), beatMs).unref();

    constructor(service, room, random, forget) {
        const { origin, state } = service;
        const { room_number, online_count } = room;
        this.service = service;
        this.number = room_number;
        this.origin = origin;
        this.random = random;
        this.forget = forget;
        this.room = state.media.room(room_number);
        this.stage = () => state.floors?.get(room_number);
        this.language = roomLanguage(room);
        const all = members[this.language].map((member) => ({ ...member, identity: `user_${member.userId}_${room_number}` }));
        const present = Math.min(all.length - 1, online_count);
        this.#away = all.slice(present);
        all.slice(0, present).forEach((member) => this.#enter(member));
    }

    end() {
        clearInterval(this.#timer);
        for (const person of this.present) this.room.leave(person.identity);
        this.forget();
    }

    get present() {
        return [...this.room.people.values()].filter(({ member }) => member);
    }

    #enter(member) {
        const { name, tp = roles.visitor, RT, MOD, name_bg, is_guest = false, is_reseller = false } = member;
        const metadata = {
            tp,
            user_id: member.userId,
            google_id: googleIdOf(member.userId),
            display_name: name,
            is_guest,
            is_registered: Boolean(RT),
            ...(RT && { RT, MOD, name_bg }),
            is_reseller,
        };
        const person = this.room.enter({ identity: member.identity, name, metadata });
        Object.assign(person, { member, mutes: new Set(), hear: (packet) => this.#hear(person, packet) });
        this.#introduce(person);
        return person;
    }

    // What the simulated members do by themselves. Each `chance` is that of one beat.
    #beat() {
        const { random, room } = this;
        if (room.clients.length > 0) this.#lastVisit = Date.now();
        else if (Date.now() - this.#lastVisit > patienceMs) return this.end();
        const present = this.present;
        if (present.length === 0) return this.end(); // the room was closed
        if (room.clients.length === 0) return;
        for (const person of present) this.#speak(person);
        if (random.chance(0.03)) this.write(random.of(present), random.of(lines[this.language]), { quotes: 0.25 });
        if (random.chance(0.02) && this.#said.length > 0) this.#react(random.of(present), random.of(this.#said));
        for (const { beat } of this.service.habits) beat?.(this);
        this.#meet(present);
        this.#greet(present);
        this.#takeTurn(present);
        if (random.chance(0.004)) {
            const comes = this.#away.find((member) => this.#mayCome(member));
            if (comes) this.#comeBack(comes);
            this.#sendAway(random.of(present));
        }
    }

    #mayCome({ userId }) {
        return !banOf(this.service, this.number, userId);
    }

    // Picks one of those whom `matches` accepts. He comes if he is away, else he leaves.
    comeOrGo(matches) {
        const here = this.present.filter(({ member }) => matches(member));
        const away = this.#away.filter((member) => matches(member) && this.#mayCome(member));
        const chosen = this.random.of([...here.map(({ member }) => member), ...away]);
        if (!chosen) return {};
        const comes = away.includes(chosen);
        if (comes) this.#comeBack(chosen);
        else this.#sendAway({ identity: chosen.identity, member: chosen });
        return { name: chosen.name, comes };
    }

    // `count` strangers come in the first half of this time, say something, and leave in the second. Some want to speak.
    passBy(count, ms) {
        const sometime = () => this.random.between(0, ms / 2);
        const come = (place) => {
            const like = this.random.of(members[this.language]);
            const userId = firstStranger + place;
            const name = `${like.name} ${place + 1}`;
            const person = this.#enter({ name, avatar: like.avatar, userId, identity: `user_${userId}_${this.number}`, isStranger: true });
            this.later(person, sometime(), () => this.write(person, this.random.of(lines[this.language]), {}));
            if (this.random.chance(0.1) && !person.metadata.is_mic_muted) this.stage()?.request(person.identity);
            return person;
        };
        for (let place = 0; place < count; ++place) {
            const [comes, goes] = [sometime(), ms / 2 + sometime()];
            setTimeout(() => {
                if (this.present.length === 0) return; // the room was closed
                const person = come(place);
                this.later(person, goes - comes, () => this.room.leave(person.identity));
            }, comes).unref();
        }
    }

    #comeBack(member) {
        this.#away.splice(this.#away.indexOf(member), 1);
        this.#enter(member);
    }

    // Removes somebody, who may come back later unless he is a stranger.
    #sendAway({ identity, member }) {
        this.room.leave(identity);
        if (!member.isStranger) this.#away.push(member);
    }

    // Plays a client that restarts, as some do to change how they treat sound. The others keep his place meanwhile.
    restart(person, { comesBack }) {
        const { identity, member } = person;
        if (member.isStranger) return;
        const tell = (type) => this.send(this.room.people.get(identity), { type, identity }, 'floor_control');
        tell('audio_profile_transition');
        this.later(person, 500, () => {
            this.room.leave(identity);
            if (!comesBack) return this.#away.push(member);
            const comeBack = () => {
                if (this.present.length === 0) return; // they have all gone
                if (!this.#mayCome(member)) return this.#away.push(member);
                this.#enter(member);
                this.later(this.room.people.get(identity), 1000, () => tell('audio_profile_transition_end'));
            };
            setTimeout(comeBack, 5000).unref();
        });
    }

    // All simulated members tell a newcomer's client who they are, even if it doesn't ask.
    #meet(present) {
        const sids = [...this.room.people.values()].filter(({ client }) => client).map(({ sid }) => sid);
        if (sids.some((sid) => !this.#met.has(sid))) present.forEach((person) => this.#introduce(person));
        this.#met = new Set(sids);
    }

    // One of the simulated members writes a private message to each newcomer.
    #greet(present) {
        for (const { identity, joinedAt, client } of this.room.people.values()) {
            const isNew = !this.#greeted.has(identity) && Date.now() - joinedAt > greetingMs;
            if (!isNew || !client) continue;
            this.#greeted.add(identity);
            this.write(this.random.of(present), answers[this.language][0], { to: identity });
        }
    }

    // One simulated member speaks for about half a minute, then another one.
    #takeTurn(present) {
        const stage = this.stage();
        if (!stage) return;
        const talks = present.find(({ identity }) => stage.speakers.includes(identity));
        const next = this.random.of(present);
        if (talks && this.random.chance(0.01)) stage.release(talks.identity);
        // Meanwhile others ask for the microphone.
        const isWanted = stage.speakers.length === 0 ? this.random.chance(0.1) : stage.queue.length < 2 && this.random.chance(0.01);
        if (isWanted && !next.mutes.has('mic') && !next.metadata.is_mic_muted) stage.request(next.identity);
    }

    #speak(person) {
        const isOnStage = this.stage()?.speakers.includes(person.identity) ?? false;
        const track = [...person.tracks.values()].find(({ source }) => source === sources.microphone);
        // The track is silent: the others see that he speaks, but there is nothing to hear.
        if (isOnStage && !track) this.room.publish(person, soundTrack('microphone'));
        if (!isOnStage && track) this.room.unpublish(person, track);
        if (isOnStage && this.random.chance(0.85)) person.level = this.random.between(0.2, 0.9);
        const isAwaited = isOnStage && this.stage().queue.some((identity) => this.room.people.get(identity)?.client);
        if (isAwaited && this.random.chance(0.06)) this.stage().release(person.identity);
    }

    #hear(person, { value, participantIdentity: from }) {
        const message = JSON.parse(Buffer.from(value.value.payload));
        const isForHim = message.target === undefined || message.target === person.identity;
        if (message.action === 'request_profile' && isForHim) this.#introduce(person);
        if (message.type === 'chat' && message.private) this.#answer(person, message, from);
        if (message.type === 'chat' && !message.private) this.#listen(message);
        const isByStaff = !from || isStaff(this.room.people.get(from)?.metadata.tp);
        if (message.type === 'floor_control' && message.target === person.identity && isByStaff)
            this.#obey(person, message);
        for (const { hear } of this.service.habits) hear?.(this, person, message, from);
    }

    #obey(person, { action, duration_minutes }) {
        if (action === 'KICK') this.#sendAway(person);
        const [, un, kind] = /^(UN)?MUTE_(\w+)$/.exec(action) ?? [];
        if (!kind) return;
        const kinds = kind === 'ALL' ? ['chat', 'mic', 'camera', 'private'] : [kind.toLowerCase()];
        for (const each of kinds) un ? person.mutes.delete(each) : person.mutes.add(each);
        if (person.mutes.has('mic')) this.stage()?.release(person.identity);
        this.#introduce(person);
        if (!un && duration_minutes)
            this.later(person, duration_minutes * 60_000, () => this.#obey(person, { action: `UN${action}` }));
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
        this.send(person, profile, 'floor');
    }

    // Two of the simulated members react to what a client writes to everybody.
    #listen(message) {
        if (this.#said.some(({ messageId }) => messageId === message.messageId)) return;
        this.#remember(message);
        const [first, second] = this.random.shuffled(this.present);
        this.later(first, 1500, () => this.#react(first, message));
        if (second) {
            const answer = this.random.of(answers[this.language]);
            this.later(second, 4000, () => this.write(second, answer, { quoted: message }));
        }
    }

    #remember(message) {
        this.#said = [...this.#said, message].slice(-10);
    }

    later(person, ms, act) {
        setTimeout(() => this.room.people.get(person?.identity) === person && act(), ms).unref();
    }

    #react(person, { messageId }) {
        const reaction = { type: 'reaction', messageId, emoji: this.random.of(reactions), ts: Date.now() };
        this.send(person, { ...reaction, senderIdentity: person.identity }, 'chat');
    }

    #answer(person, { messageId }, from) {
        const receipt = { type: 'read_receipt', messageId, recipientIdentity: from, ts: Date.now() };
        this.later(person, 1000, () => this.send(person, receipt, 'chat', [from]));
        this.later(person, 3000, () => this.write(person, this.random.of(answers[this.language]), { to: from }));
    }

    write(person, text, { to, quotes = 0, quoted, more = {} }) {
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
            ...more,
        };
        if (this.random.chance(quotes)) quoted ??= this.#said.at(-1);
        if (quoted)
            message.quotedMessage = {
                senderLabel: quoted.senderName,
                text: quoted.text,
                messageId: quoted.messageId,
            };
        if (!to && text) this.#remember(message);
        this.send(person, message, 'chat', to ? [to] : []);
    }

    // Which message travels on which topic stands in src/room/MessageKinds.cpp.
    send({ identity, sid }, message, topic, to = []) {
        const sender = { participantIdentity: identity, participantSid: sid };
        const payload = Buffer.from(JSON.stringify(message));
        const value = { case: 'user', value: { payload, topic, ...sender } };
        this.room.deliver({ ...sender, destinationIdentities: to, value });
    }
}
