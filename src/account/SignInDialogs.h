// The two prompts to sign in, and what their buttons do. It offers the doors
//     "sign_in"        focus: false when the user hasn't asked for it, so that the keyboard stays where it is
//     "guest_sign_in"  feature: a GuestSignInFeature's name ("sendGift"); accent: the colour of the room, if in one
#pragma once

#include "account/SignInPrompts.h"
#include "account/SignInService.h"
#include "base/AppWide.h"
#include "base/Enumerations.h"
#include "ui/Ui.h"

class SignInDialogs : public QObject, public SignInPrompts, public AppWide<SignInDialogs>
{
    Q_OBJECT
    QML_ELEMENT
    QML_SINGLETON

public:
    SignInDialogs(const Ui &ui, AuthService &auth, SignInService &signIn, QObject *parent = nullptr);

    Task<bool> ensureSignedIn(std::optional<RoomSummary> target = {}) override;
    Task<bool> showSignInPrompt(std::optional<RoomSummary> target = {}) override;

    // Tells a guest what he needs an account for. Returns whether he has signed in with one.
    Task<bool> showGuestSignInPrompt(GuestSignInFeature feature, QColor accent = {});

    // Called by the prompts' buttons
    Q_INVOKABLE void startGoogleSignIn() { m_signingIn.restart(signIn(m_signIn.startGoogleSignIn())); }
    Q_INVOKABLE void startAppleSignIn() { m_signingIn.restart(signIn(m_signIn.startAppleSignIn())); }

Q_SIGNALS:
    // Who may be in a room as a guest, or with a session that is over, has signed in, and can come back into it.
    void signedInAnew();

private:
    Task<bool> isStillSignedIn();
    Task<> signInAnew(QVariantMap values);
    enum Wanted { Anybody, Member };
    Task<bool> ask(Wanted who, QString view, QVariantMap values);
    Task<> signIn(Task<bool> attempt);

    const Ui &m_ui;
    AuthService &m_auth;
    SignInService &m_signIn;
    bool m_isAsking = false;
    Scope m_signingIn;
    Scope m_flows;
};
