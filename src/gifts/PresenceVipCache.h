// Those who give most, as the service names them to every room, so that all see at once when one comes or goes. One for
// the whole run.
#pragma once

#include "gifts/GiftNeeds.h"
#include "gifts/GiftWallet.h"
#include "room/RoomController.h"
#include "room/RoomFeature.h"

class PresenceVipCache : public QObject, public RoomFeature
{
    Q_OBJECT

public:
    PresenceVipCache(const GiftNeeds &needs, GiftWallet &wallet, RoomController &room);

    // Nobody where there are no gifts.
    Task<std::optional<SupporterPresence>> findSupporterPresence(qint64 userId, QString name) override;

    // Asks the service when what is here is old or empty, but once a minute at most. Nobody waits longer than two seconds
    // for its answer: what is known must do then.
    Task<> refreshVipPresenceIfStale();

private:
    struct LeaderboardRank {
        QString name = {}; // as names are compared
        SupporterPresence presence = {};
    };

    Task<> refreshPresenceVipMap();
    bool isOn() const { return m_wallet.areGiftsEnabledInRoom(m_room.roomNumber()); }
    void offerRows();

    const GiftNeeds m_needs;
    GiftWallet &m_wallet;
    RoomController &m_room;

    QHash<qint64, LeaderboardRank> m_ranks; // by user id
    std::optional<Clock::Duration> m_loadedAt;
    std::optional<Clock::Duration> m_askedAt;
    Eventual<> m_waited; // for the latest answer, long enough
    Clock::Timer m_patience;
    Scope m_refresh;
    Scope m_flows;
};
