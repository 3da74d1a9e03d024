/*
 * Keeps the service's gift list in memory and answers lookups by id from that copy. A fetch first
 * turns the whole reply into a new Content and only then replaces the present one, so a reply that
 * fails halfway leaves the old gifts in place. Fetches may overlap; each has a number, by which
 * late answers are told apart.
 */
#include "GiftCatalog.h"

#include "base/Json.h"

std::optional<GiftCatalogItem> GiftCatalog::findGiftById(qint64 id) const
{
    const auto gift =
        std::find_if(gifts().begin(), gifts().end(), [id](const GiftCatalogItem &each) { return each.id == id; });
    return gift == gifts().end() ? std::nullopt : std::optional(*gift);
}

Task<> GiftCatalog::fetchGiftCatalog(Age wanted)
{
    if (wanted == Recent && m_loadedAt && m_clock.elapsed() - *m_loadedAt <= std::chrono::minutes(30))
        co_return;
    const int request = ++m_asked;
    const ApiReply reply = co_await m_api.getJson(m_api.addresses().fixedApiUrl("gifts/catalog"));
    // With requests 1 and 2 under way, answer 2 sets m_latest to 2; answer 1 is then dropped, as 1
    // < 2.
    if (request < m_latest)
        co_return;
    m_latest = request;
    try {
        Content content = read(reply);
        m_failure.reset();
        m_loadedAt = m_clock.elapsed();
        if (content == m_content)
            co_return;
        m_content = std::move(content);
    } catch (const FailureError &error) {
        m_failure = error.failure;
    }
    Q_EMIT changed();
}

GiftCatalog::Content GiftCatalog::read(const ApiReply &reply)
{
    if (reply.failure)
        throw FailureError(*reply.failure);
    Content content{.isEnabled = reply.json["enabled"] != QJsonValue(false)};
    const QJsonArray rooms = reply.json["excluded_rooms"].toArray();
    for (const auto &room : rooms) {
        if (const qint64 number = room.isDouble() ? jsonInteger(room).value_or(0) : 0; number >= 1)
            content.excludedRooms << number;
    }
    // A switched-off catalog needs neither success nor a gift list, and it replaces the old gifts
    // with none.
    if (!content.isEnabled)
        return content;
    if (!reply.isSuccess())
        JsonRecord::refuse("success");
    const QJsonArray gifts = JsonRecord(reply.json).list("gifts");
    for (const auto &gift : gifts) {
        if (!gift.isObject())
            JsonRecord::refuse("gifts");
        content.gifts << readGift(JsonRecord(gift.toObject()));
    }
    return content;
}
