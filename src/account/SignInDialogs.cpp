/*
 * Shows the prompts to sign in and waits until one is answered. Requests come through the openers
 * or the public methods, and all prompts pass through ask(), which shows one at a time. The
 * prompts' buttons start attempts separately, through signIn(). ask() learns of success from
 * AuthService's signedIn signal rather than from the button, so a restored session answers it as
 * well.
 */
#include "SignInDialogs.h"

#include <QScopeGuard>

namespace {

struct GuestWish {
    QString icon;
    QString textKey;
};

GuestWish wishFor(GuestSignInFeature feature)
{
    switch (feature) {
    case GuestSignInFeature::AiChat:
        return {"smart-toy", "guest_prompt.subtitle_ai"};
    case GuestSignInFeature::GiftShowcase:
        return {"emoji-events", "guest_prompt.subtitle_gift_showcase"};
    case GuestSignInFeature::GiftShowcaseSocial:
        return {"favorite", "guest_prompt.subtitle_gift_showcase_social"};
    case GuestSignInFeature::LuckyWheel:
        return {"casino", "guest_prompt.subtitle_lucky_wheel"};
    case GuestSignInFeature::PrivateChat:
        return {"forum", "guest_prompt.subtitle_private"};
    case GuestSignInFeature::SendGift:
        return {"card-giftcard", "guest_prompt.subtitle_send_gift"};
    }
    // Only a value outside the enumeration gets here; its icon and text key are empty.
    return {};
}

} // namespace

SignInDialogs::SignInDialogs(const Ui &ui, AuthService &auth, SignInService &signIn, QObject *parent)
    : QObject(parent), m_ui(ui), m_auth(auth), m_signIn(signIn)
{
    const auto isSignedOut = [&auth](const QVariantMap &) { return !auth.isSignedIn(); };
    // Whether "sign_in" is open depends on the sign-in state, so the openers must hear of each
    // change.
    connect(&auth, &AuthService::changed, &ui.openers, &Openers::update);
    ui.openers.offer("sign_in", {.icon = "login", .text = "login.auth.login_button", .isOpen = isSignedOut},
                     [this](const QVariantMap &values) { m_flows.run(signInAnew(values)); });
    ui.openers.offer("guest_sign_in", [this](const QVariantMap &values) {
        const auto feature = memberNamed<GuestSignInFeature>(values["feature"].toString());
        m_flows.run([this, feature, accent = values["accent"].value<QColor>()]() -> Task<> {
            // A feature name that isn't in the enumeration opens no prompt.
            if (feature)
                co_await showGuestSignInPrompt(*feature, accent);
        });
    });
}

// The session may have run out meanwhile, or the key ring may have been unlocked.
Task<bool> SignInDialogs::isStillSignedIn()
{
    // Without a session or a locked key ring there is nothing to look up again, and the answer
    // comes at once.
    if (m_auth.isSignedIn() || m_auth.sessionStore().isLockedAway())
        co_await m_auth.restoreSession();
    co_return m_auth.isSignedIn();
}

Task<bool> SignInDialogs::ensureSignedIn(std::optional<RoomSummary> target)
{
    const bool isSignedIn = co_await isStillSignedIn();
    if (isSignedIn)
        co_return true;
    co_return co_await showSignInPrompt(target);
}

Task<> SignInDialogs::signInAnew(QVariantMap values)
{
    // When the stored session turns out to hold, this ends without a prompt and without
    // signedInAnew.
    const bool isSignedIn = co_await isStillSignedIn();
    if (isSignedIn)
        co_return;
    const bool hasSignedIn = co_await ask(Anybody, "SignInPrompt", values);
    if (hasSignedIn)
        Q_EMIT signedInAnew();
}

Task<bool> SignInDialogs::showSignInPrompt(std::optional<RoomSummary> target)
{
    QVariantMap values;
    if (target) {
        values["target"] = QVariant::fromValue(*target);
        if (target->isPremiumStyled())
            values["accent"] = target->roomPremiumColor();
    }
    co_return co_await ask(Anybody, "SignInPrompt", values);
}

Task<bool> SignInDialogs::showGuestSignInPrompt(GuestSignInFeature feature, QColor accent)
{
    const GuestWish wish = wishFor(feature);
    const bool wantsToWrite = feature == GuestSignInFeature::PrivateChat || feature == GuestSignInFeature::AiChat;
    QVariantMap values{{"icon", wish.icon}, {"textKey", wish.textKey}, {"endsWriting", wantsToWrite}};
    // An invalid colour means that the caller gave none, so the prompt gets no "accent" value.
    if (accent.isValid())
        values["accent"] = accent;
    const bool hasSignedIn = co_await ask(Member, "GuestPrompt", values);
    if (hasSignedIn)
        Q_EMIT signedInAnew();
    co_return hasSignedIn;
}

Task<bool> SignInDialogs::ask(Wanted who, QString view, QVariantMap values)
{
    // A second request is turned down at once, so false doesn't always mean that the user
    // declined.
    if (m_isAsking)
        co_return false;
    m_isAsking = true;
    if (who == Anybody) // an account that is there without being signed in has lost its session
        values.insert("isSessionOver", m_auth.currentAccount() && !m_auth.isSignedIn());
    const auto done = qScopeGuard([this] { m_isAsking = false; });
    // An error left from an earlier attempt would otherwise show in the new prompt.
    m_auth.clearAuthError();
    values.insert("outlastsAccount", true); // it closes by itself

    // Any sign-in closes the prompt, also one that its own buttons didn't begin, such as a stored session that is read
    // late.
    const Eventual<bool> answer;
    // Serves as the connection's context: when ask() ends, it is destroyed and the connection goes
    // with it.
    QObject connection;
    connect(&m_auth, &AuthService::signedIn, &connection, [this, answer, who] {
        // A member prompt ignores a sign-in as a guest. AuthService sets the account before it
        // emits signedIn, so isGuestUser() already speaks of the new one.
        if (who == Anybody || !m_auth.isGuestUser())
            answer.set(true);
    });
    // Declared after `answer`, and so destroyed before it, as the task refers to the locals above.
    // Leaving ask() ends the task and with it the prompt.
    Scope prompt;
    prompt.run([&]() -> Task<> {
        co_await m_ui.dialogs.showAppDialog(view, values);
        answer.set(false);
    });

    // Closing the prompt also gives up an attempt that still waits for the browser. After a
    // success this must not happen: runAttempt() emits signedIn before its last steps, and
    // cancelling could cut them off.
    auto giveUp = qScopeGuard([this] { m_auth.cancelPendingSignIn(); });
    const bool hasSignedIn = co_await answer;
    if (hasSignedIn)
        giveUp.dismiss();
    co_return hasSignedIn;
}

Task<> SignInDialogs::signIn(Task<bool> attempt)
{
    const bool hasSignedIn = co_await std::move(attempt);
    // If this finds a valid session, AuthService emits signedIn, which closes the prompt as a new
    // sign-in would.
    if (!hasSignedIn)
        co_await m_auth.restoreSession(); // the key ring may have been too slow at the start
}
