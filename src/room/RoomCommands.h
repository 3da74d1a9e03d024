// Commands of the room's staff to single members: mute, give and take the microphone, kick, ban.
#pragma once

#include "room/Mutes.h"
#include "room/RoomMessages.h"

class RoomCommands
{
public:
    RoomCommands(RoomMessages &messages, const LocalUser &user, const Mutes &mutes);

    // "MUTE_CHAT", "KICK" ..; all members hear of it, one is meant. `extras` go into the message as they are.
    void sendFloorControl(const QString &action, const QString &target, const QJsonObject &extras = {});

    // Tells the others from what the user is muted. They only show it.
    void resyncOwnMutes();

private:
    RoomMessages &m_messages;
    const LocalUser &m_user;
    const Mutes &m_mutes;
};
