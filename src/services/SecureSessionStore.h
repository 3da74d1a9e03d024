// The session with the service: its token, its expiry, and whose it is.
//
// All of it is held in memory first and then stored, so that without a key ring the user stays signed in until the
// program ends.
#pragma once

#include "base/Clock.h"
#include "platform/HttpClient.h"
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

    // The same for the start of the program, when the key ring may not be ready yet. It is asked until it answers, but no
    // more than `tries` times, with growing pauses, and no longer than `limit`.
    Task<bool> waitForValidSession(int tries, std::optional<Clock::Duration> limit = {});
    Task<QString> waitForSessionToken(); // up to half a minute

    // The session is valid at once. `expiresAt` is in seconds since the epoch. The answer comes later and tells whether
    // the key ring has stored the session: if not, it is lost when the program ends.
    Eventual<bool> saveSession(const QString &token, qint64 expiresAt, const StoredAccount &account);

    // The service no longer accepts the session of this request. If that is still the present one, it is over, also for
    // the next starts.
    void endSessionOf(const HttpRequest &refused);
    std::function<void()> onEnded = [] {}; // told when that has happened

    // Throws FailureError when an entry could not be deleted. Then the session goes on.
    Task<> clearSession();

    bool isLoaded() const { return m_session.has_value(); } // a session is known, even if it has run out
    // There is a session, but the user hasn't unlocked the key ring that holds it.
    bool isLockedAway() const { return m_isLockedAway; }

    Task<std::optional<StoredAccount>> loadSavedAccount(); // whose session it is

private:
    struct Session {
        QString token;
        qint64 expiresAt = 0;
    };

    bool isAhead(qint64 expiresAt) const { return m_clock.msSinceEpoch() / 1000 < expiresAt; }
    Task<std::optional<bool>> load();
    Task<bool> tryToLoad(int tries);
    Task<> store(Session session, StoredAccount account, Eventual<bool> isKept);
    void writeMirrors(qint64 expiresAt); // into the preferences, which tell of a session while the key ring is locked

    Clock &m_clock;
    SecureStorage &m_storage;
    Preferences &m_preferences;

    std::optional<Session> m_session;
    std::optional<StoredAccount> m_account;
    bool m_isLockedAway = false;
    int m_generation = 0; // counts sessions: an answer of the key ring that was asked for before a change is dropped
    Turns m_changes; // one at a time writes the key ring's entries
    Scope m_storing;
};
