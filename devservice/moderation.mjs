// What a room's staff do to members: roles, mutes and bans, each with its end, and warnings. They are stored for the
// person. So they are in his room token and in what the media server says of him, also when he comes again.
import { signedIn, userIdOf } from './accounts.mjs';
import { b64, decodeB64, filled, from, is, optional, text } from './contract.mjs';
import { Refusal, written } from './replies.mjs';
import { report } from './records.mjs';
import { isStaff, rightsIn, roleIn, roles, rolesByNumber } from './roles.mjs';
import { findRoom, roomNumbered } from './rooms.mjs';

// The rights, with the numbers that they have in src/base/Permissions.h.
export const bits = {
    view_user_info: 0x8,
    kick: 0x10,
    ban: 0x20,
    mute: 0x40,
    grant_mic: 0x80,
    revoke_mic: 0x100,
    dashboard: 0x8000,
    visits: 0x100000,
    settings: 0x800000,
    songs: 0x1000000,
    challenges: 0x2000000,
    assistant: 0x4000000,
};
// Which right is needed to give each role, by the member's present one.
const promotions = {
    add_as: { member: 0x200, admin: 0x400, female_admin: 0x800, blue_admin: 0x8000000, super_admin: 0x10000000 },
    change_to: { admin: 0x2000, female_admin: 0x4000, blue_admin: 0x20000000, super_admin: 0x40000000 },
    demote_to: { member: 0x1000 },
};
const kinds = ['chat', 'mic', 'camera', 'private'];
export const anyRight = ~0;
const longestTimer = 2 ** 31 - 1;

export function moderation(service) {
    service.keep(
        'moderation',
        () => ({
            mutes: [],
            bans: [],
            warnings: [],
            timers: new Set(),
            latestId: 0,
            add(list, record) {
                this[list].push({ id: ++this.latestId, createdAt: Date.now(), ...record });
            },
        }),
        ({ timers }) => timers.forEach(clearTimeout),
    );
    const pair = { room_number: from(1), actor_tp: from(0, 10), target_tp: from(0, 10), session_token: text };
    service.post('get_admin_permissions', pair, ({ session_token, room_number, target_tp }) => {
        const tp = roleIn(roomNumbered(service, room_number), signedIn(service, session_token));
        return { success: true, permissions: permissionsTowards(tp, target_tp) };
    });

    const inRoom = { session_token: filled, room_number: from(1) };
    const target = { target_google_id: optional(text), target_identity: optional(filled) };
    const muteFields = {
        add: { target_name: b64, ...target, mute_type: is(...kinds, 'all'), duration_minutes: optional(from(1)) },
        remove: { ...target, mute_type: is(...kinds, 'all') },
        update: { mute_id: from(1), mute_type: is(...kinds, 'all') },
    };
    const mute = ({ action, mute_id }) => ({
        ...inRoom,
        action: is('add', 'remove', 'update'),
        ...(action === 'remove' && mute_id ? { mute_id: from(1) } : muteFields[action]),
    });
    service.post('/kit/manage_mute.php', mute, (sent) => {
        const { room_number, action, mute_id, mute_type, duration_minutes } = sent;
        const { mutes } = service.state.moderation;
        const known = mutes.find((each) => each.id === mute_id && each.room_number === room_number && isOn(each));
        if (mute_id && !known) return { success: false, error: 'انتهى هذا الكتم' };
        const person = known ?? personOf(service, sent);
        const { account } = staffFor(service, sent, bits.mute, person);
        if (action === 'add') addMute(service, room_number, person, { type: mute_type, minutes: duration_minutes, by: account });
        if (action === 'remove') liftMutes(service, room_number, person, { what: known ?? mute_type, by: account });
        if (action === 'update') {
            known.type = mute_type;
            applyMutes(service, room_number, known);
            report(service, room_number, account, { action: 'mute', target: known, details: mute_type });
        }
        return { success: true };
    });

    const ban = {
        ...inRoom,
        ...target,
        ban_type: is('ip', 'device'),
        target_user_id: optional(from(0)),
        ip_code: optional(filled),
        banned_name: b64,
        duration_minutes: optional(from(1)),
    };
    service.post('/kit/ban_user.php', ban, (sent) => {
        const person = personOf(service, sent);
        const { account } = staffFor(service, sent, bits.ban, person);
        const { room_number, ban_type, duration_minutes } = sent;
        const { userId, metadata } = person;
        const who = { room_number, userId, name: decodeB64(sent.banned_name), googleId: metadata.google_id };
        service.state.moderation.add('bans', { ...who, ban_type, until: endOf(duration_minutes), by: account.name });
        report(service, room_number, account, { action: 'ban', target: who });
        return { success: true };
    });

    service.post('/kit/get_user_info.php', { ...inRoom, target_identity: filled }, (sent) => {
        const person = personOf(service, sent);
        const { room } = staffFor(service, sent, bits.view_user_info, person);
        if (!person.joinedAt) return { success: false };
        const user_info = {
            display_name: person.name,
            country: room.country_code?.split(',')[0] ?? null,
            ip_address: networkOf(person.userId),
            google_id: person.metadata.google_id ?? null,
            connected_since: written(person.joinedAt),
        };
        return { success: true, user_info };
    });

    const warning = { ...inRoom, target_identity: filled, target_tp: from(0, 10), text: filled };
    service.post('/kit/send_warning.php', warning, (sent) => {
        const person = personOf(service, sent);
        const { account } = staffFor(service, sent, anyRight, person);
        const words = sent.text.trim();
        if (words.length > 200) throw new Refusal('invalid_text', 'النص طويل');
        service.state.moderation.warnings.push({ from: account.key, to: person.userId, text: words });
        return { success: true, text: words };
    });

    service.get('/_control/moderation', {}, () => {
        const { mutes, bans, warnings } = service.state.moderation;
        return { mutes, bans, warnings };
    });
    // Ends all mutes and bans that have an end, as if their time were over.
    service.post('/_control/moderation/end', {}, () => {
        const { moderation } = service.state;
        for (const each of [...moderation.mutes, ...moderation.bans]) if (each.until) each.until = 1;
        for (const mute of moderation.mutes) applyMutes(service, mute.room_number, mute);
        return {};
    });
}

