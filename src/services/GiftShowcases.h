// Asks the service for showcases of gifts, and for what stands in them. Recent showcases are kept, so going back and
// forth between people needs no new request.
//
// Functions that only read throw a FailureError when that fails, or when they need a signed-in user and there is none.
#pragma once

#include "services/Change.h"
#include "services/SecureSessionStore.h"
#include "services/Showcase.h"

class GiftShowcases
{
public:
    GiftShowcases(Clock &clock, ServiceApi &api, SecureSessionStore &sessionStore)
        : m_clock(clock), m_api(api), m_sessionStore(sessionStore)
    {}

    // Whose showcase it is. Either the account's number or the identity is enough.
    struct Person {
        qint64 userId = 0;
        QString identity = {}; // his identity in a room
        QString displayName = {};
    };
    enum Age { Recent, Newest };
    Task<ShowcaseProfile> fetchGiftShowcase(Person person, Age age = Recent);

    // The user's own records. The category is "gifts", "gift_send", "gift_receive", "redemption" or "pending_redeem".
    Task<ShowcasePage<LedgerEntry>> fetchLedgerPage(QString category, int page);

    // The type is "followers", "likes", "following" or "liked".
    Task<ShowcasePage<ShowcaseUser>> fetchShowcaseSocialList(qint64 userId, QString type, int page);

    // "follow", "unfollow", "like", "unlike"; for the owner also "remove_follower" and "remove_like" of targetUserId.
    struct SocialAction {
        qint64 userId = 0; // whose showcase it is
        QString action = {};
        QString displayName = {}; // the user's own
        qint64 targetUserId = 0;
    };
    struct SocialResult {
        ChangeResult change;
        std::optional<ShowcaseSocial> social = {}; // the showcase after the action
    };
    Task<SocialResult> sendShowcaseSocialAction(SocialAction action);

    Task<ChangeResult> saveShowcasePrivacy(ShowcasePrivacy loaded, ShowcasePrivacy wanted);

    void invalidateShowcaseCache(qint64 userId);
    void clearCache() { m_cache.clear(); }

private:
    struct Kept {
        QString key;
        ShowcaseProfile profile;
        Clock::Duration storedAt;
    };

    Task<QString> tokenOfMember();
    Task<QJsonObject> get(QString call, AddressPairs parameters);
    // Sends a change that may reach the service twice. `holds` tells from a showcase whether it was made.
    using Holds = std::function<std::optional<bool>(const ShowcaseProfile &)>;
    Task<ChangeResult> change(QString call, QJsonObject body, qint64 showcase, Holds holds);

    Clock &m_clock;
    ServiceApi &m_api;
    SecureSessionStore &m_sessionStore;
    QList<Kept> m_cache; // the newest last
    std::optional<Clock::Duration> m_askedAt;
};
