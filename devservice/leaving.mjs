// Clients report here that they have left a room.
import { signedIn } from './accounts.mjs';
import { filled, from, like, optional } from './contract.mjs';

export function leaving(service) {
    // The token tells which stay is over, as the user may already have entered the same room again.
    const left = {
        session_token: filled,
        room_number: like('a number as text', /^[1-9]\d*$/),
        token_id: optional(filled),
    };
    service.post('disconnect', left, ({ session_token, room_number, token_id }) => {
        signedIn(service, session_token);
        const room = service.state.media.room(Number(room_number));
        for (const { identity, tokenId } of [...room.people.values()])
            if (tokenId && tokenId === token_id) room.leave(identity);
        return { success: true };
    });

    const seconds = from(0);
    const times = {
        session_token: filled,
        talk_time_seconds: seconds,
        room_time_seconds: seconds,
        camera_time_seconds: seconds,
        room_number: optional(from(1)),
    };
    service.post('update_user_stats', times, ({ session_token }) => {
        signedIn(service, session_token);
        return { success: true };
    });
}
