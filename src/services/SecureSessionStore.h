// The session with the service: its token, its expiry, and whose it is.
//
// All of it is held in memory first and then stored, so that without a key ring the user stays signed in until the
// program ends.
#pragma once

#include "base/Clock.h"
#include "platform/Preferences.h"
#include "platform/SecureStorage.h"
#include "services/StoredAccount.h"

class SecureSessionStore
{
public:
    SecureSessionStore(Clock &clock, SecureStorage &storage, Preferences &preferences);

    // The token to send with a request; empty when there is no valid session.
    Task<QString> readSessionToken();
    Task<bool> hasValidStoredSession();

    // The same with patience, for the start, when the key ring may still be waking up: ends when it has answered,
    // after so many tries, or at the limit.
    Task<QString> waitForSessionToken(std::optional<Clock::Duration> limit = {}, int tries = 25);
    Task<bool> waitForValidSession(int tries, std::optional<Clock::Duration> limit = {});

    // Holds at once. `expiresAt` is in seconds since the epoch. Answers later whether the key ring has taken it: else
    // it ends with the program.
    Eventual<bool> saveSession(const QString &token, qint64 expiresAt, const StoredAccount &account);

    // Throws FailureError when an entry could not be deleted. Then the session goes on.
    Task<> clearSession();

    // The user has a session, but keeps the key ring locked that holds it.
    bool isLockedAway() const { return m_isLockedAway; }

    Task<std::optional<StoredAccount>> loadSavedGoogleAccount();

private:
    struct Session {
        QString token;
        qint64 expiresAt = 0;
    };

    bool isAhead(qint64 expiresAt) const { return m_clock.msSinceEpoch() / 1000 < expiresAt; }
    Task<std::optional<bool>> load();
    Task<bool> tryToLoad(int tries);
    Task<> store(Session session, StoredAccount account, Eventual<bool> isKept);
    void writeMirrors(qint64 expiresAt);

    Clock &m_clock;
    SecureStorage &m_storage;
    Preferences &m_preferences;

    std::optional<Session> m_session;
    std::optional<StoredAccount> m_account;
    bool m_isLockedAway = false;
    int m_generation = 0; // of the session: what was read before a change must not undo it
    Turns m_changes;      // of the key ring's entries
    Scope m_storing;
};
