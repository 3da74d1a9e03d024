// Announces in the chat and by a sound who comes and leaves, tells newcomers about the user, and says when somebody has
// another name than before.
#pragma once

#include "room/AudioTransitions.h"
#include "room/OwnProfile.h"
#include "room/RoomFeature.h"
#include "room/RoomRoles.h"

class Arrivals : public QObject
{
    Q_OBJECT

public:
    Arrivals(RoomNeeds &needs, RoomConnection &connection, const LocalUser &user, const AudioTransitions &transitions,
             const RoomRoles &roles, const ParticipantNames &names, const Mutes &mutes, OwnProfile &profile,
             RoomCommands &commands, ChatLog &chatLog);

private:
    void onParticipantJoined(const MediaParticipant &participant);
    void onParticipantDisconnected(const MediaParticipant &participant);
    void onParticipantChanged(const MediaParticipant &participant);
    Task<> greet(QString identity);
    void remindOfMutes(const QString &identity);
    Task<> announceJoinLeave(QString name, QString identity, bool joined, QString metadata);
    QString noteName(const MediaParticipant &participant);
    void tellPrivately(const QString &identity, const QString &text);
    bool isInCrowd(const QString &sound);
    Task<std::optional<SupporterPresence>> findSupporterPresence(QString identity, QString metadata, QString name);

    RoomNeeds &m_needs;
    Clock &m_clock;
    RoomConnection &m_connection;
    const LocalUser &m_user;
    const AudioTransitions &m_transitions;
    const RoomRoles &m_roles;
    const ParticipantNames &m_names;
    const Mutes &m_mutes;
    OwnProfile &m_profile;
    RoomCommands &m_commands;
    ChatLog &m_chatLog;
    QHash<QString, Clock::Duration> m_latest; // when each sound was last due, also if the crowd kept it silent
    QHash<QString, QString> m_lastNames; // by identity, also of members who have left
    Scope m_flows;
};
