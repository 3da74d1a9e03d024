// What a signed-in user does with his account: see it on the service's site, sign out, delete it. It opens the doors
// "my_account" and "sign_out".
#pragma once

#include "account/AuthService.h"
#include "base/Translations.h"
#include "services/ExternalLinks.h"
#include "services/ServiceApi.h"
#include "ui/Dialogs.h"
#include "ui/Navigator.h"
#include "ui/Notices.h"
#include "ui/Openers.h"

class AccountDialogs
{
public:
    // `resetRoom` ends whatever still ties the program to a room; it comes before each sign-out.
    AccountDialogs(AuthService &auth, ServiceApi &api, ExternalLinks &links, const Translations &texts,
                   Dialogs &dialogs, Notices &notices, Navigator &navigator, Openers &openers,
                   std::function<Task<>()> resetRoom);

    Task<> showMyAccountSheet();
    Task<> showLogoutConfirm();
    Task<> showDeleteAccountConfirm();

private:
    Task<QString> deleteAccount();

    AuthService &m_auth;
    ServiceApi &m_api;
    ExternalLinks &m_links;
    const Translations &m_texts;
    Dialogs &m_dialogs;
    Notices &m_notices;
    Navigator &m_navigator;
    const std::function<Task<>()> m_resetRoom;
    Scope m_flows;
};
