// A room's list of members and staff: who is on it, with which role and which rights. A change reaches those who are in
// the room at once, and others when they come.
import { googleIdOf } from './accounts.mjs';
import { members as simulated } from './contents/company.mjs';
import { roomLanguage } from './contents/rooms.mjs';
import { b64, decodeB64, filled, from, is, like, optional, text } from './contract.mjs';
import { anyRight, permissionsTowards, personOf, staffFor } from './moderation.mjs';
import { report } from './records.mjs';
import { changeRole, isStaff, roles, rolesByNumber } from './roles.mjs';
import { roomNumbered } from './rooms.mjs';

// What the rights to give a role call it: there the supervisors are admins, too.
const namesInRights = {
    [roles.member]: 'member',
    [roles.admin]: 'admin',
    [roles.femaleAdmin]: 'female_admin',
    [roles.blueSupervisor]: 'blue_admin',
    [roles.greenSupervisor]: 'super_admin',
};
const number = like('a decimal number', /^[1-9]\d*$/);

export function members(service) {
    service.keep('members', () => new Map()); // by room number

    const inRoom = { session_token: filled, room_number: from(1), target_name: b64 };
    const givenRole = from(roles.member, roles.greenSupervisor);
    const rights = { permissions: optional(from(0)), actor_display_name: optional(b64) };
    const fields = {
        add: { target_google_id: filled, tp: givenRole },
        update: { target_google_id: text, tp: from(roles.visitor, roles.root), ...rights, permissions: from(0) },
        add_by_name: { target_user_id: number, tp: givenRole, ...rights },
        enable: { target_user_id: optional(number) },
        disable: {},
        remove: {},
    };
    service.post('/kit/manage_member.php', ({ action }) => ({ ...inRoom, action: is(...Object.keys(fields)), ...fields[action] }), (sent) => {
        const { room_number, action, permissions } = sent;
        const list = listOf(service, room_number);
        const name = decodeB64(sent.target_name);
        const present = action === 'add' ? personOf(service, sent) : null; // is added from the list of people
        const known = list.find((member) => member.name === name || member.userId === present?.userId);
        if (action === 'add_by_name' && known) return { success: false, error: 'هذا العضو موجود في القائمة' };
        if (!known && !['add', 'add_by_name'].includes(action)) return { success: false, error: 'العضو غير موجود' };
        const member = known ?? newcomer(service, sent, name);
        const { account, tp } = staffFor(service, sent, anyRight, { metadata: member });
        // A member who is disabled keeps his role in the list, but is a visitor in the room.
        const after = { remove: roles.visitor, disable: roles.visitor, enable: member.tp }[action] ?? sent.tp;
        if (after !== member.tp && after !== roles.visitor && !mayGive(tp, member.tp, after))
            return { success: false, error: 'لا تملك صلاحية هذه الرتبة' };

        const [before, now] = [member.tp, after].map((each) => rolesByNumber[each].role);
        const change = after >= member.tp ? 'promote' : 'demote';
        const title = { add: change, update: change, remove: 'remove_member' }[action] ?? action;
        report(service, room_number, account, { action: title, target: member, before, after: now });
        if (action === 'remove') list.splice(list.indexOf(member), 1);
        if (!known) list.push(member);
        member.isActive = action !== 'disable';
        if (sent.target_user_id) member.userId = Number(sent.target_user_id);
        if (sent.tp) {
            const isUsual = permissions === rolesByNumber[sent.tp].member_permissions;
            Object.assign(member, { tp: sent.tp, permissions: isUsual ? undefined : permissions });
        }
        giveRole(service, room_number, member, after);
        return { success: true };
    });

    // Moves a login to another account: that of a member on the list, or the asker's own as a master.
    const login = {
        session_token: filled,
        room_number: from(1),
        target_user_id: number,
        switch_target: is('master', 'member'),
        target_name: optional(filled),
    };
    service.post('/kit/switch_master_login.php', login, (sent) => {
        const { account, tp } = staffFor(service, sent, anyRight);
        const next = service.state.accounts.find(({ id }) => id === Number(sent.target_user_id));
        if (!next) return { success: false, error: 'لا يوجد حساب بهذا الرقم' };
        if (sent.switch_target === 'master') {
            if (tp < roles.master) return { success: false, error: 'لا تملك هذه الصلاحية' };
            account.isMaster = false;
            next.isMaster = true;
            return { success: true };
        }
        const member = listOf(service, sent.room_number).find(({ name }) => name === sent.target_name);
        if (!member) return { success: false, error: 'العضو غير موجود' };
        giveRole(service, sent.room_number, member, roles.visitor);
        Object.assign(member, { userId: next.id, googleId: next.googleId });
        giveRole(service, sent.room_number, member, member.tp);
        return { success: true };
    });
}

function mayGive(actor, before, after) {
    const way = !isStaff(before) ? 'add_as' : after === roles.member ? 'demote_to' : 'change_to';
    return permissionsTowards(actor, before)[`can_${way}_${namesInRights[after]}`];
}

function newcomer(service, sent, name) {
    if (sent.target_user_id) {
        const account = service.state.accounts.find(({ id }) => id === Number(sent.target_user_id));
        return { name, tp: roles.visitor, userId: Number(sent.target_user_id), googleId: account?.googleId };
    }
    const { userId, metadata } = personOf(service, sent);
    return { name, userId, tp: metadata.tp ?? roles.visitor, googleId: metadata.google_id };
}

// Somebody who is away gets the role when he comes.
function giveRole(service, room_number, { name, userId, permissions }, tp) {
    const { people } = service.state.media.room(room_number);
    const present = [...people.values()].find(({ metadata }) => metadata.user_id === userId);
    changeRole(service, room_number, present ?? { name, metadata: { user_id: userId } }, tp, tp === roles.visitor ? undefined : permissions);
}

function listOf(service, room_number) {
    const { members: lists, accounts } = service.state;
    if (!lists.has(room_number)) {
        const room = roomNumbered(service, room_number);
        const staff = Object.entries(room.staff ?? {}).map(([key, tp]) => {
            const { id: userId, name, googleId } = accounts.find((account) => account.key === key);
            return { name, userId, googleId, tp };
        });
        const others = simulated[roomLanguage(room)]
            .filter(({ tp }) => tp)
            .map(({ name, userId, tp }) => ({ name, userId, tp, googleId: googleIdOf(userId) }));
        lists.set(room_number, room.records === 'none' ? [] : [...staff, ...others]);
    }
    return lists.get(room_number);
}

// The members as the dashboard shows them.
export function membersOf(service, room_number) {
    const all = listOf(service, room_number).map(({ name, googleId = '', tp, permissions, isActive = true }) => ({
        google_id: googleId,
        display_name: name,
        stored_tp: tp,
        tp: isActive ? tp : roles.visitor,
        ...(permissions !== undefined && { permissions }),
        is_active: isActive,
        role: rolesByNumber[tp].role,
    }));
    const admins = all.filter(({ stored_tp }) => isStaff(stored_tp));
    return { admins, members: all.filter((member) => !admins.includes(member)) };
}
