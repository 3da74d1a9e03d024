// The user himself in this room: who he is, what the service allows him, and what he tells others about himself.
// Outside of rooms he has no name and no rights.
#pragma once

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
    MuteStatus mutesAtJoin() const { return m_grant.mutes(); }

    const QString &localIdentity() const { return m_grant.identity; }
    void setIdentity(const QString &identity); // the service can give him another one when he enters anew
    const QString &displayName() const { return m_join.displayName; }
    const QString &localGoogleId() const { return m_join.account.googleId; }
    bool isGuestAccount() const { return m_join.account.isGuest(); }

    // His rights. The roles are those of base/Roles.h.
    int localRole() const { return m_grant.roleCode; }
    Permissions memberPermissions() const { return m_grant.memberPermissions; }
    bool hasPermissionBit(Permissions any) const { return memberPermissions().testAnyFlags(any); }
    // Also others' messages in it. The programs of the others obey only staff, so the right alone moves nothing.
    bool mayClearChat() const { return localRole() >= roles::admin && hasPermissionBit(Permission::CanClearChat); }
    bool hasStaffAccess() const { return m_isFloorAdmin || localRole() >= roles::admin; }
    void setRole(int role, Permissions permissions); // when the service has changed them
    void takeRights(const RoomTokenResult &grant);   // his role, and the room's rules
    void setFloorAdmin(bool is);                     // the stage can have administrators who aren't staff

    // The room's rules that apply to him
    int cameraMode() const { return m_grant.cameraMode; }
    bool canPublishVideo() const { return m_grant.canPublishVideo; }
    bool privateChatMembersOnly() const { return m_grant.privateChatMembersOnly; }

    // The profile of his account
    const QString &localAccountType() const { return m_grant.registrationType; } // "P" premium, "R" registered or ""
    bool hasRegisteredName() const { return !localAccountType().isEmpty(); }
    const QString &localMood() const { return m_grant.registrationMessage; }
    const QString &localProfileKey() const { return m_grant.profileKey; } // lets him edit it
    const QString &localNameBackground() const { return m_grant.registrationNameBg; }
    const QString &localPhotoName() const { return m_grant.registrationPic; }
    bool localIsReseller() const { return m_grant.isRegistered && m_grant.isReseller; }

    // The picture that the others see: the photo of a premium account, else the picture that he chose before entering.
    QString ownAvatarUrl() const;
    void setDefaultAvatarUrl(const QString &address);
    void setLocalPhotoName(const QString &name); // when his account has a new photo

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
