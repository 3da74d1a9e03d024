// The gifts that can be sent, and the rooms in which gifts are switched off. One catalog for the whole run.
#pragma once

#include "gifts/Gift.h"
#include "services/ServiceApi.h"

class GiftCatalog : public QObject
{
    Q_OBJECT

public:
    GiftCatalog(Clock &clock, ServiceApi &api) : m_clock(clock), m_api(api) {}

    const QList<GiftCatalogItem> &gifts() const { return m_content.gifts; }
    std::optional<GiftCatalogItem> findGiftById(qint64 id) const;

    bool isEnabled() const { return m_content.isEnabled; }
    bool isExcluded(qint64 roomNumber) const { return m_content.excludedRooms.contains(roomNumber); }

    // Asks the service for the catalog, unless a recent one is enough and the present one is younger than half an hour.
    // When the request fails, the present catalog stays.
    enum Age { Recent, Newest };
    Task<> fetchGiftCatalog(Age wanted = Recent);
    const std::optional<Failure> &failure() const { return m_failure; } // of the latest request

Q_SIGNALS:
    void changed();

private:
    struct Content {
        QList<GiftCatalogItem> gifts = {}; // in the service's order
        bool isEnabled = true; // true until the service says otherwise
        QList<qint64> excludedRooms = {};

        bool operator==(const Content &) const = default;
    };

    static Content read(const ApiReply &reply);

    Clock &m_clock;
    ServiceApi &m_api;
    Content m_content;
    std::optional<Clock::Duration> m_loadedAt;
    std::optional<Failure> m_failure;
    int m_asked = 0; // number of requests so far
    int m_latest = 0; // the request that `m_content` comes from: older answers are dropped
};
