/*
 * Keeps the last good avatar list in memory with the time of its arrival. A fetch replaces both
 * only after a valid answer; a refresh first empties them and drops the shown pictures, then
 * fetches with force.
 */
#include "AvatarCatalog.h"

#include "base/Json.h"

using namespace std::chrono_literals;

AvatarCatalog::AvatarCatalog(Clock &clock, ServiceApi &api, Pictures &pictures)
    : m_clock(clock), m_api(api), m_pictures(pictures)
{}

Task<QStringList> AvatarCatalog::fetchAvatarCatalog(bool force)
{
    // m_fetchedAt is set only on success, so after a failed first fetch the next call asks again
    // at once.
    if (!force && m_fetchedAt && m_clock.elapsed() - *m_fetchedAt < 5min)
        co_return m_references;
    try {
        const HttpRequest request{.address = m_api.addresses().avatarList()};
        const HttpReply reply = co_await m_api.sendOnce(request, 10s);
        const QJsonValue json = decodeJson(reply.body);
        // The answer is checked before the list is cleared, so a malformed one leaves the old
        // references in place.
        if (reply.status == 200 && json["success"] == QJsonValue(true) && isListOrAbsent(json["avatars"])) {
            m_references.clear();
            for (const auto &avatar : json["avatars"].toArray())
                m_references << avatar.toVariant().toString();
            m_fetchedAt = m_clock.elapsed();
            m_api.addresses().addAvatarServers(m_references);
        }
    } catch (const FailureError &) {
        // The known list stays.
    }
    co_return m_references;
}

Task<QStringList> AvatarCatalog::refreshAvatarCatalog(QStringList shownReferences)
{
    m_references.clear();
    m_fetchedAt.reset();
    for (const QString &reference : shownReferences)
        m_pictures.drop(reference);
    co_return co_await fetchAvatarCatalog(true);
}
