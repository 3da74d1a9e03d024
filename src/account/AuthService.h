// Knows whether somebody is signed in and who it is, and signs him in and out.
#pragma once

#include "base/AppWide.h"
#include "base/Clock.h"
#include "services/SecureSessionStore.h"

// How an attempt to sign in ended.
struct SignInResult {
    std::optional<StoredAccount> account = {}; // set when it succeeded; its session is already saved
    QString message = {};                      // else the sentence to show; empty when the user cancelled
};

class AuthService : public QObject, public AppWide<AuthService>
{
    Q_OBJECT
    QML_ELEMENT
    QML_SINGLETON
    Q_PROPERTY(bool isBusy READ isBusy NOTIFY changed)
    Q_PROPERTY(QString lastError READ lastError NOTIFY changed)

public:
    AuthService(Clock &clock, SecureSessionStore &sessionStore, QObject *parent = nullptr);

    SecureSessionStore &sessionStore() const { return m_sessionStore; }
    const std::optional<StoredAccount> &currentAccount() const { return m_currentAccount; }
    bool isSignedIn() const { return m_isSignedIn; }
    bool isGuestUser() const { return m_currentAccount && m_currentAccount->isGuest(); }
    bool isBusy() const { return m_isBusy; } // a sign-in or sign-out is running
    QString lastError() const { return m_lastError; }

    // Restores the stored session when the program starts. Runs once; later callers wait for the first.
    Task<> initializeAuth();
    // Looks at the stored session again. It may have run out since, or the key ring may have been unlocked.
    Task<> restoreSession();
    // Called when the program has learned what time it is: a session that seemed to have run out may still hold.
    void lookAgainAtExpiry();

    // Runs one attempt to sign in, and cancels any earlier one. Returns whether the user is now signed in.
    Task<bool> signIn(Task<SignInResult> attempt);
    void cancelPendingSignIn();

    // Called when the running attempt has probably failed. The user is shown this message and can try again, but the
    // attempt still goes on.
    void offerAnotherTry(const QString &message);
    Q_INVOKABLE void clearAuthError();

    // Stores the session of a new sign-in for the next starts, too. Without a key ring it lasts only until the program
    // ends.
    void keepSession(const QString &token, qint64 expiresAt, const StoredAccount &account);

    // When this fails, `lastError` tells why, and the user is still signed in.
    Task<> signOutUser();

Q_SIGNALS:
    void changed();
    // Comes before all others, so that nobody who hears those finds the former account's things. The account may also be
    // the same as before.
    void accountChanged();
    void signedIn(); // by a new sign-in, or by a stored session
    void signedOut();
    void sessionEnded(); // by the service. The account stays the present one until somebody signs in or out
    void attemptEnded(); // successfully or not; the user may still be looking at his browser
    void sessionNotKept(); // the session couldn't be stored, so it ends with the program
    void sessionLockedAway(); // at the start: a session is stored, but the user hasn't unlocked his key ring

private:
    Task<> restore(int tries,
                   std::optional<Clock::Duration> limit = {}); // as SecureSessionStore::waitForValidSession()
    Task<> runAttempt(Task<SignInResult> attempt, Eventual<bool> answer);

    Clock &m_clock;
    SecureSessionStore &m_sessionStore;
    std::optional<StoredAccount> m_currentAccount;
    bool m_isSignedIn = false;
    bool m_isBusy = false;
    QString m_lastError;

    bool m_isStarted = false;
    Eventual<> m_initialized;
    Clock::Timer m_patience; // how long the start waits for the key ring
    Eventual<bool> m_answer; // the result of the running attempt
    Scope m_attempt;
    Scope m_keeping;
    Turns m_signingOut;
    Scope m_restoring;
};
