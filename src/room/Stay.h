// Holds a feature's parts for one stay in a room. They are created with each RoomSession and deleted with it, so they
// need no reset. Outside of rooms they belong to an empty session. A part uses the session directly: it reads messages
// with session.messages().on(...), writes to session.chatLog(), and runs flows of its own.
//
//     Stay<Poll> m_poll{room, [this](RoomSession &session) { return std::make_unique<Poll>(m_needs, session); }};
//     m_poll->close();
#pragma once

#include "room/RoomController.h"

template <typename Parts>
class Stay
{
public:
    using Make = std::function<std::unique_ptr<Parts>(RoomSession &)>;

    // `changed` is called before the old parts are deleted, so that views can let go of them.
    Stay(RoomController &room, Make make, std::function<void()> changed = {})
        : m_room(room), m_make(std::move(make)), m_changed(std::move(changed)), m_parts(m_make(room.session()))
    {
        QObject::connect(&room, &RoomController::sessionChanged, &m_context, [this] {
            const auto previous = std::exchange(m_parts, m_make(m_room.session()));
            if (m_changed)
                m_changed();
        });
    }

    Parts *get() const { return m_parts.get(); }
    Parts *operator->() const { return m_parts.get(); }
    Parts &operator*() const { return *m_parts; }

private:
    RoomController &m_room;
    const Make m_make;
    const std::function<void()> m_changed;
    std::unique_ptr<Parts> m_parts;
    QObject m_context;
};
