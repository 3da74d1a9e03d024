// What the service records of each room for its staff, as their control panel shows it: who is and was there, who is
// banned or muted, and what the staff did.
import { googleIdOf, signedIn } from './accounts.mjs';
import { members } from './contents/company.mjs';
import { roomLanguage } from './contents/rooms.mjs';
import { filled, from, is } from './contract.mjs';
import { addMute, bits, ipCodeOf, isOn, liftBan, liftMutes, staffFor } from './moderation.mjs';
import { membersOf } from './members.mjs';
import { Refusal, written } from './replies.mjs';
import { settingsOf } from './room-settings.mjs';
import { isStaff, roleIn, roles } from './roles.mjs';
import { roomNumbered } from './rooms.mjs';

const minute = 60_000;
const unknown = '00000000';
const inRoom = { session_token: filled, room_number: from(1) };

export function records(service) {
    service.keep('records', (random) => ({ random, rooms: new Map() }));

    // Now and then a simulated staff member mutes another member for some minutes, or lifts that again.
    service.habits.push({
        beat(gathering) {
            const { random, number, present } = gathering;
            if (!random.chance(0.003)) return;
            const staff = random.of(present.filter(({ metadata }) => isStaff(metadata.tp)));
            const plain = random.of(present.filter(({ metadata }) => !isStaff(metadata.tp)));
            if (!staff || !plain) return;
            const person = { ...plain, userId: plain.member.userId };
            const what = service.state.moderation.mutes.find((mute) => mute.identity === plain.identity && isOn(mute));
            const type = what?.type ?? random.of(['chat', 'mic']);
            const by = { name: staff.name, userId: staff.member.userId, googleId: staff.metadata.google_id };
            if (what) liftMutes(service, number, person, { what, by });
            else addMute(service, number, person, { type, minutes: 5, by });
            const order = { type: 'floor_control', target: plain.identity, from: staff.identity, fromName: staff.name };
            const action = `${what ? 'UN' : ''}MUTE_${type.toUpperCase()}`;
            gathering.send(staff, { ...order, action, ...(!what && { duration_minutes: 5 }) }, '');
        },
    });

    // A room can be given `records: 'none'`, which keeps it without any, or `records: 'refused'`, which shows them to
    // nobody.
    const look = (sent, right) => {
        const { room } = staffFor(service, sent, right);
        if (room.records === 'refused') throw new Refusal('server_error', 'السجلات غير متاحة الآن');
        return recordsOf(service, room);
    };

    service.post('get_admin_dashboard', inRoom, (sent) => {
        const { reports } = look(sent, bits.dashboard);
        const { bans, mutes } = service.state.moderation;
        const ofRoom = (list) => list.filter((each) => each.room_number === sent.room_number);
        const bansBy = (type) => ofRoom(bans).filter(({ ban_type }) => ban_type === type).map(banEntry);
        const active = ofRoom(mutes).filter(isOn);
        const count = (type) => active.filter((mute) => mute.type === type).length;
        return {
            success: true,
            room_number: sent.room_number,
            online_users: online(service, sent.room_number),
            bans: { device_bans: bansBy('device'), ip_bans: bansBy('ip') },
            mutes: {
                mutes: active.map(muteEntry).reverse(),
                stats: {
                    total: ofRoom(mutes).length,
                    active: active.length,
                    chat_mutes: count('chat'),
                    mic_mutes: count('mic'),
                    camera_mutes: count('camera'),
                    private_mutes: count('private'),
                    all_mutes: count('all'),
                },
            },
            reports: { reports: [...reports].reverse(), total: reports.length },
            members: membersOf(service, sent.room_number),
            settings: settingsOf(service, roomNumbered(service, sent.room_number)),
        };
    });

    const banned = { ...inRoom, ban_id: from(1), ban_type: is('ip', 'device') };
    service.post('unban', banned, (sent) => {
        const { account } = staffFor(service, sent, bits.ban);
        const ban = liftBan(service, sent);
        if (!ban) return { success: false, message: 'رُفع هذا الحظر من قبل' };
        report(service, sent.room_number, account, { action: 'unban', target: ban });
        return { success: true };
    });

    const page = { ...inRoom, limit: from(1, 100), offset: from(0) };
    service.post('get_room_activity_log', page, (sent) => {
        const { visits } = look(sent, bits.visits);
        const { past } = service.state.media.room(sent.room_number);
        const left = past.map((person) => visit(person, person.leftAt)).reverse();
        const all = [...online(service, sent.room_number), ...left, ...visits];
        return { success: true, logs: all.slice(sent.offset, sent.offset + sent.limit), total: all.length };
    });

    service.post('clear_activity_log', inRoom, (sent) => {
        const account = highStaff(service, sent, roles.root);
        recordsOf(service, roomNumbered(service, sent.room_number)).visits = [];
        service.state.media.room(sent.room_number).past = [];
        report(service, sent.room_number, account, { action: 'clear_log' });
        return { success: true };
    });

    service.post('get_admin_reports', { ...inRoom, action: is('delete_all') }, (sent) => {
        highStaff(service, sent, roles.master);
        recordsOf(service, roomNumbered(service, sent.room_number)).reports = [];
        return { success: true };
    });
}

