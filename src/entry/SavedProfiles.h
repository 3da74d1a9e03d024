// The names and avatars that the user has saved for entering rooms. They are stored on this computer, for his account.
#pragma once

#include "platform/Preferences.h"
#include "services/ServiceAddresses.h"

#include <QtQml/qqmlregistration.h>

struct SavedProfile {
    Q_GADGET
    QML_VALUE_TYPE(savedProfile)
    Q_PROPERTY(QString name MEMBER name)
    Q_PROPERTY(QString avatar MEMBER avatar)

public:
    QString name;
    QString avatar; // an address or a built-in reference

    bool operator==(const SavedProfile &) const = default;
};

class SavedProfiles
{
public:
    SavedProfiles(Preferences &preferences, const ServiceAddresses &addresses);

    QString defaultAvatarAddress() const { return m_addresses.defaultAvatar(); }

    QList<SavedProfile> loadSavedProfiles(); // the oldest first
    SavedProfile lastIdentity();             // the profile with which he last entered, or that he has chosen since
    void storeLastIdentity(const SavedProfile &profile);

    // Both change only this profile in the stored list. They return false when the list can't be read. A deleted name
    // isn't offered as the last identity any more, either.
    bool upsertSavedProfile(const SavedProfile &profile);
    bool deleteSavedProfile(const SavedProfile &profile);

private:
    Preferences &m_preferences;
    const ServiceAddresses &m_addresses;
};
