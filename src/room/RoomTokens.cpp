#include "RoomTokens.h"

#include "base/Json.h"

#include <QCoreApplication>

using namespace std::chrono_literals;

static QJsonObject requestBody(const QString &displayName, qint64 roomNumber, const QString &sessionToken,
                               const RoomTokens::Device &device)
{
    return {
        {"session_token", sessionToken},
        {"room_number", roomNumber},
        {"display_name", encodeB64Text(displayName)},
        {"device_id", device.deviceId},
        {"app_version", QCoreApplication::applicationVersion()},
        {"persistent_id", device.persistentId},
        {"app_uuid", device.appUuid},
        {"platform", "windows"},
    };
}

RoomTokens::RoomTokens(Clock &clock, ServiceApi &api, const Translations &texts, ReadDevice readDevice)
    : m_clock(clock), m_api(api), m_texts(texts), m_readDevice(std::move(readDevice))
{
}

Task<RoomTokenResult> RoomTokens::requestRoomToken(QString displayName, qint64 roomNumber, QString sessionToken,
                                                   Options options)
{
    if (!(options & BypassPrefetched) && m_prefetched && m_prefetched->roomNumber == roomNumber
        && m_prefetched->displayName == displayName && m_prefetched->sessionToken == sessionToken
        && m_clock.elapsed() - m_prefetched->at < 90s)
        co_return std::exchange(m_prefetched, std::nullopt)->result;

    const Device device = co_await m_readDevice(options & WaitForStableIdentity);
    const QJsonObject body = requestBody(displayName, roomNumber, sessionToken, device);
    const ApiReply reply = co_await m_api.postJson(m_api.addresses().fixedApiUrl("generate_token"), body);
    co_return readRoomTokenReply(reply, m_texts);
}

Task<> RoomTokens::prefetchJoinToken(QString displayName, qint64 roomNumber, QString sessionToken)
{
    if (displayName.isEmpty())
        co_return;
    try {
        const auto result = co_await requestRoomToken(displayName, roomNumber, sessionToken, BypassPrefetched);
        if (result.success)
            m_prefetched = {result, displayName, roomNumber, sessionToken, m_clock.elapsed()};
    } catch (const FailureError &) {
        // Then the join asks for itself.
    }
}