const endOf = (minutes) => (minutes ? Date.now() + minutes * 60_000 : null); // null: without an end
export const isOn = ({ until }) => !until || until > Date.now();
const seconds = (until) => until && Math.ceil(until / 1000);
const networkOf = (userId) => `10.0.${userId >> 8}.${userId & 255}`; // each account has a network address of its own
// The code of that address in the records that staff see.
export const ipCodeOf = (userId) => (0x0a000000 + userId).toString(16).toUpperCase().padStart(8, '0');

// Checks whether who asks has one of these rights, and may use it on the other, if it is about somebody. His role is the
// stored one, whatever the client says.
export function staffFor(service, { session_token, room_number }, rights, target) {
    const account = signedIn(service, session_token);
    const room = roomNumbered(service, room_number);
    const tp = roleIn(room, account);
    if ((target && !mayActOn(tp, target.metadata?.tp ?? 0)) || !(rightsIn(room, account) & rights))
        throw new Refusal('forbidden', 'لا تملك هذه الصلاحية');
    return { account, tp, room };
}

// `by` is a staff member: an account, or a simulated member.
export function addMute(service, room_number, person, { type, minutes, by }) {
    removeMutes(service, room_number, person, type);
    const { userId, identity, name, metadata } = person;
    const who = { room_number, userId, identity, name, googleId: metadata?.google_id };
    service.state.moderation.add('mutes', { ...who, type, until: endOf(minutes), by: by.name });
    later(service.state.moderation, minutes, () => applyMutes(service, room_number, person));
    applyMutes(service, room_number, person);
    report(service, room_number, by, { action: 'mute', target: who, details: type });
}

export function liftMutes(service, room_number, person, { what, by }) {
    removeMutes(service, room_number, person, what);
    applyMutes(service, room_number, person);
    report(service, room_number, by, { action: 'unmute', target: person, details: what.type ?? what });
}

// Removes the record `what`, or all that somebody has of the type `what`. When one part of a complete mute is lifted, the
// rest stays.
function removeMutes({ state: { moderation } }, room_number, { userId }, what) {
    const isHis = (each) => each.room_number === room_number && each.userId === userId;
    const isMeant = (each) =>
        what.id ? each.id === what.id : isHis(each) && (what === 'all' || [what, 'all'].includes(each.type));
    const gone = moderation.mutes.filter(isMeant);
    moderation.mutes = moderation.mutes.filter((each) => !isMeant(each));
    if (what.id || what === 'all') return;
    for (const { id, ...all } of gone.filter(({ type }) => type === 'all'))
        for (const type of kinds.filter((kind) => kind !== what)) moderation.add('mutes', { ...all, type });
}

