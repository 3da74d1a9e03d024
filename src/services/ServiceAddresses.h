// Every address of the service, from the one setting: its origin.
#pragma once

#include "base/Addresses.h"

#include <QSet>

class ServiceAddresses
{
public:
    explicit ServiceAddresses(QString serviceOrigin);

    const QString &serviceOrigin() const { return m_serviceOrigin; }

    // The service has two sets of calls, "api" and the older "kit". A joined room may send both to servers of its own.
    QString buildApiUrl(const QString &name) const;
    QString buildKitUrl(const QString &name) const; // ".php" is added when missing
    // The floor is what the service calls the stage (see room/Floor.h).
    QString floorActionUrl(const QString &action, const AddressPairs &parameters = {}) const;

    // Calls that always go to the service's own address.
    QString fixedApiUrl(const QString &name) const;
    QString fixedKitUrl(const QString &name) const;

    // A room's token can name another server for calls. It is used until the room is left; an empty text ends it.
    void setApiBaseOverride(const QString &base);
    void setKitBaseOverride(const QString &base);

    // Pages
    QString downloadPage() const { return m_serviceOrigin + "/app/"; } // people rate the program there, too
    QString conditionsPage(const QString &language) const { return m_serviceOrigin + "/app/conditions/" + language; }
    QString accountPage() const { return m_serviceOrigin + "/mytavu"; }
    QString rootPanel() const { return m_serviceOrigin + "/root_panel"; }
    QString gamesPage() const { return m_serviceOrigin + "/games/"; }
    bool isOwnPage(const QUrl &address) const; // whether the page lies on the service's own server

    // Pictures
    QString defaultAvatar() const { return m_serviceOrigin + "/avtr/uploads/avatar_1.png"; }
    QString profilePhoto(const QString &name) const { return m_serviceOrigin + "/profile/profiles_photos/" + name; }
    QString galleryPhoto(const QString &name) const { return m_serviceOrigin + "/profile/profiles_images/" + name; }
    QString profileStatPicture(const QString &name) const { return m_serviceOrigin + "/profile/images/main/" + name; }
    QString photoUpload() const { return m_serviceOrigin + "/photos/upload.php"; }
    QString avatarList() const { return m_serviceOrigin + "/avtr/list.php"; }
    QString roomPicture() const { return m_serviceOrigin + "/list-img/default.png"; }
    QString lockedRoomPicture() const { return m_serviceOrigin + "/list-img/lock.png"; }
    QString lockedPremiumRoomPicture() const { return m_serviceOrigin + "/list-img/prem-lock.png"; }

    // Whether a member may have this picture as his avatar: one that comes with the program, or lies on the service's
    // own servers or those of its list. Any other server would learn who looks at it, and from where.
    bool isAvatar(const QString &reference) const;
    void addAvatarServers(const QStringList &references);

private:
    QString m_serviceOrigin;
    QString m_apiBaseOverride;
    QString m_kitBaseOverride;
    QSet<QString> m_avatarServers; // the servers of the pictures that the service's list offers
};
