import assert from 'node:assert/strict';
import { once } from 'node:events';
import { test } from 'node:test';
import { SignalRequest, SignalResponse } from '@livekit/protocol';
import WebSocket from 'ws';
import { sources, trackTypes } from '../media/room.mjs';
import { joinAs, startClient } from './client.mjs';

const room_number = 5;

// A member who has a websocket only, without sound.
class Member {
    constructor(address, token, query = '') {
        this.socket = new WebSocket(`${address}/rtc?auto_subscribe=1&${query}`, {
            headers: { Authorization: `Bearer ${token}` },
        });
        this.heard = [];
        this.socket.on('message', (bytes) => {
            this.heard.push(SignalResponse.fromBinary(bytes).message);
            this.socket.emit('heard');
        });
    }

    // Returns the first message of this kind that the test hasn't read yet.
    async hear(name) {
        for (;;) {
            const place = this.heard.findIndex((message) => message.case === name);
            if (place >= 0) return this.heard.splice(place, 1)[0].value;
            await once(this.socket, 'heard', { signal: AbortSignal.timeout(5000) });
        }
    }

    // Returns what the next update tells about this person.
    async hearOf(identity) {
        for (;;) {
            const { participants } = await this.hear('update');
            const found = participants.find((each) => each.identity === identity);
            if (found) return { ...found, metadata: JSON.parse(found.metadata) };
        }
    }

    say(name, value) {
        this.socket.send(new SignalRequest({ message: { case: name, value } }).toBinary());
    }
}

async function enter(client, identity, more) {
    const { livekit_url, token } = await client.post('/_control/media/token', {
        room_number,
        identity,
        ...more,
    });
    return new Member(livekit_url, token);
}

test('the media server lets in who has a token of the service, and says why not', async (t) => {
    const client = await startClient(t);
    const { token } = await client.post('/_control/media/token', { room_number, identity: 'a' });
    for (const wrong of ['', 'x.y.z', token.slice(0, -2)]) {
        const member = new Member(client.origin.replace('http', 'ws'), wrong);
        const [, response] = await once(member.socket, 'unexpected-response');
        assert.equal(response.statusCode, 401);
    }
    const asked = await client.fetch('/rtc/validate', { headers: { Authorization: 'Bearer x.y.z' } });
    assert.deepEqual([asked.status, await asked.text()], [401, 'invalid token']);
});

test('what the service says of a member holds, also when he comes again; he himself changes nothing', async (t) => {
    const client = await startClient(t);
    const layla = await enter(client, 'layla', { name: 'ليلى', metadata: { tp: 0, user_id: 1 } });
    const { participant } = await layla.hear('join');
    assert.equal(participant.name, 'ليلى');
    const omar = await enter(client, 'omar');
    assert.deepEqual(
        (await omar.hear('join')).otherParticipants.map(({ identity }) => identity),
        ['layla'],
    );

    layla.say('updateMetadata', { requestId: 7, metadata: '{"tp":10}' });
    const { requestId, reason } = await layla.hear('requestResponse');
    assert.deepEqual([requestId, reason], [7, 2]); // not allowed
    await client.post('/_control/media/change', { room_number, identity: 'layla', metadata: { tp: 2 } });
    assert.deepEqual((await omar.hearOf('layla')).metadata, { tp: 2, user_id: 1 });

    const again = await enter(client, 'layla', { metadata: { tp: 0, user_id: 1 } });
    assert.equal((await layla.hear('leave')).reason, 2); // joined elsewhere
    assert.equal(JSON.parse((await again.hear('join')).participant.metadata).tp, 2);
    const { state, sid } = await omar.hearOf('layla'); // for him, she has never left
    assert.equal(state, 2); // active
    assert.notEqual(sid, participant.sid);
});

test('of silent people the others hear together, a little later; of who publishes at once', async (t) => {
    const client = await startClient(t);
    const layla = await enter(client, 'layla');
    await layla.hear('join');
    for (const name of ['omar', 'james']) await (await enter(client, name)).hear('join');
    const camille = await enter(client, 'camille');
    await camille.hear('join');
    camille.say('addTrack', { cid: 'one', type: trackTypes.sound, source: sources.microphone });
    const namesOf = ({ participants }) => participants.map(({ identity }) => identity);
    assert.deepEqual(namesOf(await layla.hear('update')), ['camille']);
    assert.deepEqual(namesOf(await layla.hear('update')), ['layla', 'omar', 'james']);
});

test('who may not have a track is told so, and gets it as soon as he may', async (t) => {
    const client = await startClient(t);
    const layla = await enter(client, 'layla');
    await layla.hear('join');
    const omar = await enter(client, 'omar');
    await omar.hear('join');
    layla.say('subscriptionPermission', { allParticipants: false, trackPermissions: [] });
    layla.say('addTrack', { cid: 'one', type: trackTypes.video, source: sources.camera });
    const { track } = await layla.hear('trackPublished');
    const { trackSid, allowed } = await omar.hear('subscriptionPermissionUpdate');
    assert.deepEqual([trackSid, allowed], [track.sid, false]);
    const trackPermissions = [{ participantIdentity: 'omar', trackSids: [track.sid] }];
    layla.say('subscriptionPermission', { allParticipants: false, trackPermissions });
    assert.equal((await omar.hear('subscriptionPermissionUpdate')).allowed, true);
});

test('a role that the service changes is told to the others, and holds for the next token', async (t) => {
    const client = await startClient(t);
    const join = await joinAs(client, 'james');
    const { livekit_url, token, identity, tp } = await join(101);
    assert.equal(tp, 0);
    await new Member(livekit_url, token).hear('join');
    const watcher = await client.post('/_control/media/token', { room_number: 101, identity: 'watcher' });
    const other = new Member(watcher.livekit_url, watcher.token);
    await other.hear('join');

    await client.post('/_control/media/role', { room_number: 101, identity, tp: 4 });
    assert.equal((await other.hearOf(identity)).metadata.tp, 4);
    assert.equal((await join(101)).tp, 4);
});

test('a broken connection is taken up again, and tells who is still there', async (t) => {
    const client = await startClient(t);
    const { livekit_url, token } = await client.post('/_control/media/token', { room_number, identity: 'a' });
    const first = new Member(livekit_url, token);
    const { participant } = await first.hear('join');
    const resume = (sid) => new Member(livekit_url, token, `reconnect=1&sid=${sid}`);
    const refused = async (member) => (await once(member.socket, 'unexpected-response'))[1].statusCode;
    const goes = await enter(client, 'goes');
    await enter(client, 'stays').then((member) => member.hear('join'));
    await client.post('/_control/media/cut', { room_number, identity: 'a' });
    goes.say('leave', {});
    await once(goes.socket, 'close');

    assert.equal(await refused(resume('PA_of-an-earlier-stay')), 404);
    const second = resume(participant.sid);
    await second.hear('reconnect');
    const { participants } = await second.hear('update');
    assert.deepEqual(participants.map(({ identity }) => identity).sort(), ['a', 'stays']);

    await client.post('/_control/media/cut', { room_number, identity: 'a', resumable: false });
    assert.equal(await refused(resume(participant.sid)), 404);
});
