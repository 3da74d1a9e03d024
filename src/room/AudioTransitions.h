// Who is only away for a moment: some members' programs restart when they change how they treat sound. They say so
// before, and for the others keep their place meanwhile, for two minutes at most. That holds for one absence, and not for
// whom the staff have sent away.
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

    void holdParticipantForAudioTransition(const QString &identity);
    void endAudioTransitionHold(const QString &identity);
    void refuseAudioTransitionHold(const QString &identity); // until he comes anew

    // The user's own program is back after such a restart, and has done with it.
    void announceAudioTransitionRejoin();
    void sendAudioTransitionEnd();

Q_SIGNALS:
    void changed(const QString &identity);

private:
    struct Hold {
        Clock::Timer end;
        bool isBack = false;
    };

    void onCome(const MediaParticipant &participant);
    void onLeft(const MediaParticipant &participant);
    void tell(const QString &type);

    Clock &m_clock;
    const LocalUser &m_user;
    RoomMessages &m_messages;
    std::map<QString, Hold> m_holds; // by the identity
    QSet<QString> m_refused;
};
