/*
 * Reads the saved account and session before an action, and opens the sign-in door that fits when
 * they don't suffice.
 */
#include "MemberSignIn.h"

Task<QString> sessionToAct(const Ui &ui, SecureSessionStore &sessionStore)
{
    const QString token = co_await sessionStore.readSessionToken();
    if (token.isEmpty())
        ui.openers.open("sign_in");
    co_return token;
}

Task<bool> ensureMember(const Ui &ui, SecureSessionStore &sessionStore, GuestSignInFeature feature)
{
    // Guests are turned away before the token is looked at, as one who held a token would pass.
    const auto account = co_await sessionStore.loadSavedAccount();
    const bool isGuest = account && account->isGuest();
    if (isGuest) {
        ui.openers.open("guest_sign_in", {{"feature", memberName(feature)}});
        co_return false;
    }
    const QString token = co_await sessionToAct(ui, sessionStore);
    co_return !token.isEmpty();
}
