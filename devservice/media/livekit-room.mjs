// A room on a real LiveKit server, with the same record and the same calls as a `Room`. Its members' websockets pass
// through here, so that tests can break them.
import { SignalResponse } from '@livekit/protocol';
import WebSocket from 'ws';
import { Refusal, Reply } from '../replies.mjs';
import { qualities } from './room.mjs';

const actions = { reconnect: 2 };
const closedByPeer = [1005, 1006]; // codes of a closed websocket that may not be sent on

export class LiveKitRoom {
    people = new Map(); // by identity
    past = []; // who has left, and when
    onLeave = () => {};
    onMessage = () => {}; // never called: the server tells the service nothing of messages
    #server;
    #decided = new Map(); // what the service has changed for members who are away
    #ended = new Set(); // the sids of earlier stays

    constructor(server, name) {
        this.#server = server;
        this.name = name;
    }

    get clients() {
        return [...this.people.values()].map(({ client }) => client);
    }

    // Connects somebody's websocket to the server. Returns the refusal, if there is one.
    async connect(claims, query, headers, accept) {
        await this.#server.isSettled; // a room that is being closed lets nobody in
        const goesOn = query.reconnect === '1';
        const before = this.people.get(claims.sub)?.client;
        if (goesOn && before && !before.isResumable) return new Reply(404, 'text/plain', 'there is nothing to go on with');
        const inner = new WebSocket(`ws://${this.#server.origin}/rtc?${new URLSearchParams(query)}`, {
            headers: { Authorization: headers.authorization },
        });
        const refusal = await new Promise((resolve) => {
            inner.on('error', () => resolve(new Reply(503, 'text/plain', 'the media server is away')));
            inner.on('unexpected-response', async (_, response) => {
                const parts = await response.toArray();
                resolve(new Reply(response.statusCode, 'text/plain', Buffer.concat(parts).toString()));
            });
            inner.on('open', () => {
                inner.pause();
                resolve(null);
            });
        });
        if (refusal) return refusal;
        const outer = await accept();
        const client = goesOn && before ? before : new Tunnel();
        client.join(inner, outer, ({ case: name, value }) => {
            if (name === 'join') this.#enter(value.participant, claims, client);
        });
        return null;
    }

    enter() {
        throw new Refusal('server_error', 'nobody simulated can come to a real media server');
    }

    #enter({ sid, identity, name, metadata }, { jti }, client) {
        if (this.#ended.has(sid)) return;
        this.#forget(identity);
        this.people.set(identity, {
            sid,
            identity,
            name,
            metadata: JSON.parse(metadata || '{}'),
            tokenId: jti,
            client,
            canPublish: true,
            joinedAt: Date.now(),
            tracks: new Map(),
        });
        const decided = this.#decided.get(identity);
        this.#decided.delete(identity);
        if (decided) this.change(identity, decided);
    }

    #forget(identity) {
        const person = this.people.get(identity);
        if (!person) return;
        const { name, metadata, joinedAt } = person;
        this.people.delete(identity);
        this.past.push({ name, metadata, joinedAt, leftAt: Date.now() });
        this.onLeave(identity);
    }

    // Handles an event that the server reports. The end of a short stay can come before its beginning has been heard.
    hear({ event, participant, track }) {
        if (!participant) return;
        const isOver = ['participant_left', 'participant_connection_aborted'].includes(event);
        if (isOver) this.#ended.add(participant.sid);
        const person = this.people.get(participant.identity);
        if (person?.sid !== participant.sid) return; // about an earlier stay
        if (isOver) this.#forget(person.identity);
        if (event === 'track_published') person.tracks.set(track.sid, track);
        if (event === 'track_unpublished') person.tracks.delete(track.sid);
    }

    leave(identity) {
        this.#forget(identity);
        this.#call('RemoveParticipant', { identity });
    }

    close() {
        for (const identity of [...this.people.keys()]) this.#forget(identity);
        this.#call('DeleteRoom');
    }

    change(identity, { name, canPublish, metadata }) {
        const person = this.people.get(identity) ?? this.#decided.get(identity) ?? {};
        Object.assign(person, {
            ...(name !== undefined && { name }),
            ...(canPublish !== undefined && { canPublish }),
            metadata: { ...person.metadata, ...metadata },
        });
        if (!this.people.has(identity)) return this.#decided.set(identity, person);
        this.#call('UpdateParticipant', {
            identity,
            name: person.name,
            metadata: JSON.stringify(person.metadata),
            ...(canPublish !== undefined && { permission: { canSubscribe: true, canPublish, canPublishData: true } }),
        });
    }

    say(message, { topic, to = [] } = {}) {
        const text = typeof message === 'string' ? message : JSON.stringify(message);
        const data = Buffer.from(text).toString('base64');
        this.#call('SendData', { data, kind: 'RELIABLE', topic, destinationIdentities: to });
    }

    muteByService({ identity }, { sid }, muted) {
        this.#call('MutePublishedTrack', { identity, trackSid: sid, muted });
    }

    // A real server reports a quality only for a bad network, so this one is made up.
    rate({ sid }, quality) {
        const update = { participantSid: sid, quality: qualities[quality], score: 4 };
        for (const client of this.clients) client.tell('connectionQuality', { updates: [update] });
    }

    #call(name, request) {
        return this.#server.call(name, { room: this.name, ...request });
    }
}

// Passes messages between a member's program and the server.
class Tunnel {
    isResumable = true;
    #outer;

    // `learn` is called with each message of the server.
    join(inner, outer, learn) {
        this.#outer = outer;
        inner.on('message', (bytes) => {
            learn(SignalResponse.fromBinary(bytes).message);
            outer.send(bytes);
        });
        outer.on('message', (bytes) => inner.send(bytes));
        outer.on('close', (code) => (closedByPeer.includes(code) ? inner.terminate() : inner.close(code)));
        // The server's last message tells why it ends the stay, and must arrive first.
        inner.on('close', (code) => outer.close(closedByPeer.includes(code) ? undefined : code));
        inner.resume();
    }

    tell(name, value) {
        this.#outer.send(new SignalResponse({ message: { case: name, value } }).toBinary());
    }

    cut(resumable) {
        this.isResumable = resumable;
        this.#outer.terminate();
    }

    restart() {
        this.tell('leave', { action: actions.reconnect });
    }
}
