/*
 * Looks users up in a list of supporters that is fetched from the service and kept in
 * m_supporters. findSupporterPresence() first awaits refreshVipPresenceIfStale(), which may start
 * a request in m_refresh, and then answers from whatever list is there. The wait ends through
 * m_waited, which the finished request sets, or a timer if that is sooner.
 */
#include "PresenceVipCache.h"

#include "base/Json.h"

using namespace std::chrono_literals;

namespace {

// Names are compared as people see them.
QString comparable(const QString &name)
{
    // " Ann  Lee " and "ann lee" become equal. A name of nothing but blanks becomes empty, which
    // findSupporterPresence() treats as no match.
    return name.simplified().toLower();
}

} // namespace

PresenceVipCache::PresenceVipCache(const GiftNeeds &needs, GiftWallet &wallet, RoomController &room)
    : m_needs(needs), m_wallet(wallet), m_room(room)
{
    offerRows();
    connect(&wallet, &GiftWallet::changed, this, &PresenceVipCache::offerRows);
    connect(&room, &RoomController::sessionChanged, this, [this] {
        offerRows();
        if (!m_room.session().isEmpty() && isOn())
            m_flows.run(refreshVipPresenceIfStale());
    });
}

// Where gifts are switched off, the arrival of a supporter is announced in a plain line.
void PresenceVipCache::offerRows()
{
    const QUrl view = isOn() ? QUrl("qrc:/qt/qml/Tavu/Gifts/VipPresenceBanner.qml") : QUrl();
    for (const char *kind : {"join_supporter", "leave_supporter"})
        m_needs.openers.offerRow(kind, view);
    m_needs.openers.update();
}

Task<std::optional<SupporterPresence>> PresenceVipCache::findSupporterPresence(qint64 userId, QString name)
{
    if (!isOn())
        co_return std::nullopt;
    co_await refreshVipPresenceIfStale();
    SupporterPresence supporter = m_supporters.value(userId);
    // Agreed: who enters under another name than the list has for him is announced like everybody else.
    if (comparable(supporter.name).isEmpty() || comparable(supporter.name) != comparable(name))
        co_return std::nullopt;
    supporter.name = name;
    co_return supporter;
}

Task<> PresenceVipCache::refreshVipPresenceIfStale()
{
    const Clock::Duration now = m_needs.clock.elapsed();
    // An empty list counts as stale even when it was just loaded, so only the one-minute limit
    // below holds back the next request.
    if (!m_supporters.isEmpty() && m_loadedAt && now - *m_loadedAt < 12min)
        co_return;
    // A caller within that minute starts nothing and shares the wait for the last request. After
    // it, the old m_waited was set long ago by its timer, so replacing it strands nobody.
    if (!m_askedAt || now - *m_askedAt >= 1min) {
        m_askedAt = now;
        m_waited = {};
        m_patience = m_needs.clock.after(2s, [this] { m_waited.set(); });
        m_refresh.restart(refreshPresenceVipMap());
    }
    co_await m_waited;
}

// When the request fails, the known supporters stay.
Task<> PresenceVipCache::refreshPresenceVipMap()
{
    const QString token = co_await m_needs.sessionStore.readSessionToken();
    AddressPairs query{{"limit", "20"}};
    if (!token.isEmpty())
        query.append({"session_token", token});
    const QString address = withQuery(m_needs.api.addresses().fixedApiUrl("gifts/presence-vip"), query);
    // One try: the next arrival after a minute asks again.
    const ApiReply reply = co_await m_needs.api.getJson(address, {}, ServiceApi::defaultLimit, ServiceApi::once);
    // A successful reply without "enabled" empties the list, too.
    if (reply.isSuccess()) {
        m_supporters.clear();
        m_loadedAt = m_needs.clock.elapsed();
        const QJsonArray entries =
            reply.json["enabled"] == QJsonValue(true) ? reply.json["entries"].toArray() : QJsonArray();
        for (const auto &entry : entries) {
            const QJsonObject json = entry.toObject();
            const qint64 userId = jsonInteger(json["user_id"]).value_or(0);
            if (userId > 0) {
                // Clamping before the cast keeps huge numbers from wrapping: tier 9 becomes 5, and
                // tier 0 becomes 1.
                m_supporters[userId] = {.name = jsonText(json["display_name"]),
                                        .tier = int(std::clamp<qint64>(jsonInteger(json["tier"]).value_or(5), 1, 5)),
                                        .rank =
                                            int(std::clamp<qint64>(jsonInteger(json["rank"]).value_or(0), 0, INT_MAX)),
                                        .period = jsonText(json["period"], "all")};
            }
        }
    }
    // Also reached after a failed request, so that callers needn't wait for the timer.
    m_waited.set();
}
