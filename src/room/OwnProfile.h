// Tells the others about the user: picture, status, account, and what he has switched off. It is sent when something in
// it changes, when somebody asks, and from time to time, as messages can get lost.
#pragma once

#include "room/Floor.h"
#include "room/Mutes.h"
#include "room/RoomCommands.h"

class OwnProfile : public QObject
{
    Q_OBJECT

public:
    OwnProfile(RoomNeeds &needs, RoomConnection &connection, LocalUser &user, const Mutes &mutes, const Floor &floor,
               RoomMessages &messages, RoomCommands &commands);

    void publishOwnProfile(const QStringList &to = {});
    // Asks one member for his profile, or without `target` everybody.
    void sendProfileRequest(const QString &target = {});

private:
    Task<> answer();
    Task<> introduce();
    Task<> repeat();

    RoomNeeds &m_needs;
    Clock &m_clock;
    RoomConnection &m_connection;
    LocalUser &m_user;
    const Mutes &m_mutes;
    const Floor &m_floor;
    RoomMessages &m_messages;
    RoomCommands &m_commands;
    QStringList m_askers;
    Scope m_answering;
    Scope m_flows;
};
