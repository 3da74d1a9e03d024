/*
 * Leads a signed-in user to his account page, out of his account, or to its deletion. Two doors
 * start the flows, which run in m_flows, and the account sheet hands over to the same
 * confirmations that can be shown directly. Nothing is changed before the user has confirmed.
 * Signing out leaves the room first and ends at the home page, while a deletion is sent as a
 * change whose result is told in a notice.
 */
#include "AccountDialogs.h"

#include "base/Json.h"
#include "services/RefusalText.h"
#include "ui/MemberSignIn.h"

AccountDialogs::AccountDialogs(const Ui &ui, AuthService &auth, ServiceApi &api, ExternalLinks &links,
                               std::function<Task<>()> resetRoom)
    : m_ui(ui), m_auth(auth), m_api(api), m_links(links), m_resetRoom(std::move(resetRoom))
{
    // Asks `auth` anew at each call, so the doors follow a later sign-in or sign-out. They keep
    // references to `auth` and to this object, and both must outlive them.
    const auto isSignedIn = [&auth](const QVariantMap &) { return auth.isSignedIn(); };
    ui.openers.offer("my_account", {.icon = "account-circle", .text = "login.menu.my_account", .isOpen = isSignedIn},
                     [this](const QVariantMap &) { m_flows.run(showMyAccountSheet()); });
    ui.openers.offer("sign_out", {.icon = "logout", .text = "login.auth.logout_button", .isOpen = isSignedIn},
                     [this](const QVariantMap &) { m_flows.run(showLogoutConfirm()); });
}

Task<> AccountDialogs::showMyAccountSheet()
{
    const auto answer = co_await m_ui.dialogs.showAppDialog("MyAccountSheet");
    // A sheet closed without an answer gives an empty choice, which matches none of the branches.
    const QString choice = answer ? answer->toString() : QString();
    if (choice == "open")
        m_links.launchExternalUrl(QUrl(m_api.addresses().accountPage()));
    else if (choice == "sign_out")
        co_await showLogoutConfirm();
    else if (choice == "delete")
        co_await showDeleteAccountConfirm();
}

Task<> AccountDialogs::showLogoutConfirm()
{
    const bool isSure = co_await m_ui.dialogs.confirm("LogoutDialog");
    if (!isSure)
        co_return;
    co_await m_resetRoom();
    co_await m_auth.signOutUser();
    // signOutUser() returns nothing, so the state tells whether it worked. If it failed, the user
    // stays signed in, though the room has been reset by then.
    if (m_auth.isSignedIn())
        m_ui.notices.showSnackBar(m_ui.text("login.auth.logout_failed"), Notices::Failure);
    else
        m_ui.navigator.restart(Navigator::home);
}

Task<> AccountDialogs::showDeleteAccountConfirm()
{
    const bool isSure = co_await m_ui.dialogs.confirm("DeleteAccountDialog");
    if (!isSure)
        co_return;
    const std::function<Task<ChangeResult>()> send = [this] { return deleteAccount(); };
    m_ui.changes.run<ChangeResult>("account", send, [this](const ChangeResult &result) { tellOfDeletion(result); });
}

void AccountDialogs::tellOfDeletion(const ChangeResult &result) const
{
    // Only a real JSON true counts; a missing field, 1 or "true" does not. An account already
    // waiting for its deletion is told as a success as well, with another text.
    const bool isAlready = result.reply.json["already_pending"] == QJsonValue(true);
    if (result.isDone())
        m_ui.notices.showSnackBar(
            m_ui.text(isAlready ? "login.auth.delete_account_already" : "login.auth.delete_account_success"),
            Notices::Success);
    else
        m_ui.notices.showSnackBar(refusalText(m_ui.texts, result, m_ui.text("login.auth.delete_account_error")),
                                  Notices::Failure);
}

// The service deletes the account some time later. Until then the user stays signed in.
Task<ChangeResult> AccountDialogs::deleteAccount()
{
    const QString token = co_await sessionToAct(m_ui, m_auth.sessionStore());
    // Without a session no request is sent, and the caller gets a refusal like any other.
    if (token.isEmpty())
        co_return ChangeResult{ChangeResult::Refused, withoutSession()};
    const HttpRequest request{
        // Agreed: the service wants the session here, but not the program's key, which postJson() would send.
        .method = "POST",
        .address = QUrl(m_api.addresses().fixedKitUrl("delete_account")),
        .headers = {{"Content-Type", "application/json"}},
        .body = encodeJson(QJsonObject{{"session_token", token}, {"app", "tavu"}}),
    };
    Change change;
    change.tries = 2; // a second request only learns that the first has arrived
    // Refers to `request` in this coroutine's frame. That holds because makeChange() is awaited
    // here; handing its task out unawaited would leave the reference dangling.
    change.send = [&] { return m_api.ask(request, ServiceApi::defaultLimit, ServiceApi::once); };
    co_return co_await makeChange(m_ui.clock, std::move(change));
}
