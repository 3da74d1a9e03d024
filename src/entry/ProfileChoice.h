// Asks under which name and avatar a room is to be entered.
#pragma once

#include "entry/PreJoinProfile.h"
#include "services/SecureSessionStore.h"
#include "ui/Ui.h"

class ProfileChoice
{
public:
    ProfileChoice(const Ui &ui, SecureSessionStore &sessionStore, SavedProfiles &profiles, AvatarCatalog &catalog);

    // Nothing when the user changed his mind.
    Task<std::optional<SavedProfile>> showPreJoinDialog(RoomSummary room);

private:
    const Ui &m_ui;
    SecureSessionStore &m_sessionStore;
    SavedProfiles &m_profiles;
    AvatarCatalog &m_catalog;
};
