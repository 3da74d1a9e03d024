// Asks under which name and avatar a room is to be entered.
#pragma once

#include "entry/PreJoinProfile.h"

class ProfileChoice
{
public:
    ProfileChoice(Clock &clock, const Translations &texts, Dialogs &dialogs, SavedProfiles &profiles,
                  AvatarCatalog &catalog);

    // Nothing when the user changed his mind.
    Task<std::optional<SavedProfile>> showPreJoinDialog(RoomSummary room);

private:
    Clock &m_clock;
    const Translations &m_texts;
    Dialogs &m_dialogs;
    SavedProfiles &m_profiles;
    AvatarCatalog &m_catalog;
    std::unique_ptr<PreJoinProfile> m_asked; // until the next time: its dialog still shows it while it fades out
};
