// How long each speaker may still speak.
//
// Only who is alone on the stage has a limit, by his role. His own program counts, tells the others, and
// gives the stage back when the time is up; theirs count along. Staff may give him more time, or all of it.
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

    SpeakingTime(RoomNeeds &needs, RoomConnection &connection, const LocalUser &user,
                 const RoomRoles &roles, RoomMessages &messages, const ParticipantNames &names,
                 ChatLog &chatLog, Floor &floor);

    // Whose time runs, or is unlimited; empty when nobody's is known.
    QString speakingTurnIdentity() const;
    int speakingTurnSecondsLeft() const { return speakingSecondsLeft(speakingTurnIdentity()); }

    int speakingSecondsLeft(const QString &identity) const { return m_left.value(identity); }
    int talkTimeLimitFor(const QString &identity) const;

    // What staff do: here for all who hear of it, also for those who do it.
    void extendSpeakerTime(const QString &identity, int seconds, const QString &admin); // or `unlimited`
    void renewSpeakerTime(const QString &identity, int seconds, const QString &admin);

    // "Shared talk is on", for three seconds.
    const QString &talkModeNotice() const { return m_talkModeNotice; }
    bool isTalkShared() const { return m_isTalkShared; }

Q_SIGNALS:
    void changed();

private:
    QString loneSpeaker() const; // whose time can run
    void follow();
    void setLeft(const QString &identity, int seconds);
    void tick();
    void tickOwn(int left);
    void sendSpeakerTime();
    void showTalkModeChange(bool isShared);

    RoomNeeds &m_needs;
    RoomConnection &m_connection;
    const LocalUser &m_user;
    const RoomRoles &m_roles;
    RoomMessages &m_messages;
    const ParticipantNames &m_names;
    ChatLog &m_chatLog;
    Floor &m_floor;

    QHash<QString, int> m_left; // seconds, of those on the stage who have a turn
    Clock::Timer m_ticker;
    QString m_talkModeNotice;
    bool m_isTalkShared = false;
    std::optional<bool> m_wasShared; // as the service said last
    Clock::Timer m_noticeEnd;
};
