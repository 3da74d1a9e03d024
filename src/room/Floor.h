// The stage: who speaks, who waits for the microphone, and the user's own microphone.
//
// The service keeps the stage. It is asked one thing at a time: what the user wants of it, and else, every
// two seconds, how it is.
//
// Whatever happens (the button, an answer, a grant, a mute, a broken connection) only changes one of these
// facts, and update() opens or closes the microphone by all of them together:
//
//     m_state           who is on the stage, as the service said last
//     m_question        what it is asked. A user who leaves is off the stage at once and for good: "release"
//                       is repeated until the service agrees, and what it says before counts for nothing.
//     wantsToTalk()     he is on the stage and nobody closed his microphone there
//     broadcastMuted()  he has paused
#pragma once

#include "room/FloorState.h"
#include "room/Mutes.h"
#include "room/RoomMessages.h"
#include "room/Stopwatch.h"

class Floor : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("")
    Q_PROPERTY(bool hasSeveralSpeakers READ hasSeveralSpeakers NOTIFY changed)
    Q_PROPERTY(MicState micState READ micState NOTIFY changed)
    Q_PROPERTY(int queuePosition READ queuePosition NOTIFY changed)
    Q_PROPERTY(bool isRequesting READ isRequesting NOTIFY changed)

public:
    // The user's microphone as its button shows it. Opening is one that isn't heard yet, also because the connection
    // is broken; Stuck, one that doesn't open in spite of many attempts.
    enum MicState { Idle, Queued, Opening, Open, Paused, Closed, Stuck, Muted };
    Q_ENUM(MicState)

    Floor(RoomNeeds &needs, RoomConnection &connection, RoomMessages &messages, LocalUser &user,
          const Mutes &mutes);

    const QStringList &speakers() const { return m_state.speakers; }
    bool hasSeveralSpeakers() const { return speakers().size() > 1; }
    const QStringList &micQueue() const { return m_state.queue; }
    int maxTalkers() const { return m_state.maxTalkers; }
    std::optional<bool> bgMusicEnabled() const { return m_state.bgMusicEnabled; } // nothing: the service doesn't tell
    int talkTimeFor(int role) const; // in seconds
    bool isSelfSpeaker() const { return speakers().contains(m_user.localIdentity()); }
    bool isSelfInMicQueue() const { return micQueue().contains(m_user.localIdentity()); }
    int queuePosition() const { return int(micQueue().indexOf(m_user.localIdentity())) + 1; } // 0: not in it

    // The user's microphone
    MicState micState() const;
    bool micEnabled() const; // the others have it, open or not
    bool isMicOpen() const;
    bool micEnabling() const { return m_opening.isRunning(); }
    bool wantsToTalk() const { return m_wantsToTalk; }
    bool broadcastMuted() const { return m_broadcastMuted; }
    bool isRequesting() const { return m_question == request; } // the service hasn't answered yet
    QString wayOut() const; // what gives back the place that he has as far as the service knows; empty without one
    qint64 talkSeconds() const { return m_talk.seconds(); }

    Q_INVOKABLE void pressMicButton();

    // Asks for the stage, gives back the place there or in the queue, or opens the microphone, also a paused one.
    void requestOrToggleFloor();
    void releaseFloor();

    // Silence without leaving the stage.
    void togglePauseMic();

    // Staff give and take it. The place on the stage comes and goes with the service's answer.
    void grantMicrophone();
    void revokeMicrophone();

    // When it is closed although he is on the stage.
    void reopenMicrophone();

    // For staff: to change the stage, and to show what the service answered. There is no answer when it
    // didn't do it. Takes three seconds at most.
    Task<std::optional<FloorState>> callFloorApi(QString action, AddressPairs parameters = AddressPairs());
    void applyFloorState(const FloorState &state);
    void applyRoomMusicEnabled(bool isEnabled); // until the next state tells it

    void refreshFloorState();
    std::optional<bool> isShared() const { return m_isNew ? std::nullopt : std::optional(m_state.shared); } // nothing: nobody knows yet

Q_SIGNALS:
    void changed();
    void broadcastMutedChanged();

private:
    static inline const QString status = "status";
    static inline const QString request = "request";
    static inline const QString cancel = "cancel";
    static inline const QString release = "release";

    bool hasLeft() const { return m_question == cancel || m_question == release; }
    void leave(const QString &question);
    void ask(const QString &question);
    void askAgain();
    Task<> talkToService(Clock::Duration pause = {});
    void apply(FloorState state);
    void speakOn();
    void onConnectionChanged();
    bool hasPlace() const { return isSelfSpeaker() || isSelfInMicQueue(); }
    void update();
    void setBroadcastMuted(bool paused);
    void closeMicrophone();
    Task<> openMicrophone();
    Task<> tryToPublish();
    Task<> publishMicrophone();
    void tell(const QString &key, const QColor &color = "#FF9800");

    RoomNeeds &m_needs;
    RoomConnection &m_connection;
    LocalUser &m_user;
    const Mutes &m_mutes;

    FloorState m_state;
    QString m_question = status;
    bool m_isNew = true; // the service hasn't said yet how the stage is
    bool m_isAsked = false; // and hasn't answered
    bool m_isOutdated = false; // what it will answer, perhaps
    bool m_wantsToTalk = false;
    bool m_broadcastMuted = false;
    bool m_hasFailed = false; // to open, although it was tried often enough
    bool m_hadPlace = false;  // when the connection broke; whether he still has it, the service hasn't said yet
    Stopwatch m_talk;

    Scope m_asking;
    Scope m_opening;
};
