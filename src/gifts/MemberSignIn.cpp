/*
 * Tells whether a member is signed in, and if not, opens the matching door. A guest is refused
 * even when he has a session token.
 */
#include "MemberSignIn.h"

Task<bool> ensureMember(const GiftNeeds &needs, GuestSignInFeature feature)
{
    const auto account = co_await needs.session.loadSavedGoogleAccount();
    const QString token = co_await needs.session.readSessionToken();
    const bool isGuest = account && account->isGuest();
    if (isGuest)
        needs.openers.open("guest_sign_in", {{"feature", memberName(feature)}});
    else if (token.isEmpty())
        needs.openers.open("sign_in");
    co_return !isGuest && !token.isEmpty();
}
