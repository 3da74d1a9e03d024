#include "ProfileService.h"

#include "base/Json.h"

using namespace std::chrono_literals;

// `editKey` is known where the service has said that this name is the user's own. It may leave out whose profile it is.
// Accounts are compared by number when one of them has no Google account, as with those who sign in with Apple.
static bool isOwnProfile(const QJsonObject &profile, const StoredAccount &account, const QString &editKey)
{
    if (const QString key = profile["ALK"].toString(); !key.isEmpty() && !editKey.isEmpty())
        return key == editKey;
    const QString googleId = profile["google_id"].toString();
    if (!googleId.isEmpty() && !account.googleId.isEmpty())
        return googleId == account.googleId;
    const qint64 id = profile["id"].toInteger();
    return id > 0 ? id == account.id : !editKey.isEmpty();
}

void ProfileService::clear()
{
    ++m_changes;
    m_profiles.clear();
    m_galleries.clear();
}

Task<std::optional<UserProfile>> ProfileService::fetchRegisteredProfile(QString name, Age age, QString editKey)
{
    name = name.trimmed();
    if (name.isEmpty())
        co_return std::nullopt;
    const auto kept = m_profiles.find(name);
    const Clock::Duration now = m_clock.elapsed();
    const bool isHurrying = m_askedAt && now - *m_askedAt < 500ms; // he looks at many profiles: older answers do
    if (age == Recent && kept && (isHurrying || now - kept->at < 30s))
        co_return kept->value;
    m_askedAt = now;
    const int changes = m_changes;
    try {
        const std::optional<UserProfile> profile = co_await askForProfile(name, editKey);
        if (profile && changes == m_changes)
            m_profiles.put({name, *profile, m_clock.elapsed()});
        co_return profile;
    } catch (const FailureError &) {
        if (age == Newest || !kept)
            throw;
    }
    co_return kept->value;
}

Task<std::optional<UserProfile>> ProfileService::askForProfile(QString name, QString editKey)
{
    const QJsonObject body{{"display_name", encodeB64Text(name)}, {"increment_views", false}};
    // His own profile is read before it is saved, which must work with a slow service, too.
    const Clock::Duration limit = editKey.isEmpty() ? 10s : ServiceApi::defaultLimit;
    const ApiReply reply =
        co_await m_api.postJson(m_api.addresses().fixedApiUrl("get_registered_name"), body, limit, ServiceApi::once);
    if (reply.failure && reply.failure->kind != Failure::Refused && reply.failure->kind != Failure::NotFound)
        throw FailureError(*reply.failure);
    if (!reply.isSuccess() || !reply.json["data"].isObject())
        co_return std::nullopt;

    const QJsonObject data = reply.json["data"].toObject();
    UserProfile profile = readUserProfile(data);
    // The service sends the key that edits a profile to everybody who asks. The program keeps only the user's own.
    const auto account = co_await m_sessionStore.loadSavedAccount();
    if (account && isOwnProfile(data, *account, editKey))
        profile.own = data;
    co_return profile;
}

Task<QList<ProfileGalleryImage>> ProfileService::fetchProfileGallery(QString name, Age age)
{
    name = name.trimmed();
    if (name.isEmpty())
        co_return QList<ProfileGalleryImage>();
    const auto kept = m_galleries.find(name);
    if (age == Recent && kept && m_clock.elapsed() - kept->at < 30s)
        co_return kept->value;
    const int changes = m_changes;
    try {
        const QList<ProfileGalleryImage> images = co_await askForGallery(name);
        if (changes == m_changes)
            m_galleries.put({name, images, m_clock.elapsed()});
        co_return images;
    } catch (const FailureError &) {
        if (age == Newest || !kept)
            throw;
    }
    co_return kept->value;
}

Task<QList<ProfileGalleryImage>> ProfileService::askForGallery(QString name)
{
    const AddressPairs whose{{"user_name", name}};
    const QString address = withQuery(m_api.addresses().fixedApiUrl("get_profile_gallery"), whose);
    const HttpHeaders usual;
    const ApiReply reply = co_await m_api.getJson(address, usual, 12s, ServiceApi::once);
    if (!reply.isSuccess() || !isListOrAbsent(reply.json["images"]))
        throw FailureError(reply.failure.value_or(Failure{.kind = Failure::Unreadable}));
    co_return readProfileGallery(m_api.addresses(), reply.json["images"]);
}