// Finds people who have left, too, by their identity or account.
export function personOf(service, { room_number, target_identity = '', target_google_id, target_user_id, target_name }) {
    const { people } = service.state.media.room(room_number);
    const present = [...people.values()].find(
        ({ identity, metadata }) =>
            identity === target_identity ||
            (target_google_id && metadata.google_id === target_google_id) ||
            (target_user_id && metadata.user_id === target_user_id),
    );
    const named = userIdOf(target_identity) || target_user_id;
    const account = service.state.accounts.find(({ id, googleId }) => id === named || googleId === target_google_id);
    const userId = present?.metadata.user_id ?? (named || account?.id);
    if (!userId) throw new Refusal('unknown_member', 'العضو غير معروف');
    const left = { identity: target_identity, name: target_name && decodeB64(target_name) };
    return { metadata: { google_id: account?.googleId }, ...left, ...present, userId };
}

export function liftBan({ state: { moderation } }, { room_number, ban_id, ban_type }) {
    const ban = moderation.bans.find(
        (each) => each.id === ban_id && each.ban_type === ban_type && each.room_number === room_number,
    );
    moderation.bans = moderation.bans.filter((each) => each !== ban);
    return ban;
}

function later({ timers }, minutes, act) {
    if (!minutes) return;
    const timer = setTimeout(() => timers.delete(timer) && act(), Math.min(minutes * 60_000 + 1, longestTimer));
    timers.add(timer.unref());
}

// Nobody may act on somebody above him, and no admin on another one. Whatever their numbers say, the admins stand above
// the blue supervisors, and these above the green ones. Clients have the same rule (RoomRoles::canRoleActOn()), but
// let a root act on a master, too.
function mayActOn(actor, target) {
    const { visitor, member, blueSupervisor, greenSupervisor, root } = roles;
    if (actor >= root) return actor >= target;
    if (actor === member) return target <= member; // members may warn members
    if (actor === greenSupervisor) return [visitor, member, greenSupervisor].includes(target);
    return isStaff(actor) && [visitor, member, blueSupervisor, greenSupervisor].includes(target);
}

export function permissionsTowards(actor, target) {
    const may = (bit) => mayActOn(actor, target) && Boolean(rolesByNumber[actor].member_permissions & bit);
    const given = (way) =>
        Object.fromEntries(Object.entries(promotions[way]).map(([role, bit]) => [`can_${way}_${role}`, may(bit)]));
    return {
        ...given('add_as'),
        ...given('change_to'),
        ...given('demote_to'),
        can_mute_chat: may(bits.mute),
        can_mute_mic: may(bits.mute),
        can_mute_camera: may(bits.mute),
        can_ban_device: may(bits.ban),
        can_ban_ip: may(bits.ban),
        can_kick: may(bits.kick),
        can_private_chat: true,
        can_grant_mic: may(bits.grant_mic),
        can_revoke_mic: may(bits.revoke_mic),
        can_view_user_info: may(bits.view_user_info),
    };
}

// What somebody may not do in a room, in the form that all answers have.
export function mutesOf({ state }, room, userId) {
    const own = state.moderation.mutes.filter(
        (each) => each.room_number === room?.room_number && each.userId === userId && isOn(each),
    );
    const inMutedRoom = [
        { type: 'chat', by: 'أبو فيصل', until: Date.now() + 15 * 60_000 },
        { type: 'mic', by: 'أبو فيصل', until: null },
    ];
    const all = [...own, ...(room?.is_muted ? inMutedRoom : [])];
    const flags = kinds.flatMap((kind) => {
        const mute = all.find(({ type }) => type === kind || type === 'all');
        return [
            [`is_${kind}_muted`, Boolean(mute)],
            [`${kind}_expires_at`, seconds(mute?.until) ?? null],
        ];
    });
    return { ...Object.fromEntries(flags), ...(all.length > 0 && { muted_by: all[0].by }) };
}

// Tells the media server what somebody may not do any more, and takes the microphone from him if that is part of it.
function applyMutes(service, room_number, { identity, userId }) {
    const room = findRoom(service, room_number);
    service.state.media.room(room_number).change(identity, { metadata: mutesOf(service, room, userId) }, !service.unkindness);
    const stage = service.state.floors.get(room_number);
    if (mutesOf(service, room, userId).is_mic_muted) stage?.release(identity);
}

export const banOf = ({ state }, room_number, userId) =>
    state.moderation.bans.find((ban) => ban.room_number === room_number && ban.userId === userId && isOn(ban));

export function refuseBanned(service, { room_number }, { id }) {
    const ban = banOf(service, room_number, id);
    if (!ban) return;
    const [code, message] =
        ban.ban_type === 'ip' ? ['ip_banned', 'شبكتك محظورة من هذه الغرفة'] : ['device_banned', 'جهازك محظور من هذه الغرفة'];
    throw new Refusal(code, message, ban.until && { expires_at: seconds(ban.until) });
}
