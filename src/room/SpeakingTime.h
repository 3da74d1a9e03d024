// How long each speaker may still speak.
//
// Only somebody who is alone on the stage has a limit, which depends on his role. His own program counts the time,
// tells the others, and gives the stage back when it is over; the others' programs only count along to show it. Who
// enters later can't know how long he has been speaking, and waits until his program tells. Staff can give him more
// time, or take the limit away.
#pragma once

#include "room/Floor.h"
#include "room/ParticipantNames.h"
#include "room/RoomRoles.h"

class SpeakingTime : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("")
    Q_PROPERTY(QString talkModeNotice READ talkModeNotice NOTIFY changed)
    Q_PROPERTY(bool isTalkShared READ isTalkShared NOTIFY changed)

public:
    static constexpr int unlimited = -1;

    SpeakingTime(RoomNeeds &needs, RoomConnection &connection, const LocalUser &user, const RoomRoles &roles,
                 RoomMessages &messages, const ParticipantNames &names, ChatLog &chatLog, Floor &floor);

    // The speaker whose time is running or unlimited; empty when none is known.
    QString speakingTurnIdentity() const;
    int speakingTurnSecondsLeft() const { return speakingSecondsLeft(speakingTurnIdentity()); }

    int speakingSecondsLeft(const QString &identity) const { return m_left.value(identity); }
    int talkTimeLimitFor(const QString &identity) const;

    // Actions of the staff. They are called in every program that receives the command, and in that of
    // the staff member himself.
    void extendSpeakerTime(const QString &identity, int seconds, const QString &admin); // or `unlimited`
    void renewSpeakerTime(const QString &identity, int seconds, const QString &admin);

    // "Shared talk is on", shown for three seconds, and whether it is that or the opposite.
    const QString &talkModeNotice() const { return m_talkModeNotice; }
    bool isTalkShared() const { return m_isTalkShared; }

Q_SIGNALS:
    void changed();

private:
    QString loneSpeaker() const; // the only speaker, whose time can run
    void follow();
    void setLeft(const QString &identity, int seconds);
    void tick();
    void tickOwn(int left);
    void sendSpeakerTime(const QStringList &to = {});
    void showTalkModeChange(bool isShared);

    RoomNeeds &m_needs;
    RoomConnection &m_connection;
    const LocalUser &m_user;
    const RoomRoles &m_roles;
    RoomMessages &m_messages;
    const ParticipantNames &m_names;
    ChatLog &m_chatLog;
    Floor &m_floor;

    QHash<QString, int> m_left; // the seconds left for each speaker whose turn has begun
    Clock::Timer m_ticker;
    // Who was speaking alone when the user entered; empty when nobody was, or when his turn is over.
    std::optional<QString> m_spokeBefore;
    QStringList m_newcomers; // they haven't been told the user's own time yet
    Clock::Timer m_telling;
    QString m_talkModeNotice;
    bool m_isTalkShared = false;
    std::optional<bool> m_wasShared; // as the service last told it
    Clock::Timer m_noticeEnd;
};
