// Members who are only away for a moment: their programs are restarting to change their handling of sound, or enter once
// more (OwnStamp.h). Such a program says so beforehand, and after a restart once more when it enters again, to those who
// have missed it. The others then keep showing the member in his place, for at most two minutes. That is valid for one absence, and never
// for members whom the staff have removed.
#pragma once

#include "base/Clock.h"
#include "room/RoomMessages.h"

class LocalUser;

class AudioTransitions : public QObject
{
    Q_OBJECT

public:
    AudioTransitions(Clock &clock, const LocalUser &user, RoomConnection &connection, RoomMessages &messages);

    bool isInAudioTransition(const QString &identity) const { return m_holds.contains(identity); }

    void refuseAudioTransitionHold(const QString &identity); // his place isn't kept, until he enters again

    // Tell the others that the user is only away for a moment, and that he is back in his place.
    void announceAudioTransition();
    void sendAudioTransitionEnd();

Q_SIGNALS:
    void changed(const QString &identity);

private:
    struct Hold {
        Clock::Timer end;
        bool isBack = false;
    };

    void holdParticipantForAudioTransition(const QString &identity);
    void endAudioTransitionHold(const QString &identity);
    void onCome(const MediaParticipant &participant);
    void onLeft(const MediaParticipant &participant);
    void tell(const QString &type);

    Clock &m_clock;
    const LocalUser &m_user;
    RoomMessages &m_messages;
    std::map<QString, Hold> m_holds; // by the member's identity
    QSet<QString> m_refused;
};
