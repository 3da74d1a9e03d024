// Who somebody is, as the service tells it under his registered name, and the photos that he shows there.
#pragma once

#include "base/Clock.h"
#include "base/Enumerations.h"
#include "services/ServiceAddresses.h"

#include <QDateTime>
#include <QJsonObject>

struct UserProfile {
    qint64 id = 0;
    QString displayName = {};
    RegistrationType accountType = RegistrationType::Registered;
    QString pictureName = {}; // see ServiceAddresses::profilePhoto
    QString mood = {};        // see parseProfileMood

    QString realName = {};
    std::optional<Gender> gender = {};
    QString genderCode = {};  // as he wrote it: it may be neither
    QString genderLabel = {}; // the service's word for it
    QDate birthDate = {};
    std::optional<qint64> age = {};
    QString country = {};
    QString livingIn = {};
    QString relationship = {};
    QString work = {};
    QString about = {};

    QString facebook = {};
    QString twitter = {};
    QString tiktok = {};
    QString instagram = {};

    // What the service counts. A profile shows the numbers as they are.
    qint64 views = 0;
    qint64 presence = 0;
    qint64 talk = 0;
    qint64 bans = 0;

    bool isActive = true;
    QDateTime expiresAt = {}; // invalid when the account doesn't expire

    // Only in the user's own profile: all that the service sent. It holds the key that edits the profile.
    QJsonObject own = {};
    QString editKey() const { return own["ALK"].toString(); }
};

// Throws FailureError when a value has an unexpected type. Leaves `own` empty.
UserProfile readUserProfile(const QJsonObject &reply);

bool isProfileExpired(const UserProfile &profile, const Clock &clock);
bool isProfileUsable(const UserProfile &profile, const Clock &clock);

std::optional<Gender> genderFromCode(const QString &code);
QDate parseBirthDate(const QString &text); // a time after the date is ignored

struct ProfileMood {
    bool hasMarker = false; // the account is marked in gold, and no text is shown
    QString text = {};

    bool operator==(const ProfileMood &) const = default;
};
// Four dots in the service's text are the gold mark. What follows a "»" isn't meant to be read.
ProfileMood parseProfileMood(const QString &text);

struct ProfileGalleryImage {
    Q_GADGET
    Q_PROPERTY(double id MEMBER id)
    Q_PROPERTY(QString address MEMBER address)
    Q_PROPERTY(QString caption MEMBER caption)

public:
    qint64 id = 0; // 0: the service doesn't tell it, so nothing can be done with this photo
    QString address = {};
    QString caption = {};

    bool operator==(const ProfileGalleryImage &) const = default;
};

// Entries that can't be read are left out.
QList<ProfileGalleryImage> readProfileGallery(const ServiceAddresses &addresses, const QJsonValue &images);
