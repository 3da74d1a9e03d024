// Tells who comes and goes, in the chat and by a sound, and makes newcomers known with the user.
#pragma once

#include "room/OwnProfile.h"
#include "room/RoomFeature.h"
#include "room/RoomRoles.h"

class Arrivals : public QObject
{
    Q_OBJECT

public:
    Arrivals(RoomNeeds &needs, RoomConnection &connection, const LocalUser &user,
             const RoomRoles &roles, const ParticipantNames &names, const Floor &floor, const Mutes &mutes,
             OwnProfile &profile, RoomCommands &commands, ChatLog &chatLog);

private:
    void onParticipantJoined(const MediaParticipant &participant);
    void onParticipantDisconnected(const MediaParticipant &participant);
    Task<> greet(QString identity);
    void remindOfMutes(const QString &identity);
    Task<> announceJoinLeave(QString name, QString identity, bool joined, QString metadata);
    Task<std::optional<SupporterPresence>> findSupporterPresence(QString identity, QString metadata,
                                                                 QString name);
    bool joinLeaveSoundAllowed() const;

    RoomNeeds &m_needs;
    Clock &m_clock;
    RoomConnection &m_connection;
    const LocalUser &m_user;
    const RoomRoles &m_roles;
    const ParticipantNames &m_names;
    const Floor &m_floor;
    const Mutes &m_mutes;
    OwnProfile &m_profile;
    RoomCommands &m_commands;
    ChatLog &m_chatLog;
    Scope m_flows;
};
