// The rooms directory.
import { bool, from, listOfObjects, optional, upTo } from './contract.mjs';
import * as contents from './contents/rooms.mjs';
import { Refusal } from './replies.mjs';

export const findRoom = ({ state }, number) => state.rooms.find(({ room_number }) => room_number === number);

// The same for a call, which is refused when there is no such room.
export function roomNumbered(service, number) {
    const room = findRoom(service, number);
    if (!room) throw new Refusal('room_inactive', 'لا توجد غرفة بهذا الرقم');
    return room;
}

export function rooms(service) {
    service.keep('rooms', inventRooms);

    const asked = { page: from(1), limit: from(1, 50), _ts: from(1e12), search: optional(upTo(40)) };
    service.post('get_rooms_list', asked, ({ page, limit, search }) => {
        const found = service.state.rooms.filter((room) => !search || matches(room, search.trim()));
        const premium = found.filter((room) => room.is_premium === 1);
        return {
            success: true,
            rooms: found.slice((page - 1) * limit, page * limit).map((room) => summary(room, service.origin)),
            page,
            limit,
            has_more: page * limit < found.length,
            total_count: found.length,
            total_online: online(found),
            premium_count: premium.length,
            premium_online: online(premium),
            country_counts: perCountry(found, () => 1),
            country_online_counts: perCountry(found, (room) => room.online_count),
        };
    });

    // Changes rooms by their number, or adds them. With `only`, all others are removed.
    service.post(
        '/_control/rooms',
        { rooms: listOfObjects, only: optional(bool) },
        ({ rooms: changed, only }) => {
            const present = new Map(service.state.rooms.map((room) => [room.room_number, room]));
            const next = only ? new Map() : present;
            for (const room of changed)
                next.set(room.room_number, { ...(present.get(room.room_number) ?? plainRoom), ...room });
            service.state.rooms = [...next.values()];
            return {};
        },
    );
}

// A room's usual values. What only tells the service how to treat the room isn't shown in the list: `picture` and
// `own_picture` (see pictureOf), `refusal`, `is_muted`, `chat_template`, `rules` (see room-settings.mjs), `stage` (see
// floor.mjs), `records` (see records.mjs), and the roles in `staff` and rights in `rights`, by the accounts' keys (see
// roles.mjs).
const plainRoom = {
    room_number: 0,
    room_name: '',
    description: '',
    owner_name: '',
    country_code: null,
    online_count: 0,
    max_participants: 50,
    is_locked: false,
    is_premium: 0,
    premium_color: null,
    premium_text_color: null,
    picture: null,
};

function inventRooms(random) {
    const made = [
        ...contents.premium.map((room) => ({ is_premium: 1, picture: 'fine', ...room })),
        ...contents.curious,
        ...contents.refusing.map(refusingRoom),
        ...Object.entries(contents.countries).flatMap(([code, place]) => ordinaryRooms(code, place, random)),
    ];
    return made
        .map((room) => ({ ...plainRoom, owner_name: random.of(contents.owners), ...room }))
        .sort((one, other) => other.is_premium - one.is_premium || other.online_count - one.online_count);
}

function ordinaryRooms(country_code, [language, ...places], random) {
    return places.flatMap((place, rank) => {
        const themes = random
            .shuffled(contents.themes[language])
            .slice(0, random.whole(2, 6 - Math.min(rank, 3)));
        return themes.map(([name, description]) => ({
            room_number: random.whole(10_000, 999_999),
            room_name: name.replace('@', place),
            description,
            country_code,
            // Most rooms are small, a few are busy.
            online_count: Math.floor(90 * random.next() ** 4),
            max_participants: random.of([50, 100, 100, 150]),
            is_locked: random.chance(0.06),
            picture: random.chance(0.6) ? 'fine' : null,
        }));
    });
}

function refusingRoom({ code, name, is_locked = false, is_full, is_muted, ...refusal }, index) {
    return {
        room_number: 9001 + index,
        room_name: name,
        description: code ?? 'muted',
        country_code: 'XX',
        online_count: is_full ? 50 : 8,
        is_locked,
        is_muted,
        refusal: code && { code, ...refusal },
    };
}

function summary(room, origin) {
    const { picture, own_picture, rules, refusal, is_muted, chat_template, stage, staff, rights, records, ...shown } = room;
    return { ...shown, room_image_url: pictureOf(room, origin) };
}

// The address of the picture that the room's staff has uploaded, else of a drawn one.
export function pictureOf({ room_number, picture, own_picture }, origin) {
    if (own_picture) return `${origin}/room-images/${own_picture}.png`;
    return picture && `${origin}/room-images/${picture === 'fine' ? '' : `${picture}/`}${room_number}.png`;
}

const matches = (room, search) =>
    String(room.room_number).startsWith(search) ||
    room.room_name.toLowerCase().includes(search.toLowerCase());

const online = (list) => list.reduce((sum, room) => sum + room.online_count, 0);

function perCountry(list, figure) {
    const sums = {};
    for (const room of list) {
        for (const code of room.country_code?.split(',') ?? []) sums[code] = (sums[code] ?? 0) + figure(room);
    }
    return sums;
}
