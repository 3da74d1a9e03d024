// The names and avatars under which the user enters rooms, as he keeps them on this computer.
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
    SavedProfile lastIdentity();             // the one with which the user last entered, or which he chose since
    void storeLastIdentity(const SavedProfile &profile);
    // Whose the last identity is: the account's id, or 0 for a guest. Another account's is forgotten, as one click would
    // let somebody enter under it. A guest's goes on to the account that he signs in with.
    void setOwner(qint64 account);

    // Each changes only this profile in the stored list. False when the list can't be
    // reached.
    bool upsertSavedProfile(const SavedProfile &profile);
    bool deleteSavedProfile(const SavedProfile &profile);

private:
    Preferences &m_preferences;
    const ServiceAddresses &m_addresses;
};
