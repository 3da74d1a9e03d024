// What somebody may do in a room. Only the service decides that. It tells clients in three ways: in the next room
// token, in the member's metadata on the media server, and at once in a message to the room.
// `member_permissions` are the rights that a role brings, as bits (src/base/Permissions.h).
export const roles = {
    0: { role: 'Visitor', member_permissions: 0 },
    1: { role: 'Member', member_permissions: 0x3 },
    2: { role: 'Admin', member_permissions: 0x1783ff },
    3: { role: 'Female Admin', member_permissions: 0x1783ff },
    4: { role: 'Blue Supervisor', member_permissions: 0x3ff },
    5: { role: 'Green Supervisor', member_permissions: 0x1083ff },
    9: { role: 'Root', member_permissions: 0x7fffffff },
    10: { role: 'Master', member_permissions: 0x7fffffff },
};

export const roleIn = (room, account) => (account.isMaster ? 10 : (room.staff?.[account.key] ?? 0));

// The rights that he was given himself, or those of his role.
export const rightsIn = (room, account) =>
    room.rights?.[account.key] ?? roles[roleIn(room, account)].member_permissions;

// Changes somebody's role, also while he isn't in the room and has no identity.
export function changeRole({ state }, room_number, { identity, name, metadata }, tp, permissions) {
    const account = state.accounts.find(({ id }) => id === metadata.user_id);
    const room = state.rooms.find((each) => each.room_number === room_number);
    const { role, member_permissions } = { ...roles[tp], ...(permissions !== undefined && { member_permissions: permissions }) };
    if (account && room) {
        room.staff = { ...room.staff, [account.key]: tp };
        room.rights = { ...room.rights, [account.key]: member_permissions };
    }
    if (!identity) return;

    const media = state.media.room(room_number);
    media.change(identity, { metadata: { tp } });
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
