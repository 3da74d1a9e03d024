/*
 * Gets room tokens from the service and keeps at most one that was fetched in advance. A request
 * first tries that one and hands it out once, if room, name and session all match and it is
 * younger than 90 seconds; otherwise it posts the device's identifiers to the service. Prefetching
 * uses the same request but bypasses the stored token, and discards its result when
 * forgetPrefetched() has run meanwhile.
 */
#include "RoomTokens.h"

#include "base/Json.h"

using namespace std::chrono_literals;

RoomTokens::RoomTokens(Clock &clock, ServiceApi &api, const Translations &texts, ThisDevice &device)
    : m_clock(clock), m_api(api), m_texts(texts), m_device(device)
{}

Task<RoomTokenResult> RoomTokens::requestRoomToken(QString displayName, qint64 roomNumber, QString sessionToken,
                                                   Options options)
{
    if (!(options & BypassPrefetched) && m_prefetched && m_prefetched->roomNumber == roomNumber &&
        m_prefetched->displayName == displayName && m_prefetched->sessionToken == sessionToken &&
        m_clock.elapsed() - m_prefetched->result.askedAt < 90s)
        co_return std::exchange(m_prefetched, std::nullopt)->result;

    const QString deviceId = co_await m_device.getOrCreatePrefsDeviceId();
    Task<DeviceIdentity> reading =
        options & WaitForStableIdentity ? m_device.waitForDeviceIdentity() : m_device.readDeviceIdentity();
    const DeviceIdentity identity = co_await std::move(reading);
    const QJsonObject body = {
        {"session_token", sessionToken},
        {"room_number", roomNumber},
        {"display_name", encodeB64Text(displayName)},
        {"device_id", deviceId},
        {"app_version", ServiceApi::appVersion()},
        {"persistent_id", identity.hardwareId},
        {"app_uuid", identity.installationUuid},
        {"platform", ServiceApi::platform},
    };
    // Taken before the request, so the wait counts towards the token's age: if the answer takes 10
    // seconds, the token can be handed out for 80 more.
    const auto askedAt = m_clock.elapsed();
    const ApiReply reply = co_await m_api.postJson(m_api.addresses().fixedApiUrl("generate_token"), body);
    RoomTokenResult result = readRoomTokenReply(reply, m_texts);
    result.askedAt = askedAt;
    // A token fetched in advance doesn't mean that the user has returned, so it leaves the room
    // blocked for prefetching.
    if (result.success && !(options & BypassPrefetched))
        m_putOutOf.remove(roomNumber);
    co_return result;
}

void RoomTokens::forgetPrefetched()
{
    m_prefetched.reset();
    // A prefetch under way holds a copy of this and sees it set; the replacement starts unset for
    // later ones.
    m_isForgotten.set();
    m_isForgotten = {};
}

Task<> RoomTokens::prefetchJoinToken(QString displayName, qint64 roomNumber, QString sessionToken)
{
    if (displayName.isEmpty() || m_putOutOf.contains(roomNumber))
        co_return;
    const auto isForgotten = m_isForgotten;
    try {
        const auto result = co_await requestRoomToken(displayName, roomNumber, sessionToken, BypassPrefetched);
        if (result.success && !isForgotten.isSet())
            m_prefetched = {result, displayName, roomNumber, sessionToken};
    } catch (const FailureError &) {
        // Entering the room will request its own token.
    }
}
