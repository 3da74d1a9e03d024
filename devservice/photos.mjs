// The photos that members show each other.
import { signedIn } from './accounts.mjs';
import { file, filled, like, optional } from './contract.mjs';
import { html, Reply } from './replies.mjs';

const largest = 10_485_760;

export function photos(service) {
    service.keep('photos', () => []);

    const form = { session_token: filled, room_number: optional(like('a number', /^[1-9]\d*$/)), photo: file };
    service.upload('/photos/upload.php', form, ({ session_token, photo }) => {
        signedIn(service, session_token);
        const type = { jpg: 'image/jpeg', jpeg: 'image/jpeg', png: 'image/png' }[/^photo\.(\w+)$/.exec(photo.name)?.[1]];
        // Only an address in the answer means success. The status is 200 either way.
        if (!type || photo.bytes.length > largest) return new Reply(200, 'text/plain', 'not accepted');
        const number = service.state.photos.push({ type, bytes: photo.bytes });
        return new Reply(200, 'text/plain', `${service.origin}/photos/${number}\n`);
    });
    service.get(/^\/photos\/(\d+)$/, null, (_, { parts: [number] }) => {
        const found = service.state.photos[number - 1];
        return found ? new Reply(200, found.type, found.bytes) : html('No such photo', 404);
    });

    // Stores any bytes as a photo, for tests of files that no honest client would upload.
    service.post('/_control/photos', { bytes: filled }, ({ bytes }) => {
        const number = service.state.photos.push({ type: 'image/png', bytes: Buffer.from(bytes, 'base64') });
        return { address: `${service.origin}/photos/${number}` };
    });

    const show = (gathering) => {
        const { origin, random, present } = gathering;
        const person = random.of(present);
        if (!random.chance(0.004) || !person.member.RT) return;
        const imageUrl = `${origin}/room-images/${Math.floor(random.between(1, 60))}.png`;
        gathering.write(person, '', { more: { imageUrl } });
    };
    service.habits.push({ beat: show });
}
