// The stickers that each member keeps. The service knows them by their address only.
import { signedIn } from './accounts.mjs';
import { file, filled, like } from './contract.mjs';
import { drawings } from './drawing/stickers.mjs';
import { html, Reply } from './replies.mjs';

const most = 10;
const limitReached = { success: false, error: 'limit_reached' };
const address = like('a web address', /^https?:\/\/[^/]+\//);

export const drawnStickers = Object.keys(drawings).map((name) => `/stickers/${name}`);

export function stickers(service) {
    service.keep('stickers', () => ({
        lists: new Map([['layla', drawnStickers.slice(0, 4)]]), // of addresses, by account; ours without their origin
        files: new Map(),
    }));
    const listOf = (session_token) => {
        const { lists } = service.state.stickers;
        const { key } = signedIn(service, session_token);
        if (!lists.has(key)) lists.set(key, []);
        return lists.get(key);
    };
    const short = (url) => (url.startsWith(`${service.origin}/`) ? url.slice(service.origin.length) : url);

    service.post('get_my_stickers', { session_token: filled }, ({ session_token }) => ({
        success: true,
        stickers: listOf(session_token).map((each) => new URL(each, service.origin).href),
    }));

    // Only members with a registered name may send pictures.
    const sendSticker = (gathering) => {
        const { origin, random, present } = gathering;
        const person = random.of(present);
        if (!random.chance(0.006) || !person.member.RT) return;
        gathering.write(person, '', { more: { imageUrl: origin + random.of(drawnStickers), isSticker: true } });
    };
    service.habits.push({ beat: sendSticker });

    const one = { session_token: filled, sticker_url: address };
    service.post('save_sticker', one, ({ session_token, sticker_url }) => {
        const list = listOf(session_token);
        if (list.includes(short(sticker_url))) return { success: true };
        if (list.length >= most) return limitReached;
        list.unshift(short(sticker_url));
        return { success: true };
    });
    service.post('delete_sticker', one, ({ session_token, sticker_url }) => {
        const list = listOf(session_token);
        const index = list.indexOf(short(sticker_url));
        if (index >= 0) list.splice(index, 1);
        return { success: index >= 0 };
    });

    service.upload('upload_sticker', { session_token: filled, sticker: file }, ({ session_token, sticker }) => {
        const list = listOf(session_token);
        if (list.length >= most) return limitReached;
        const type = { gif: 'image/gif', png: 'image/png', webp: 'image/webp' }[/^sticker\.(\w+)$/.exec(sticker.name)?.[1]];
        if (!type) return { success: false, error: 'bad_type' };
        const { files } = service.state.stickers;
        const path = `/stickers/own-${files.size + 1}`;
        files.set(path, { type, bytes: sticker.bytes });
        list.unshift(path);
        // As the service's language writes it, with a backslash before each slash.
        const reply = JSON.stringify({ success: true, url: service.origin + path }).replaceAll('/', '\\/');
        return new Reply(200, 'application/json', reply);
    });

    service.get(/^\/stickers\/([\w-]+)$/, null, (_, { endpoint, parts: [name] }) => {
        const found = drawings[name]?.() ?? service.state.stickers.files.get(endpoint);
        return found ? new Reply(200, found.type, found.bytes) : html('No such sticker', 404);
    });
}
