// Asks for the token of the first room in the list before the user taps it, so that he can enter faster.
#pragma once

#include "account/AuthService.h"
#include "browse/RoomDirectory.h"
#include "entry/SavedProfiles.h"
#include "room/RoomTokens.h"

class JoinTokenPrefetch : public QObject
{
    Q_OBJECT

public:
    JoinTokenPrefetch(RoomDirectory &directory, SavedProfiles &profiles, AuthService &auth, RoomTokens &tokens,
                      QObject *parent = nullptr);

private:
    Task<> prefetch(qint64 roomNumber);

    SavedProfiles &m_profiles;
    AuthService &m_auth;
    RoomTokens &m_tokens;
    std::optional<StoredAccount> m_account;
    Scope m_prefetching;
};
