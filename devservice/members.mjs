// A room's list of members and staff: who is on it, with which role and which rights. A change reaches those who are in
// the room at once, and others when they come.
import { members as simulated } from './contents/company.mjs';
import { roomLanguage } from './contents/rooms.mjs';
import { b64, decodeB64, filled, from, is, like, optional, text } from './contract.mjs';
import { anyRight, permissionsTowards, personOf, roomNumbered, staffFor } from './moderation.mjs';
import { report } from './records.mjs';
import { changeRole, roles } from './roles.mjs';

const roleNames = ['visitor', 'member', 'admin', 'female_admin', 'blue_admin', 'super_admin'];
const number = like('a decimal number', /^[1-9]\d*$/);

export function members(service) {
    service.keep('members', () => new Map()); // by room number

    const inRoom = { session_token: filled, room_number: from(1), target_name: b64 };
    const rights = { permissions: optional(from(0)), actor_display_name: optional(b64) };
    const fields = {
        add: { target_google_id: filled, tp: from(1, 5) },
        update: { target_google_id: text, tp: from(0, 9), ...rights, permissions: from(0) },
        add_by_name: { target_user_id: number, tp: from(1, 5), ...rights },
        enable: { target_user_id: optional(number) },
        disable: {},
        remove: {},
    };
    service.post('/kit/manage_member.php', ({ action }) => ({ ...inRoom, action: is(...Object.keys(fields)), ...fields[action] }), (sent) => {
        const { room_number, action, permissions } = sent;
        const list = listOf(service, room_number);
        const name = decodeB64(sent.target_name);
        const byId = action === 'add' && personOf(service, sent).userId;
        const known = list.find((member) => member.name === name || member.userId === byId);
        if (action === 'add_by_name' && known) return { success: false, error: 'هذا العضو موجود في القائمة' };
        if (!known && !['add', 'add_by_name'].includes(action)) return { success: false, error: 'العضو غير موجود' };
        const member = known ?? newcomer(service, sent, name);
        const { account, tp } = staffFor(service, sent, { metadata: member }, anyRight);
        const after = { remove: 0, disable: 0, enable: member.tp }[action] ?? sent.tp;
        if (after !== member.tp && after > 0 && !mayGive(tp, member.tp, after))
            return { success: false, error: 'لا تملك صلاحية هذه الرتبة' };

        const [before, now] = [member.tp, after].map((role) => roles[role].role);
        const title = { add: after >= member.tp ? 'promote' : 'demote', update: after >= member.tp ? 'promote' : 'demote', remove: 'remove_member' };
        report(service, room_number, account, { action: title[action] ?? action, target: member, before, after: now });
        if (action === 'remove') list.splice(list.indexOf(member), 1);
        if (!known) list.push(member);
        member.isActive = action !== 'disable';
        if (sent.target_user_id) member.userId = Number(sent.target_user_id);
        if (sent.tp) Object.assign(member, { tp: sent.tp, permissions: permissions === roles[sent.tp].member_permissions ? undefined : permissions });
        tell(service, room_number, member, after);
        return { success: true };
    });

    const login = {
        session_token: filled,
        room_number: from(1),
        target_user_id: number,
        switch_target: is('master', 'member'),
        target_name: optional(filled),
    };
    service.post('/kit/switch_master_login.php', login, (sent) => {
        const { account, tp } = staffFor(service, sent, null, anyRight);
        const next = service.state.accounts.find(({ id }) => id === Number(sent.target_user_id));
        if (!next) return { success: false, error: 'لا يوجد حساب بهذا الرقم' };
        if (sent.switch_target === 'master') {
            if (tp < 10) return { success: false, error: 'لا تملك هذه الصلاحية' };
            account.isMaster = false;
            next.isMaster = true;
            return { success: true };
        }
        const member = listOf(service, sent.room_number).find(({ name }) => name === sent.target_name);
        if (!member) return { success: false, error: 'العضو غير موجود' };
        tell(service, sent.room_number, member, 0);
        Object.assign(member, { userId: next.id, googleId: next.googleId });
        tell(service, sent.room_number, member, member.tp);
        return { success: true };
    });
}

function mayGive(actor, before, after) {
    const way = before >= 2 ? (after === 1 ? 'demote_to' : 'change_to') : 'add_as';
    return permissionsTowards(actor, before)[`can_${way}_${roleNames[after]}`];
}

function newcomer(service, sent, name) {
    if (sent.target_user_id) {
        const account = service.state.accounts.find(({ id }) => id === Number(sent.target_user_id));
        return { name, tp: 0, userId: Number(sent.target_user_id), googleId: account?.googleId };
    }
    const { userId, metadata } = personOf(service, sent);
    return { name, userId, tp: metadata.tp ?? 0, googleId: metadata.google_id };
}

function tell(service, room_number, { name, userId, permissions }, tp) {
    const { people } = service.state.media.room(room_number);
    const present = [...people.values()].find(({ metadata }) => metadata.user_id === userId);
    changeRole(service, room_number, present ?? { name, metadata: { user_id: userId } }, tp, tp > 0 ? permissions : undefined);
}

function listOf(service, room_number) {
    const { members: lists, accounts } = service.state;
    if (!lists.has(room_number)) {
        const room = roomNumbered(service, room_number);
        const people = simulated[roomLanguage(room)].map((member, index) => ({ ...member, userId: 5001 + index }));
        const staff = Object.entries(room.staff ?? {}).map(([key, tp]) => {
            const { id: userId, name, googleId } = accounts.find((account) => account.key === key);
            return { name, userId, googleId, tp };
        });
        const plain = people.filter(({ tp }) => tp).map(({ name, userId, tp }) => ({ name, userId, tp, googleId: `2099${userId}55137` }));
        lists.set(room_number, room.records === 'none' ? [] : [...staff, ...plain]);
    }
    return lists.get(room_number);
}

// The members as the dashboard shows them.
export function membersOf(service, room_number) {
    const all = listOf(service, room_number).map(({ name, googleId = '', tp, permissions, isActive = true }) => ({
        google_id: googleId,
        display_name: name,
        stored_tp: tp,
        tp: isActive ? tp : 0,
        ...(permissions !== undefined && { permissions }),
        is_active: isActive,
        role: roles[tp].role,
    }));
    return { admins: all.filter(({ stored_tp }) => stored_tp >= 2), members: all.filter(({ stored_tp }) => stored_tp < 2) };
}
