/*
 * Keeps the user's own data in copies of the join and the grant, which the setters then alter in
 * place. Each setter stores the new value before it emits changed(), so listeners read the new
 * state, and stays silent when nothing differs.
 */
#include "LocalUser.h"

LocalUser::LocalUser(const ServiceAddresses &addresses, const RoomJoin &join, const RoomTokenResult &grant)
    : m_addresses(addresses), m_join(join), m_grant(grant)
{}

void LocalUser::setIdentity(const QString &identity)
{
    if (std::exchange(m_grant.identity, identity) != identity)
        Q_EMIT changed();
}

void LocalUser::setRole(int role, Permissions permissions)
{
    if (role == m_grant.roleCode && permissions == m_grant.memberPermissions)
        return;
    m_grant.roleCode = role;
    m_grant.memberPermissions = permissions;
    Q_EMIT changed();
}

// Takes over only these five fields. His identity, profile and mutes stay as they were, even if
// the new grant has others.
void LocalUser::takeRights(const RoomTokenResult &grant)
{
    // One list serves both sides of the comparison. A further right must be added here and to the
    // assignments below, otherwise its change goes unnoticed or isn't stored.
    const auto rights = [](const RoomTokenResult &of) {
        return std::tuple(of.roleCode, of.memberPermissions, of.cameraMode, of.canPublishVideo,
                          of.privateChatMembersOnly);
    };
    if (rights(grant) == rights(m_grant))
        return;
    m_grant.roleCode = grant.roleCode;
    m_grant.memberPermissions = grant.memberPermissions;
    m_grant.cameraMode = grant.cameraMode;
    m_grant.canPublishVideo = grant.canPublishVideo;
    m_grant.privateChatMembersOnly = grant.privateChatMembersOnly;
    Q_EMIT changed();
}

// Kept apart from the role, so neither setRole() nor takeRights() resets it.
void LocalUser::setFloorAdmin(bool is)
{
    if (std::exchange(m_isFloorAdmin, is) != is)
        Q_EMIT changed();
}

QString LocalUser::ownAvatarUrl() const
{
    // Both conditions are needed: an "R" account with a photo, or a "P" account without one, shows
    // the picture from the join.
    return localAccountType() == "P" && !localPhotoName().isEmpty() ? m_addresses.profilePhoto(localPhotoName())
                                                                    : m_join.avatarUrl;
}

void LocalUser::setDefaultAvatarUrl(const QString &address)
{
    if (std::exchange(m_join.avatarUrl, address) != address)
        Q_EMIT changed();
}

void LocalUser::setLocalPhotoName(const QString &name)
{
    if (std::exchange(m_grant.registrationPic, name) != name)
        Q_EMIT changed();
}

void LocalUser::setLocalStatus(const QString &status)
{
    if (std::exchange(m_localStatus, status) != status)
        Q_EMIT changed();
}
