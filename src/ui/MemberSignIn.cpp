#include "MemberSignIn.h"

Task<bool> ensureMember(const Ui &ui, SecureSessionStore &session, GuestSignInFeature feature)
{
    const auto account = co_await session.loadSavedGoogleAccount();
    const QString token = co_await session.readSessionToken();
    const bool isGuest = account && account->isGuest();
    if (isGuest)
        ui.openers.open("guest_sign_in", {{"feature", memberName(feature)}});
    else if (token.isEmpty())
        ui.openers.open("sign_in");
    co_return !isGuest && !token.isEmpty();
}
