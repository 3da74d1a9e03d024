// Asks the user for the name and avatar with which he wants to enter a room.
#pragma once

#include "entry/PreJoinProfile.h"
#include "ui/Ui.h"

class ProfileChoice
{
public:
    ProfileChoice(const Ui &ui, SavedProfiles &profiles, AvatarCatalog &catalog);

    // Returns nothing when the user cancels.
    Task<std::optional<SavedProfile>> showPreJoinDialog(RoomSummary room);

private:
    const Ui &m_ui;
    SavedProfiles &m_profiles;
    AvatarCatalog &m_catalog;
};