function highStaff(service, { session_token, room_number }, least) {
    const account = signedIn(service, session_token);
    if (roleIn(roomNumbered(service, room_number), account) < least) throw new Refusal('forbidden', 'لا تملك هذه الصلاحية');
    return account;
}

// Records what a staff member did. `target` is a person, or a record about one.
export function report(service, room_number, actor, { action, target, before, after, details }) {
    const { reports } = recordsOf(service, roomNumbered(service, room_number));
    reports.push({
        id: reports.length + 1,
        room_number,
        actor_name: actor.name,
        actor_google_id_code: actor.googleId ?? unknown,
        actor_user_id: actor.id ?? actor.userId ?? 0,
        action,
        action_text: action,
        target_name: target?.name ?? 'غير معروف',
        target_user_id: target?.userId ?? 0,
        old_value_text: before ?? null,
        new_value_text: after ?? null,
        details: details ?? null,
        created_at: new Date().toISOString(),
        formatted_date: shownTime(Date.now()),
    });
}

function recordsOf({ state }, room) {
    const { random, rooms } = state.records;
    if (!rooms.has(room.room_number))
        rooms.set(room.room_number, room.records === 'none' ? { visits: [], reports: [] } : invent(state, random, room));
    return rooms.get(room.room_number);
}

// Makes up the records of some days. The people in them have ids of their own, as some are banned, and those who keep
// company in the room are not.
function invent({ moderation }, random, room) {
    const people = members[roomLanguage(room)].map((member, index) => ({ ...member, userId: 6001 + index }));
    const staff = people.filter(({ tp }) => isStaff(tp));
    const plain = people.filter(({ tp }) => !isStaff(tp));
    let time = Date.now() - 20 * minute;
    const visits = Array.from({ length: 64 }, () => {
        time -= random.whole(2, 90) * minute;
        const person = random.of(people);
        return entry({ ...person, joinedAt: time, leftAt: time + random.whole(1, 200) * minute });
    });
    const days = 24 * 60 * minute;
    for (const [index, until] of [null, Date.now() + 3 * days, Date.now() - days, null].entries()) {
        const person = plain[index % plain.length];
        const ban_type = index % 2 ? 'ip' : 'device';
        const by = random.of(staff).name;
        moderation.add('bans', { room_number: room.room_number, ...person, ban_type, until, by, createdAt: time - index * days });
    }
    return { visits, reports: [] };
}

const online = (service, room_number) =>
    [...service.state.media.room(room_number).people.values()].filter(({ identity }) => !identity.startsWith('music_bot_')).map((person) => visit(person)).reverse();

function visit({ name, metadata, joinedAt }, leftAt) {
    const { tp = 0, user_id: userId = 0, is_guest, google_id } = metadata;
    return entry({ name, tp, userId, googleId: is_guest ? undefined : google_id, is_guest, joinedAt, leftAt });
}

function entry({ name, tp = 0, userId, googleId, is_guest, joinedAt, leftAt }) {
    const minutes = Math.floor(((leftAt ?? Date.now()) - joinedAt) / minute);
    return {
        id: userId,
        user_id: userId,
        display_name: name,
        ip_code: ipCodeOf(userId),
        google_id: googleId ?? (is_guest ? unknown : googleIdOf(userId)),
        country: countries[userId % countries.length],
        entered_at: shownTime(joinedAt),
        left_at: leftAt ? shownTime(leftAt) : null,
        is_online: !leftAt,
        duration_text: minutes < 60 ? `${minutes} د` : `${Math.floor(minutes / 60)} س ${minutes % 60} د`,
        tp,
    };
}

const countries = ['السعودية', 'مصر', 'المغرب', 'الإمارات', 'غير معروف', 'فرنسا'];

const banEntry = ({ id, userId, googleId, name, ban_type, until, by, createdAt }) => ({
    id,
    ...(ban_type === 'ip'
        ? { ip_code: ipCodeOf(userId), banned_name: name }
        : { google_id: googleId ?? googleIdOf(userId), display_name: name, user_id: userId }),
    country: countries[userId % countries.length],
    banned_by_name: by,
    created_at: shownTime(createdAt),
    expires_at: until && new Date(until).toISOString(),
    reason: '',
});

const muteEntry = ({ id, userId, googleId, name, type, until, by, createdAt }) => ({
    id,
    user_id: userId,
    google_id: googleId ?? unknown,
    display_name: name,
    mute_type: type,
    reason: 'تم الإيقاف بواسطة المشرف',
    muted_by_name: by,
    is_active: 1,
    created_at: new Date(createdAt).toISOString(),
    expires_at: until && new Date(until).toISOString(),
});

// The control panel shows these times as they come, so they are those of this machine.
const shownTime = (ms) => written(ms - new Date(ms).getTimezoneOffset() * minute);
