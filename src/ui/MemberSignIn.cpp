#include "MemberSignIn.h"

Task<bool> ensureMember(const Ui &ui, SecureSessionStore &sessionStore, GuestSignInFeature feature)
{
    const auto account = co_await sessionStore.loadSavedAccount();
    const QString token = co_await sessionStore.readSessionToken();
    const bool isGuest = account && account->isGuest();
    if (isGuest)
        ui.openers.open("guest_sign_in", {{"feature", memberName(feature)}});
    else if (token.isEmpty())
        ui.openers.open("sign_in");
    co_return !isGuest && !token.isEmpty();
}
