// The media server for the rooms' sound, pictures and messages. Clients reach it by a websocket at /rtc; tests change
// its rooms by calls at /_control/media. It is the stand-in's own server, or a real one behind it.
import { mediaKey, mediaSecret } from '../joining.mjs';
import { Reply } from '../replies.mjs';
import { verify } from '../tokens.mjs';
import { reasons, Room } from './room.mjs';
import { switches } from './switches.mjs';

// The rooms that somebody has been in, by number. `service.state.media.room(77)` is for the service's own calls.
class Rooms extends Map {
    #make;

    constructor(make) {
        super();
        this.#make = make;
    }

    room(number) {
        if (!this.has(number)) this.set(number, this.#make(String(number)));
        return this.get(number);
    }

    close() {
        for (const room of this.values()) room.close(reasons.serverStopped);
    }
}

export function media(service) {
    const { mediaServer: server } = service;
    service.keep(
        'media',
        () => new Rooms((name) => (server ? server.makeRoom(name) : new Room(name))),
        (rooms) => rooms.close(),
    );
    if (server) server.onEvent = (event) => service.state.media.get(Number(event.room?.name))?.hear(event);

    service.socket('/rtc', async (query, headers, accept) => {
        const claims = admitted(headers.authorization);
        if (!claims) return refusal;
        const room = service.state.media.room(Number(claims.video.room));
        if (server) return room.connect(claims, query, headers, accept);
        if (query.reconnect === '1') {
            // If he has entered anew meanwhile, this websocket belongs to his earlier stay.
            const person = room.people.get(claims.sub);
            const present = person?.sid === query.sid ? person.client : null;
            if (!present?.isResumable) return new Reply(404, 'text/plain', 'there is nothing to go on with');
            present.resume(await accept());
            return null;
        }
        // Loaded when the first client comes, as the service starts faster without it.
        const { Client } = await import('./client.mjs');
        const client = new Client(room, { getsAll: query.auto_subscribe === '1' });
        const socket = await accept();
        client.start(socket, room.enter({ ...asPerson(claims), client }));
        return null;
    });
    // A client that was refused calls this to learn why, and shows the text as the error.
    service.get('/rtc/validate', null, (_, { headers }) =>
        admitted(headers.authorization) ? new Reply(200, 'text/plain', 'success') : refusal,
    );

    switches(service);
}

const refusal = new Reply(401, 'text/plain', 'invalid token');

// Returns the contents of a client's room token, or nothing when the service didn't make it.
export function admitted(shown = '') {
    const claims = verify(shown.replace(/^Bearer /, ''), mediaSecret);
    return claims?.iss === mediaKey && claims.video?.roomJoin ? claims : null;
}

const asPerson = ({ sub, name, metadata, jti }) => ({
    identity: sub,
    tokenId: jti,
    name,
    metadata: JSON.parse(metadata || '{}'),
});
