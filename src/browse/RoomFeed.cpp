/*
 * Requests one page of rooms, optionally for a search text, and turns each kind of failure into a
 * FailureError.
 */
#include "RoomFeed.h"

using namespace std::chrono_literals;

Task<RoomListPage> RoomFeed::fetchRoomsListPage(int page, int limit, QString search)
{
    // The service wants to be told the time in `_ts`.
    QJsonObject body{{"page", page}, {"limit", limit}, {"_ts", m_clock.msSinceEpoch()}};
    // A search of nothing but spaces is left out of the request.
    if (const QString text = search.trimmed(); !text.isEmpty())
        body.insert("search", text);
    const ApiReply reply = co_await m_api.postJson(m_api.addresses().fixedApiUrl("get_rooms_list"), body, 45s);
    if (reply.failure)
        throw FailureError(*reply.failure);
    // The request itself went through here, but the reply doesn't report success.
    if (!reply.isSuccess())
        throw FailureError({.kind = Failure::Server, .status = 200, .code = "http_error"});
    co_return readRoomListPage(reply.json);
}
