// Questions to the service about a room's stage. A copy still reaches that room's servers after the user has left it.
#pragma once

#include "room/FloorState.h"
#include "services/ServiceApi.h"

class FloorCalls
{
public:
    FloorCalls(ServiceApi &api, const QString &roomToken)
        : m_api(api), m_addresses(api.addresses()), m_roomToken(roomToken.toUtf8())
    {}

    // Only once and for three seconds: the program asks for the present state again and again. What staff do must not
    // happen twice either, and is worth a longer wait.
    Task<ApiReply> ask(const QString &action, const AddressPairs &parameters = {},
                       Clock::Duration limit = std::chrono::seconds(3)) const
    {
        return m_api.getJson(m_addresses.floorActionUrl(action, parameters), {{"X-LiveKit-Token", m_roomToken}}, limit,
                             ServiceApi::once);
    }

    // Nothing when the service has refused, or its answer didn't arrive or can't be read.
    static std::optional<FloorState> stateIn(const ApiReply &reply);

private:
    ServiceApi &m_api;
    ServiceAddresses m_addresses;
    QByteArray m_roomToken;
};
