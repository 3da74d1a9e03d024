/*
 * Keeps the state of the sign-in: it restores a stored session, runs one sign-in attempt at a time
 * and signs out. The fields are set first and notify() follows, so receivers read a finished
 * state.
 */
#include "AuthService.h"

#include "base/FailureTexts.h"

using namespace std::chrono_literals;

AuthService::AuthService(Clock &clock, SecureSessionStore &sessionStore, QObject *parent)
    : QObject(parent), m_clock(clock), m_sessionStore(sessionStore)
{
}

void AuthService::notify()
{
    Q_EMIT changed();
    // This is emitted at each notify() while somebody is signed in, not just at the moment of
    // signing in, so receivers must bear repeats.
    if (m_isSignedIn)
        Q_EMIT signedIn();
}

Task<> AuthService::initializeAuth()
{
    // The first caller starts the work in m_restoring; later ones only wait for the same
    // m_initialized.
    if (!std::exchange(m_isStarted, true)) {
        m_restoring.run([this]() -> Task<> {
            // The 15 seconds cover the wait for the session and the loading of the account
            // together. After a timeout the waiting callers are released all the same.
            if (!co_await within(m_clock, 15s, restore(8, 4s)))
                m_lastError = "Auth initialization timed out";
            notify();
            m_initialized.set();
        });
    }
    co_await m_initialized;
}

Task<> AuthService::restoreSession()
{
    co_await restore(30, 20s);
    notify();
}

Task<> AuthService::restore(int tries, Clock::Duration limit)
{
    const bool isValid = co_await m_sessionStore.waitForValidSession(tries, limit);
    if (isValid) {
        m_currentAccount = co_await m_sessionStore.loadSavedGoogleAccount();
        m_lastError.clear();
    }
    // Set last, so that the account is already loaded when the user counts as signed in.
    m_isSignedIn = isValid;
}

Task<bool> AuthService::signIn(Task<SignInResult> attempt)
{
    // Must come first: m_attempt and m_answer still belong to the earlier attempt, whose caller
    // gets false.
    cancelPendingSignIn();
    m_isBusy = true;
    m_lastError.clear();
    notify();

    const Eventual<bool> answer;
    m_answer = answer;
    m_attempt.run(runAttempt(std::move(attempt), answer));
    co_return co_await answer;
}

Task<> AuthService::runAttempt(Task<SignInResult> attempt, Eventual<bool> answer)
{
    SignInResult result;
    try {
        result = co_await std::move(attempt);
    } catch (const std::exception &error) {
        // The result has no account then, so the code below treats it as a failed sign-in.
        qWarning("AuthService: %s", error.what());
        result.message = "فشل تسجيل الدخول";
    }
    if (result.account) {
        m_currentAccount = result.account;
        m_isSignedIn = true;
    } else {
        m_lastError = result.message;
    }
    m_isBusy = false;
    notify();
    answer.set(result.account.has_value());
}

void AuthService::cancelPendingSignIn()
{
    if (!m_attempt.isRunning())
        return;
    m_attempt.end();
    m_isBusy = false;
    notify();
    // The ended attempt can't answer any more, and its caller would wait for ever.
    m_answer.set(false);
}

void AuthService::clearAuthError()
{
    m_lastError.clear();
    notify();
}

Task<> AuthService::signOutUser()
{
    cancelPendingSignIn();
    m_isBusy = true;
    notify();
    try {
        // The account is dropped only after this succeeds. When it fails, the user stays signed in
        // and sees the error.
        co_await m_sessionStore.clearSession();
        m_currentAccount.reset();
        m_isSignedIn = false;
    } catch (const FailureError &error) {
        m_lastError = describeLoadError(error.failure);
    }
    m_isBusy = false;
    notify();
}
