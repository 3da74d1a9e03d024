// What somebody is and may do in a room. Only the service decides that. It tells clients in three ways: in the next room
// token, in the member's metadata on the media server, and at once in a message to the room.

// The numbers of the roles. Everywhere else they are called `tp`.
export const roles = {
    visitor: 0,
    member: 1,
    admin: 2,
    femaleAdmin: 3,
    blueSupervisor: 4,
    greenSupervisor: 5,
    root: 9,
    master: 10,
};

// What clients are told of each role. `member_permissions` are the rights that it brings, as bits
// (src/base/Permissions.h).
export const rolesByNumber = {
    [roles.visitor]: { role: 'Visitor', member_permissions: 0 },
    [roles.member]: { role: 'Member', member_permissions: 0x3 },
    [roles.admin]: { role: 'Admin', member_permissions: 0x1783ff },
    [roles.femaleAdmin]: { role: 'Female Admin', member_permissions: 0x1783ff },
    [roles.blueSupervisor]: { role: 'Blue Supervisor', member_permissions: 0x3ff },
    [roles.greenSupervisor]: { role: 'Green Supervisor', member_permissions: 0x1083ff },
    [roles.root]: { role: 'Root', member_permissions: 0x7fffffff },
    [roles.master]: { role: 'Master', member_permissions: 0x7fffffff },
};

export const isStaff = (tp) => tp >= roles.admin;

export const roleIn = (room, account) =>
    account.isMaster ? roles.master : (room.staff?.[account.key] ?? roles.visitor);

// The rights that he was given himself, or those of his role.
export const rightsIn = (room, account) =>
    room.rights?.[account.key] ?? rolesByNumber[roleIn(room, account)].member_permissions;

// Changes somebody's role, also while he isn't in the room and has no identity.
export function changeRole(service, room_number, { identity, name, metadata }, tp, permissions) {
    const { state } = service;
    const account = state.accounts.find(({ id }) => id === metadata.user_id);
    const room = state.rooms.find((each) => each.room_number === room_number);
    const { role, member_permissions } = { ...rolesByNumber[tp], ...(permissions !== undefined && { member_permissions: permissions }) };
    if (account && room) {
        room.staff = { ...room.staff, [account.key]: tp };
        room.rights = { ...room.rights, [account.key]: member_permissions };
    }
    if (!identity) return;

    const media = state.media.room(room_number);
    media.change(identity, { metadata: { tp } }, !service.unkindness);
    const message = {
        type: 'role_change',
        target_identity: identity,
        target_google_id: account?.googleId,
        target_user_id: account?.id,
        target_name: name,
        new_tp: tp,
        permissions: member_permissions,
        role,
    };
    media.say(message, { topic: 'role_update' });
}
