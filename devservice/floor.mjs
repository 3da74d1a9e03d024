// The stage of a room: who speaks, who waits for the microphone, and how long each may speak. Clients ask for it and
// change it with `floor`, and are told of each change as a room message.
import { filled, from, is, optional } from './contract.mjs';
import { admitted } from './media/media.mjs';
import { Refusal } from './replies.mjs';
import { isStaff } from './roles.mjs';
import { findRoom } from './rooms.mjs';
import { songsOf } from './songs.mjs';

// What staff can do to another member, and the command that tells the room.
const staffActions = {
    grant_speaker: 'GRANT_MIC',
    transfer_mic: 'GRANT_MIC',
    revoke_speaker: 'REVOKE_MIC',
    remove_from_queue: 'REMOVE_FROM_QUEUE',
};
const ownActions = ['status', 'request', 'cancel', 'release', 'complete_transition', 'cancel_transition'];
const patienceMs = 15_000; // how long a speaker whose connection broke keeps his place
const transitionMs = 120_000; // how long a speaker whose client restarts keeps his place

// The talk times are in seconds. Only `maxTalkers` decides how many may speak at once. When `shared` changes, clients
// tell their user of it, and that is all. A room's own rules are in `room.stage`.
const usualRules = { shared: false, maxTalkers: 1, talkTimeVisitor: 60, talkTimeMember: 120, talkTimeAdmin: 300 };
export const stageRulesOf = (room) => ({ ...usualRules, ...room?.stage });

export function floor(service) {
    service.keep('floors', () => new Map());
    const floorOf = (number) => {
        const { floors } = service.state;
        if (!floors.has(number)) floors.set(number, new Floor(service, number));
        return floors.get(number);
    };

    const asked = { action: is(...ownActions, ...Object.keys(staffActions)), identity: optional(filled) };
    service.get('floor', asked, ({ action, identity }, { headers }) => {
        const claims = admitted(headers['x-livekit-token']);
        if (!claims) throw new Refusal('invalid_token', 'The room token is not valid');
        const stage = floorOf(Number(claims.video.room));
        if (action in staffActions) {
            if (!stage.isAdmin(claims.sub)) throw new Refusal('forbidden', 'Only for the staff of the room');
            stage[action](identity);
        } else if (action !== 'status') {
            stage[action](claims.sub);
        }
        return stage.stateFor(claims.sub);
    });

    // A switch for tests: does to the stage what the room's staff can do.
    service.post(
        '/_control/floor',
        { room_number: from(1), action: is(...Object.keys(staffActions)), identity: filled },
        ({ room_number, action, identity }) => {
            const stage = floorOf(room_number);
            const before = stage.speakers;
            stage[action](identity);
            const command = (name, target) =>
                stage.room.say({ type: 'floor_control', action: name, target, from: '', fromName: '' });
            if (action === 'transfer_mic')
                for (const other of before) if (other !== identity) command('REVOKE_MIC', other);
            command(staffActions[action], identity);
            return {};
        },
    );
}

class Floor {
    speakers = [];
    queue = [];
    #toldAt = 0;
    #expected = new Map(); // until when the places of people whose clients restart are kept, by identity

    constructor(service, number) {
        this.service = service;
        this.number = number;
        this.room = service.state.media.room(number);
        this.room.onLeave = (identity) => this.#waitFor(identity, patienceMs);
        this.room.onMessage = ({ type }, identity) => {
            if (type === 'audio_profile_transition') this.expect(identity);
            if (type === 'audio_profile_transition_end') this.complete_transition(identity);
        };
    }

    #waitFor(identity, ms) {
        const giveUp = () => {
            if (this.room.people.has(identity)) return;
            const left = (this.#expected.get(identity) ?? 0) - Date.now();
            if (left > 0) this.#waitFor(identity, left);
            else this.release(identity);
        };
        setTimeout(giveUp, ms).unref();
    }

    expect(identity) {
        this.#expected.set(identity, Date.now() + transitionMs);
    }

    complete_transition(identity) {
        this.#expected.delete(identity);
    }

    cancel_transition(identity) {
        this.#expected.delete(identity);
        this.release(identity);
    }

    // The state of the stage as it is sent to this member
    stateFor(identity) {
        const rules = stageRulesOf(findRoom(this.service, this.number));
        const { speakers, queue } = this;
        const bgMusicEnabled = songsOf(this.service, this.number).isOn;
        return { success: true, speakers, queue, isAdmin: this.isAdmin(identity), bgMusicEnabled, ...rules };
    }

    isAdmin(identity) {
        return isStaff(this.room.people.get(identity)?.metadata.tp);
    }

    request(identity) {
        if (this.speakers.includes(identity) || this.queue.includes(identity)) return;
        if (this.room.people.get(identity)?.metadata.is_mic_muted)
            throw new Refusal('mic_muted', 'The microphone is muted by the staff');
        this.#set(this.speakers, [...this.queue, identity]);
    }

    cancel(identity) {
        this.#set(this.speakers, without(this.queue, identity));
    }

    release(identity) {
        this.#set(without(this.speakers, identity), without(this.queue, identity));
    }

    grant_speaker(identity) {
        this.#set([...without(this.speakers, identity), identity], without(this.queue, identity));
    }

    transfer_mic(identity) {
        this.#set([identity], without(this.queue, identity));
    }

    revoke_speaker = this.release;
    remove_from_queue = this.cancel;

    // Gives each free place to whoever has waited longest.
    #set(speakers, queue) {
        const free = Math.max(0, this.stateFor().maxTalkers - speakers.length);
        const next = [[...speakers, ...queue.slice(0, free)], queue.slice(free)];
        if (JSON.stringify(next) === JSON.stringify([this.speakers, this.queue])) return;
        [this.speakers, this.queue] = next;
        this.tell();
    }

    tell() {
        // Later news never overtakes earlier.
        this.#toldAt = Math.max(this.#toldAt, Date.now() + (this.service.unkindness?.delay('floor_state') ?? 0));
        const wait = this.#toldAt - Date.now();
        const states = [...this.room.people.keys()].map((identity) => [identity, this.stateFor(identity)]);
        if (wait > 0) setTimeout(() => this.#say(states), wait).unref();
        else this.#say(states);
    }

    #say(states) {
        for (const [identity, { success, ...state }] of states) {
            const told = this.service.unkindness?.answer('floor_state', state) ?? state;
            this.room.say({ type: 'floor_state', ...told }, { topic: 'floor_state', to: [identity] });
        }
    }
}

const without = (list, identity) => list.filter((each) => each !== identity);
