#include "RoomRecords.h"

#include "base/Json.h"

Task<std::optional<QJsonValue>> RoomRecords::section(QString name) const
{
    const ApiReply reply = co_await m_calls.postGetAdminDashboard();
    co_return reply.isSuccess() ? std::optional(reply.json[name]) : std::nullopt;
}

Task<std::optional<QList<MuteRecord>>> RoomRecords::mutes() const
{
    const auto mutes = co_await section("mutes");
    co_return mutes ? readMuteRecords(m_texts, *mutes) : std::nullopt;
}

Task<std::optional<QList<BanRecord>>> RoomRecords::bans(BanKind kind) const
{
    const auto bans = co_await section("bans");
    co_return bans ? readBanRecords(m_texts, *bans, kind) : std::nullopt;
}

Task<std::optional<QList<RoomMember>>> RoomRecords::members() const
{
    const auto members = co_await section("members");
    co_return members ? readRoomMembers(*members) : std::nullopt;
}

Task<std::optional<QString>> RoomRecords::networkOf(qint64 userId) const
{
    const int latestVisits = 100; // the person was in the room a moment ago
    const ApiReply reply = co_await m_calls.postGetActivityLog(0, latestVisits);
    const QJsonArray visits = reply.json["logs"].toArray();
    for (const auto &visit : visits) {
        const OnlineUser user = readOnlineUser(m_texts, visit.toObject());
        if (userId > 0 && user.userId == userId && isRealCode(user.ipCode))
            co_return user.ipCode;
    }
    co_return std::nullopt;
}
