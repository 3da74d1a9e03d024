// Commands of the room's staff to single members: to mute, to give or take the microphone, to remove, to ban. Everybody
// in the room receives each command, but only the member to whom it is addressed obeys.
#pragma once

#include "room/AudioTransitions.h"
#include "room/Floor.h"
#include "room/Mutes.h"
#include "room/ParticipantNames.h"
#include "room/RoomMessages.h"

class RoomCommands : public QObject
{
    Q_OBJECT

public:
    RoomCommands(Clock &clock, const Translations &texts, const RoomConnection &connection, const LocalUser &user,
                 const ParticipantNames &names, RoomMessages &messages, AudioTransitions &transitions, ChatLog &chatLog,
                 Floor &floor, Mutes &mutes);

    // `action` is for instance "MUTE_CHAT" or "KICK"; `extras` are added to the message. The result only needs to be
    // awaited to learn of a failure.
    Eventual<> sendFloorControl(const QString &action, const QString &target, const QJsonObject &extras = {});

    // Sends all mutes of this member again, each with its own end.
    void repeatMutes(const QString &identity, const MuteStatus &mutes, QJsonObject extras = {});

    // Tells the others what the user is muted from. Their programs only show it.
    void resyncOwnMutes();

Q_SIGNALS:
    void removed(const QString &notice); // the user is removed from the room; `notice` tells why
    void leaving(); // half a second later, so that he has seen the reason in the chat

private:
    void applyFloorControlCommand(const RoomMessage &message);
    void applyMute(const RoomMessage &message);
    void applyStageCommand(const RoomMessage &message);
    void applyRemoval(const RoomMessage &message);

    bool isForUser(const RoomMessage &message) const;
    QDateTime readCommandExpiry(const JsonRecord &command) const;
    QString tell(const RoomMessage &message, const QString &key, const QString &type, const QDateTime &end = {});

    Clock &m_clock;
    const Translations &m_texts;
    const RoomConnection &m_connection;
    const LocalUser &m_user;
    const ParticipantNames &m_names;
    RoomMessages &m_messages;
    AudioTransitions &m_transitions;
    ChatLog &m_chatLog;
    Floor &m_floor;
    Mutes &m_mutes;
    Scope m_removal;
};
