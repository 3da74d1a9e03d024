// Who is only away for a moment: some members' programs restart when they change how they treat sound. They say so
// before, and for the others keep their place meanwhile, for two minutes at most.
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
    void endAudioTransitionHold(const QString &identity); // also of somebody whom the staff sent away

    // The user's own program is back after such a restart, and has done with it.
    void announceAudioTransitionRejoin();
    void sendAudioTransitionEnd();

Q_SIGNALS:
    void changed(const QString &identity);

private:
    void tell(const QString &type);

    Clock &m_clock;
    const LocalUser &m_user;
    RoomMessages &m_messages;
    std::map<QString, Clock::Timer> m_holds; // by the identity
};
