/*
 * Sends the reports about a finished stay side by side, and lets the end of one send() depend on
 * those before it. Each report is a coroutine with its own copy of the RoomLeave, and skips itself
 * when it has nothing to tell. The two that concern others in the room are also bounded by the
 * caller's patience.
 */
#include "LeaveReports.h"

#include "base/Json.h"
#include "base/Together.h"

using namespace std::chrono_literals;

QString tokenIdFromRoomToken(const QString &token)
{
    const QJsonObject payload = decodeJwtPayload(token);
    // The choice depends on whether the key exists: an empty `jti` isn't replaced by `token_id`. A
    // value that isn't a string gives an empty text.
    return payload.value(payload.contains("jti") ? "jti" : "token_id").toString().trimmed();
}

// Drops the result of within(), so that a report that ran out of time ends like a finished one and
// fits into the list of plain tasks.
static Task<> bounded(Clock &clock, Clock::Duration limit, Task<> report)
{
    co_await within(clock, limit, std::move(report));
}

Task<> LeaveReports::send(RoomLeave leave, Clock::Duration patience)
{
    // The exchange must come before the first co_await. When a second stay ends while the first
    // still reports, its send() finds the first one's Eventual here and waits for it below. The
    // constructor sets the initial one, so the first send() doesn't wait forever.
    const Eventual<> earlier = std::exchange(m_allSent, Eventual<>());
    // Kept here because a later send() replaces the member, and this one must set its own.
    const Eventual<> allSent = m_allSent;
    std::vector<Task<>> reports;
    reports.push_back(bounded(m_clock, patience, releaseFloorSlot(leave)));
    reports.push_back(bounded(m_clock, patience, reportRoomExit(leave)));
    reports.push_back(updateRegisteredNameStats(leave, "talk", leave.talkSeconds));
    reports.push_back(updateRegisteredNameStats(leave, "duration", leave.roomSeconds));
    reports.push_back(reportUserStats(leave));
    co_await together(std::move(reports));
    // Awaited only now, so that slow reports of an earlier stay don't delay these.
    co_await earlier;
    allSent.set();
}

Task<> LeaveReports::releaseFloorSlot(RoomLeave leave)
{
    const HttpHeaders credential{{"X-LiveKit-Token", leave.roomToken.toUtf8()}};
    if (!leave.floorRelease.isEmpty())
        co_await m_api.getJson(leave.floorRelease, credential, 3s, ServiceApi::once);
}

Task<> LeaveReports::reportRoomExit(RoomLeave leave)
{
    QJsonObject report{{"session_token", leave.join.sessionToken},
                       {"room_number", QString::number(leave.join.roomNumber)}};
    if (const QString tokenId = tokenIdFromRoomToken(leave.entryToken); !tokenId.isEmpty())
        report.insert("token_id", tokenId);
    co_await m_api.postJson(leave.exitReport, report, 5s);
}

// The service keeps statistics for registered names. This adds to those of the name that the user had in the room.
Task<> LeaveReports::updateRegisteredNameStats(RoomLeave leave, QString action, qint64 value)
{
    if (leave.join.displayName.isEmpty() || value <= 0)
        co_return;
    const QJsonObject report{{"session_token", leave.join.sessionToken},
                             {"display_name", encodeB64Text(leave.join.displayName)},
                             {"action", action},
                             {"value", value}};
    co_await m_api.postJson(m_api.addresses().fixedApiUrl("update_registered_name_stats"), report, 10s,
                            ServiceApi::once);
}

Task<> LeaveReports::reportUserStats(RoomLeave leave)
{
    // One positive time is enough: with 0, 40 and 0 seconds the report is sent, zeros included.
    if (leave.talkSeconds + leave.roomSeconds + leave.cameraSeconds <= 0)
        co_return;
    const QJsonObject report{{"session_token", leave.join.sessionToken},
                             {"talk_time_seconds", leave.talkSeconds},
                             {"room_time_seconds", leave.roomSeconds},
                             {"camera_time_seconds", leave.cameraSeconds},
                             {"room_number", leave.join.roomNumber}};
    // Sent once only: after a lost answer, a repeated report would count the time twice.
    co_await m_api.postJson(leave.timeReport, report, ServiceApi::defaultLimit, ServiceApi::once);
}
