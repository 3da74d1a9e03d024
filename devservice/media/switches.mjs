// What tests and people at a terminal can do to a media room.
import { bool, filled, from, is, object, optional, text } from '../contract.mjs';
import { mediaAddress, roomToken } from '../joining.mjs';
import { Refusal } from '../replies.mjs';
import { changeRole, roles } from '../roles.mjs';
import { qualities, reasons, sources } from './room.mjs';

const list = { name: 'a list', accepts: Array.isArray, required: true };

export function switches(service) {
    const inRoom = (name, fields, act) =>
        service.post(`/_control/media/${name}`, { room_number: from(1), ...fields }, (sent) => {
            return act(service.state.media.room(sent.room_number), sent) ?? {};
        });
    const toMember = (name, fields, act) =>
        inRoom(name, { identity: filled, ...fields }, (room, sent) => {
            const person = room.people.get(sent.identity);
            if (!person) throw new Refusal('bad_request', `${sent.identity} is not in room ${room.name}`);
            return act(room, person, sent);
        });

    inRoom('people', {}, (room) => ({
        people: [...room.people.values()].map(({ identity, name, metadata, canPublish, client, tracks }) => ({
            identity,
            name,
            metadata,
            can_publish: canPublish,
            is_simulated: !client,
            tracks: [...tracks.values()].map(({ source, muted }) => ({
                source: nameOf(sources, source),
                muted,
            })),
        })),
    }));
    // Makes a room token without a call of generate_token.
    const claims = {
        identity: filled,
        name: optional(text),
        metadata: optional(object),
        seconds: optional(from(1)),
    };
    inRoom('token', claims, (room, sent) => ({
        token: roomToken({ room_number: sent.room_number, name: sent.identity, ...sent }),
        livekit_url: mediaAddress(service),
    }));
    inRoom('close', {}, (room) => room.close(reasons.roomClosed));
    // Sends a message as the service does, without a sender.
    inRoom(
        'say',
        { message: object, topic: optional(text), to: optional(list) },
        (room, { message, topic, to }) => room.say(message, { topic, to }),
    );

    // What the service can change about a member.
    const stamp = { name: optional(text), metadata: optional(object), can_publish: optional(bool) };
    inRoom('change', { identity: filled, ...stamp }, (room, { identity, name, metadata, can_publish }) =>
        room.change(identity, {
            ...(name !== undefined && { name }),
            ...(can_publish !== undefined && { canPublish: can_publish }),
            metadata,
        }),
    );
    toMember('role', { tp: is(...Object.values(roles)) }, (room, person, { tp }) =>
        changeRole(service, Number(room.name), person, tp),
    );
    // Breaks a member's connection. With `resumable` his program can continue it, else it has to connect anew.
    toMember('cut', { resumable: optional(bool) }, (_, { client }, { resumable = true }) =>
        client.cut(resumable),
    );
    toMember('restart', {}, (_, { client }) => client.restart());
    toMember('remove', {}, (room, { identity }) => room.leave(identity, reasons.removed));
    toMember('rate', { quality: is(...Object.keys(qualities)) }, (room, person, { quality }) =>
        room.rate(person, quality),
    );
    toMember(
        'mute',
        { source: is(...Object.keys(sources)), muted: bool },
        (room, person, { source, muted }) => {
            for (const track of person.tracks.values()) {
                if (track.source === sources[source]) room.muteByService(person, track, muted);
            }
        },
    );
}

const nameOf = (table, value) => Object.keys(table).find((name) => table[name] === value);
