// Signing in with Google or Apple, through the system's browser.
#pragma once

#include "account/AppleSignIn.h"
#include "account/AuthService.h"
#include "account/GoogleSignIn.h"
#include "platform/UrlLauncher.h"
#include "services/ServiceSettings.h"
#include "services/ThisDevice.h"

class SignInService
{
public:
    SignInService(Clock &clock, ServiceApi &api, UrlLauncher &launcher, ThisDevice &device, AuthService &auth,
                  const Translations &texts, const ServiceSettings &settings);

    // Each cancels an earlier attempt that is still waiting, and returns whether the user is signed in.
    Task<bool> startGoogleSignIn() { return m_auth.signIn(signIn(m_google)); }
    Task<bool> startAppleSignIn() { return m_auth.signIn(signIn(m_apple)); }

private:
    Task<SignInResult> signIn(IdentityProvider &provider);
    Task<IdentityProvider::Authorization> authorize(IdentityProvider &provider, LoopbackServer &server);
    Task<SignInResult> login(QJsonObject credentials, QString providerName);

    Clock &m_clock;
    ServiceApi &m_api;
    UrlLauncher &m_launcher;
    ThisDevice &m_device;
    AuthService &m_auth;
    const Translations &m_texts;
    GoogleSignIn m_google;
    AppleSignIn m_apple;
};
