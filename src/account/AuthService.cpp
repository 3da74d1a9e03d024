#include "AuthService.h"

#include "base/FailureTexts.h"

using namespace std::chrono_literals;

static constexpr int triesAtStart = 8, triesLater = 30; // to read from a key ring that fails

AuthService::AuthService(Clock &clock, SecureSessionStore &sessionStore, QObject *parent)
    : QObject(parent), m_clock(clock), m_sessionStore(sessionStore)
{
    sessionStore.onEnded = [this] {
        if (!std::exchange(m_isSignedIn, false))
            return;
        Q_EMIT accountChanged();
        Q_EMIT changed();
        Q_EMIT sessionEnded();
    };
}

Task<> AuthService::initializeAuth()
{
    if (!std::exchange(m_isStarted, true)) {
        m_patience = m_clock.after(15s, [this] {
            // Not translated, as hardly anybody sees it: prompts show no error before a try to sign in.
            m_lastError = "Auth initialization timed out";
            Q_EMIT changed();
            m_initialized.set();
        });
        // This goes on after the 15 seconds for which the start waits: a locked key ring answers only when the user has
        // typed his password.
        m_restoring.run([this]() -> Task<> {
            co_await restore(triesAtStart);
            m_patience.reset();
            m_initialized.set();
            if (m_sessionStore.isLockedAway())
                Q_EMIT sessionLockedAway();
        });
    }
    co_await m_initialized;
}

Task<> AuthService::restoreSession()
{
    co_await restore(triesLater, 20s);
}

void AuthService::lookAgainAtExpiry()
{
    if (!m_isSignedIn && m_sessionStore.isLoaded())
        m_restoring.run(restoreSession());
}

Task<> AuthService::restore(int tries, std::optional<Clock::Duration> limit)
{
    const bool isValid = co_await m_sessionStore.waitForValidSession(tries, limit);
    if (isValid)
        m_currentAccount = co_await m_sessionStore.loadSavedAccount();
    const bool isNewlySignedIn = isValid && !m_isSignedIn;
    m_isSignedIn = isValid;
    if (isNewlySignedIn) {
        m_lastError.clear();
        cancelPendingSignIn(); // the stored session has let him in
    }
    Q_EMIT accountChanged();
    Q_EMIT changed();
    if (isNewlySignedIn)
        Q_EMIT signedIn();
}

Task<bool> AuthService::signIn(Task<SignInResult> attempt)
{
    cancelPendingSignIn();
    m_isBusy = true;
    m_lastError.clear();
    Q_EMIT changed();

    const Eventual<bool> answer;
    m_answer = answer;
    m_attempt.run(runAttempt(std::move(attempt), answer));
    co_return co_await answer;
}

Task<> AuthService::runAttempt(Task<SignInResult> attempt, Eventual<bool> answer)
{
    {
        const auto turn = co_await m_signingOut.next(); // a sign-out that still runs would delete the new session
    }
    SignInResult result;
    try {
        result = co_await std::move(attempt);
    } catch (const std::exception &error) {
        qWarning("AuthService: %s", error.what());
        result.message = "فشل تسجيل الدخول"; // Agreed: Arabic in every language
    }
    if (result.account) {
        m_currentAccount = result.account;
        m_isSignedIn = true;
        m_lastError.clear();
        Q_EMIT accountChanged();
        Q_EMIT signedIn(); // first, so that a prompt closes before its buttons can be pressed again
    } else {
        m_lastError = result.message;
    }
    m_isBusy = false;
    Q_EMIT changed();
    Q_EMIT attemptEnded();
    answer.set(result.account.has_value());
}

void AuthService::cancelPendingSignIn()
{
    if (!m_attempt.isRunning())
        return;
    m_attempt.end();
    m_isBusy = false;
    Q_EMIT changed();
    m_answer.set(false);
}

void AuthService::offerAnotherTry(const QString &message)
{
    m_isBusy = false;
    m_lastError = message;
    Q_EMIT changed();
}

void AuthService::keepSession(const QString &token, qint64 expiresAt, const StoredAccount &account)
{
    m_keeping.run([this, isStored = m_sessionStore.saveSession(token, expiresAt, account)]() -> Task<> {
        const bool isKept = co_await isStored;
        if (!isKept)
            Q_EMIT sessionNotKept();
    });
}

void AuthService::clearAuthError()
{
    m_lastError.clear();
    Q_EMIT changed();
}

Task<> AuthService::signOutUser()
{
    cancelPendingSignIn();
    m_isBusy = true;
    Q_EMIT changed();
    const auto turn = co_await m_signingOut.next();
    try {
        co_await m_sessionStore.clearSession();
        m_currentAccount.reset();
        m_isSignedIn = false;
        Q_EMIT accountChanged();
        Q_EMIT signedOut();
    } catch (const FailureError &error) {
        m_lastError = describeLoadError(error.failure);
    }
    m_isBusy = m_attempt.isRunning();
    Q_EMIT changed();
}
