// What a signed-in user does with his account: he opens its page on the service's site, signs out, or deletes it. It
// offers the doors "my_account" and "sign_out".
#pragma once

#include "account/AuthService.h"
#include "services/Change.h"
#include "services/ExternalLinks.h"
#include "ui/Ui.h"

class AccountDialogs
{
public:
    // `resetRoom` leaves the room, and is called before each sign-out.
    AccountDialogs(const Ui &ui, AuthService &auth, ServiceApi &api, ExternalLinks &links,
                   std::function<Task<>()> resetRoom);

    Task<> showMyAccountSheet();
    Task<> showLogoutConfirm();
    Task<> showDeleteAccountConfirm();

private:
    Task<ChangeResult> deleteAccount();
    void tellOfDeletion(const ChangeResult &result) const;

    const Ui &m_ui;
    AuthService &m_auth;
    ServiceApi &m_api;
    ExternalLinks &m_links;
    const std::function<Task<>()> m_resetRoom;
    Scope m_flows;
};
