// The user himself in this room: who he is there, what the service lets him do, and what he tells of himself.
// Outside a room he is nobody and may do nothing.
#pragma once

#include "room/MuteStatus.h"
#include "room/RoomJoin.h"
#include "room/RoomTokenResult.h"

#include <QQmlEngine>

class LocalUser : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("")
    Q_PROPERTY(QString displayName READ displayName CONSTANT)

public:
    LocalUser(const ServiceAddresses &addresses, const RoomJoin &join, const RoomTokenResult &grant);

    const RoomJoin &join() const { return m_join; }
    MuteStatus mutesAtJoin() const;

    const QString &localIdentity() const { return m_grant.identity; }
    const QString &displayName() const { return m_join.displayName; }
    const QString &localGoogleId() const { return m_join.account.googleId; }
    bool isGuestAccount() const { return m_join.account.isGuest(); }

    // Rights; see RoomRoles for the codes.
    int localRole() const { return m_grant.roleCode; }
    Permissions memberPermissions() const { return m_grant.memberPermissions; }
    bool hasPermissionBit(Permissions any) const { return memberPermissions().testAnyFlags(any); }
    bool hasStaffAccess() const { return m_isFloorAdmin || localRole() >= 2; }
    void setRole(int role, Permissions permissions); // the service has changed them
    void setFloorAdmin(bool is);                     // the stage may have an admin of its own

    // The room's rules for him
    bool canPublishVideo() const { return m_grant.canPublishVideo; }
    int cameraMode() const { return m_grant.cameraMode; }
    bool privateChatMembersOnly() const { return m_grant.privateChatMembersOnly; }

    // His account's profile
    const QString &localAccountType() const { return m_grant.registrationType; } // "P", "R" or nothing
    const QString &localMood() const { return m_grant.registrationMessage; }
    const QString &localRegistrationAlk() const { return m_grant.registrationAlk; }
    const QString &localNameBackground() const { return m_grant.registrationNameBg; }
    const QString &localPhotoName() const { return m_grant.registrationPic; }
    bool localIsReseller() const { return m_grant.isRegistered && m_grant.isReseller; }

    // The picture that the others see: a premium account's own photo, else the one he chose before he came in.
    QString ownAvatarUrl() const;
    void setDefaultAvatarUrl(const QString &address);
    void setLocalPhotoName(const QString &name); // the account has another one now

    const QString &localStatus() const { return m_localStatus; }
    void setLocalStatus(const QString &status);

Q_SIGNALS:
    void changed();

private:
    const ServiceAddresses &m_addresses;
    RoomJoin m_join;
    RoomTokenResult m_grant;
    bool m_isFloorAdmin = false;
    QString m_localStatus;
};
