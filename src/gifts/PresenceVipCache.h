// The top supporters, whose coming and going is announced with a banner in every room. There is
// one list for the whole run.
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

    // Finds nobody where gifts are switched off.
    Task<std::optional<SupporterPresence>> findSupporterPresence(qint64 userId, QString name) override;

    // Asks the service when the list is empty or older than 12 minutes, but at most once a minute. The caller waits for
    // the answer for at most two seconds; after that the known list must do.
    Task<> refreshVipPresenceIfStale();

private:
    Task<> refreshPresenceVipMap();
    bool isOn() const { return m_wallet.areGiftsEnabledInRoom(m_room.roomNumber()); }
    void offerRows();

    const GiftNeeds m_needs;
    GiftWallet &m_wallet;
    RoomController &m_room;

    QHash<qint64, SupporterPresence> m_supporters; // by the service's number of the user
    std::optional<Clock::Duration> m_loadedAt;
    std::optional<Clock::Duration> m_askedAt;
    Eventual<> m_waited; // set when the answer has come, or after two seconds
    Clock::Timer m_patience;
    Scope m_refresh;
    Scope m_flows;
};
