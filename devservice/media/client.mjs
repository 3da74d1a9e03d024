// The server's side of one member's program: its websocket, which may break and come back, and its peer connections.
import { DataPacket, SignalRequest, SignalResponse } from '@livekit/protocol';
import { Incoming, Outgoing } from './peers.mjs';
import { describe, mayHave, newSid, reasons, trackTypes } from './room.mjs';

const pingSeconds = { pingInterval: 10, pingTimeout: 20 };
const patienceMs = 30_000; // how long a client whose connection broke may take to come back
// Numbers of the media protocol
const notAllowed = 2;
const actions = { disconnect: 0, reconnect: 2 };

export class Client {
    isResumable = true;
    #room;
    #person;
    #socket;
    #patience;
    #isOver = false;
    #getsAll; // true: he gets every track without asking for it
    #wanted = new Map(); // track sid -> {publisher, track, allowed}
    #forwards = new Map(); // track sid -> how its packets go to this client
    #lastSequence = 0;
    #tracks = new Map(); // his own tracks, by the id that he gave them
    #incoming = new Incoming({
        onMessage: (bytes, reliable) => this.#handle(() => this.#deliver(bytes, reliable)),
        onStop: (id) => this.#unpublish(id),
        onFailure: () => this.#giveUp(),
    });
    #outgoing = new Outgoing({
        offer: (sdp) => this.tell('offer', { type: 'offer', sdp }),
        onFailure: () => this.#giveUp(),
    });

    constructor(room, { getsAll }) {
        this.#room = room;
        this.#getsAll = getsAll;
    }

    start(socket, person) {
        this.#person = person;
        this.#listen(socket);
        this.tell('join', {
            room: { sid: this.#room.sid, name: this.#room.name },
            participant: describe(person),
            otherParticipants: this.#room.describeOthers(person.identity),
            subscriberPrimary: true,
            ...pingSeconds,
        });
        this.#outgoing.negotiate();
        for (const other of this.#room.people.values()) {
            if (other === person) continue;
            for (const track of other.tracks.values()) this.offerTrack(other, track);
        }
    }

    // Continues with a new websocket after the old one broke. The peer connections have never stopped.
    resume(socket) {
        this.#socket.terminate();
        this.#listen(socket);
        this.tell('reconnect', { lastMessageSeq: this.#lastSequence });
        this.tell('update', { participants: [...this.#room.people.values()].map(describe) });
        this.#outgoing.repeatOffer();
    }

    get isConnected() {
        return this.#socket.readyState === this.#socket.OPEN;
    }

    cut(resumable) {
        this.isResumable = resumable;
        this.#socket.terminate();
    }

    // Makes the client enter the room anew with the same token.
    restart() {
        this.tell('leave', { action: actions.reconnect });
    }

    // Called when a peer connection has failed. The client then has to enter the room anew.
    #giveUp() {
        this.isResumable = false;
        this.restart();
    }

    end(reason) {
        clearTimeout(this.#patience);
        this.tell('leave', { action: actions.disconnect, reason });
        this.#isOver = true;
        this.#socket.close();
        this.#incoming.close();
        this.#outgoing.close();
    }

    tell(name, value) {
        if (this.isConnected)
            this.#socket.send(new SignalResponse({ message: { case: name, value } }).toBinary());
    }

    receive(packet, reliable) {
        this.#outgoing.send(new DataPacket(packet).toBinary(), reliable);
    }

    offerTrack(publisher, track) {
        if (this.#getsAll) this.#subscribe(publisher, track);
    }

    // Stops sending one track of somebody, or all of them.
    forget(publisher, track) {
        for (const { sid } of track ? [track] : publisher.tracks.values()) this.#unsubscribe(sid);
    }

    // Tracks that he has asked for are sent as soon as he has permission to get them.
    checkPermissions(publisher) {
        for (const wanted of this.#wanted.values()) if (wanted.publisher === publisher) this.#follow(wanted);
    }

    #listen(socket) {
        clearTimeout(this.#patience);
        this.#socket = socket;
        socket.on('close', () => {
            if (socket !== this.#socket || this.#isOver) return;
            this.#patience = setTimeout(() => this.#remove(reasons.connectionLost), patienceMs);
        });
        socket.on('message', (bytes) =>
            this.#handle(() => {
                const { message } = SignalRequest.fromBinary(bytes);
                return this.#requests[message.case]?.(message.value);
            }),
        );
    }

    // A message that is wrong or comes too late is ignored, and ends nothing else.
    async #handle(act) {
        try {
            await act();
        } catch (failure) {
            if (!this.#isOver) console.error(failure);
        }
    }

    #requests = {
        pingReq: ({ timestamp }) =>
            this.tell('pongResp', { lastPingTimestamp: timestamp, timestamp: BigInt(Date.now()) }),
        offer: async ({ id, sdp }) =>
            this.tell('answer', { type: 'answer', id, sdp: await this.#incoming.answer(sdp) }),
        answer: ({ sdp }) => this.#outgoing.accept(sdp),
        // The target 0 is the connection on which the client publishes.
        trickle: ({ candidateInit, target }) =>
            (target === 0 ? this.#incoming : this.#outgoing).addCandidate(JSON.parse(candidateInit)),
        addTrack: (request) => this.#publish(request),
        mute: ({ sid, muted }) => {
            const track = this.#person.tracks.get(sid);
            if (track) this.#room.mute(this.#person, track, muted);
        },
        subscription: ({ trackSids, subscribe }) => {
            for (const publisher of this.#room.people.values()) {
                for (const track of publisher.tracks.values()) {
                    if (!trackSids.includes(track.sid)) continue;
                    if (subscribe) this.#subscribe(publisher, track);
                    else this.#unsubscribe(track.sid);
                }
            }
        },
        trackSetting: ({ trackSids, disabled }) => {
            for (const sid of trackSids) {
                const forward = this.#forwards.get(sid);
                if (forward) forward.isPaused = disabled;
            }
        },
        subscriptionPermission: ({ allParticipants, trackPermissions }) =>
            this.#room.permit(this.#person, allParticipants ? null : trackPermissions),
        // Always refused: only the service may change a member's metadata.
        updateMetadata: ({ requestId }) =>
            this.tell('requestResponse', { requestId, reason: notAllowed, message: 'not allowed' }),
        leave: () => this.#remove(reasons.left),
    };

    // Removes the member, unless another program has taken his place meanwhile.
    #remove(reason) {
        const { identity } = this.#person;
        if (this.#room.people.get(identity) === this.#person) this.#room.leave(identity, reason);
    }

    // A request from somebody who may not publish gets no answer at all, as on a real server.
    #publish({ cid, name, type, source, muted, width, height }) {
        if (!this.#person.canPublish) return;
        const mimeType = type === trackTypes.sound ? 'audio/opus' : 'video/VP8';
        const track = {
            sid: newSid('TR'),
            name,
            type,
            source,
            muted,
            width,
            height,
            mimeType,
            listeners: new Set(),
        };
        track.askForWholePicture = () => this.#incoming.askForWholePicture(cid);
        this.#tracks.set(cid, track);
        this.#incoming.listen(cid, (packet, level) => {
            if (!track.muted) this.#person.level = Math.max(this.#person.level, level);
            for (const listener of track.listeners) listener(packet);
        });
        this.#room.publish(this.#person, track);
        this.tell('trackPublished', {
            cid,
            track: describe(this.#person).tracks.find(({ sid }) => sid === track.sid),
        });
    }

    // He has lost the right to publish, so his tracks are removed.
    silence() {
        for (const cid of [...this.#tracks.keys()]) this.#unpublish(cid);
    }

    #unpublish(cid) {
        const track = this.#tracks.get(cid);
        this.#tracks.delete(cid);
        if (track) this.#room.unpublish(this.#person, track);
    }

    #subscribe(publisher, track) {
        if (this.#wanted.has(track.sid)) return;
        const wanted = { publisher, track, allowed: undefined };
        this.#wanted.set(track.sid, wanted);
        this.#follow(wanted);
    }

    #follow(wanted) {
        const { publisher, track } = wanted;
        const allowed = mayHave(publisher, track, this.#person);
        if (wanted.allowed === allowed) return;
        wanted.allowed = allowed;
        this.tell('subscriptionPermissionUpdate', { participantSid: publisher.sid, trackSid: track.sid, allowed });
        if (allowed) this.#forward(publisher, track);
        else this.#stop(track.sid);
    }

    #forward(publisher, track) {
        const { write, end } = this.#outgoing.add(track, publisher.sid, track.askForWholePicture);
        const forward = {
            isPaused: false,
            end: () => {
                track.listeners.delete(listener);
                end();
            },
        };
        const listener = (packet) => forward.isPaused || write(packet);
        track.listeners.add(listener);
        this.#forwards.set(track.sid, forward);
    }

    #unsubscribe(sid) {
        this.#wanted.delete(sid);
        this.#stop(sid);
    }

    #stop(sid) {
        this.#forwards.get(sid)?.end();
        this.#forwards.delete(sid);
    }

    // The server sets the sender's identity itself, whatever the message claims.
    #deliver(bytes, reliable) {
        const packet = DataPacket.fromBinary(bytes);
        this.#lastSequence = Math.max(this.#lastSequence, packet.sequence);
        packet.participantSid = this.#person.sid;
        packet.participantIdentity = this.#person.identity;
        if (packet.value.case === 'user') {
            packet.value.value.participantSid = this.#person.sid;
            packet.value.value.participantIdentity = this.#person.identity;
        }
        this.#room.deliver(packet, reliable);
    }
}
