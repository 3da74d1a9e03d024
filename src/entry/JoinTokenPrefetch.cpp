#include "JoinTokenPrefetch.h"

#include "base/DisplayName.h"

JoinTokenPrefetch::JoinTokenPrefetch(RoomDirectory &directory, SavedProfiles &profiles, AuthService &auth,
                                     RoomTokens &tokens, QObject *parent)
    : QObject(parent), m_profiles(profiles), m_auth(auth), m_tokens(tokens)
{
    connect(&directory, &RoomDirectory::refreshed, this,
            [this](const RoomSummary &firstRoom) { m_prefetching.restart(prefetch(firstRoom.roomNumber)); });

    // A token is valid only for the account that it was given to.
    connect(&auth, &AuthService::changed, this, [this] {
        const auto previous = std::exchange(m_account, m_auth.currentAccount());
        if (!previous || previous == m_account)
            return;
        m_prefetching.end();
        m_tokens.forgetPrefetched();
    });
}

Task<> JoinTokenPrefetch::prefetch(qint64 roomNumber)
{
    co_await m_auth.initializeAuth();
    if (!m_auth.isSignedIn())
        co_return; // the next line would make a locked key ring ask for its password each time
    const QString sessionToken = co_await m_auth.sessionStore().readSessionToken();
    const QString name = normalizeDisplayName(m_profiles.lastIdentity().name);
    if (!name.isEmpty() && !sessionToken.isEmpty())
        co_await m_tokens.prefetchJoinToken(name, roomNumber, sessionToken);
}
