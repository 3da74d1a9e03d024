// Asks how the user likes the program: first three days after he saw the home screen for the first time, then every
// seven days, until he has opened the program's page from there.
#pragma once

#include "platform/Preferences.h"
#include "services/ServiceAddresses.h"
#include "ui/Ui.h"

class ExternalLinks;

class AppRatingPrompter
{
public:
    AppRatingPrompter(const Ui &ui, Preferences &preferences, ExternalLinks &links, const ServiceAddresses &addresses);

    // The user has come to the home screen, or back to the window. He isn't asked in a room or beside a dialog.
    void maybeShowAppRatingPrompt();

private:
    bool isFree() const;
    Task<> askWhenDue();
    Task<bool> isRatingPromptDue();
    Task<> showAppRatingDialog();

    const Ui &m_ui;
    Preferences &m_preferences;
    ExternalLinks &m_links;
    const ServiceAddresses &m_addresses;
    Scope m_asking;
};
