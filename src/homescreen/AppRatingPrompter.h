// Asks the user to rate the program: for the first time three days after he first saw the home screen, then every seven
// days until he has opened the page for ratings.
#pragma once

#include "platform/Preferences.h"
#include "services/ServiceAddresses.h"
#include "ui/Ui.h"

class ExternalLinks;

class AppRatingPrompter
{
public:
    AppRatingPrompter(const Ui &ui, Preferences &preferences, ExternalLinks &links, const ServiceAddresses &addresses);

    // Called when the home screen opens and when the window becomes active. The user isn't asked in a room, and not
    // before he is free.
    void maybeShowAppRatingPrompt();

private:
    bool isHome() const;
    Task<> askWhenDue();
    Task<bool> isRatingPromptDue();
    Task<> showAppRatingDialog(bool isExpected);

    const Ui &m_ui;
    Preferences &m_preferences;
    ExternalLinks &m_links;
    const ServiceAddresses &m_addresses;
    Scope m_asking;
};
