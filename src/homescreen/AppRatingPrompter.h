// Asks now and then how the user likes the program: three days after he came home for the first time, then every seven
// days, until he has followed it to the program's page.
#pragma once

#include "platform/Preferences.h"
#include "services/ServiceAddresses.h"
#include "ui/Ui.h"

class ExternalLinks;

class AppRatingPrompter
{
public:
    AppRatingPrompter(const Ui &ui, Preferences &preferences, ExternalLinks &links, const ServiceAddresses &addresses);

    // The user has come home, or back to the window. He isn't disturbed in a room, nor in another question.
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
