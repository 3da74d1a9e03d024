#include "Floor.h"

using namespace std::chrono_literals;

Floor::Floor(RoomServices &services, RoomConnection &connection, RoomMessages &messages, LocalUser &user)
    : m_services(services), m_connection(connection), m_user(user)
{
    connect(&connection, &RoomConnection::connected, this, &Floor::begin);
    connect(&connection, &RoomConnection::reconnected, this, &Floor::refreshFloorState);
    messages.on("floor_state", [this](const RoomMessage &message) {
        applyFloorState(readFloorState(message.content.values()));
    });
}

int Floor::talkTimeFor(int role) const
{
    return role < 1 ? m_state.talkTimeVisitor : role == 1 ? m_state.talkTimeMember : m_state.talkTimeAdmin;
}

Task<std::optional<FloorState>> Floor::callFloorApi(QString action, AddressPairs parameters)
{
    const HttpHeaders credential{{"X-LiveKit-Token", m_connection.roomToken().toUtf8()}};
    const QString address = m_services.api.addresses().floorActionUrl(action, parameters);
    const ApiReply reply = co_await m_services.api.getJson(address, credential, 3s, 1);
    if (reply.failure)
        co_return std::nullopt;
    try {
        co_return readFloorState(reply.json);
    } catch (const FailureError &) {
        co_return std::nullopt;
    }
}

void Floor::begin()
{
    m_polling.run([this]() -> Task<> {
        // A place on the stage that an earlier stay has left behind.
        if (!m_user.join().keepsFloor())
            co_await within(m_services.clock, 2s, callFloorApi("release"));
        refreshFloorState();
    });
}

void Floor::refreshFloorState()
{
    m_polling.restart(poll());
}

Task<> Floor::poll()
{
    for (;;) {
        if (const auto state = co_await callFloorApi("status")) {
            m_connection.markLiveness();
            applyFloorState(*state);
        }
        co_await m_services.clock.sleep(2s);
    }
}

void Floor::applyFloorState(const FloorState &state)
{
    if (state == m_state)
        return;
    m_state = state;
    m_user.setFloorAdmin(state.isAdmin);
    Q_EMIT changed();
}
