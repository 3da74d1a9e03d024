// The stage, which the service calls the floor: who speaks, who waits for the microphone, and the user's own
// microphone.
//
// The service decides who is on the stage. The program asks it one question at a time: for what the user wants, and
// otherwise every two seconds for the present state.
//
// Events (a click, an answer, a grant, a mute, a broken connection) never open or close the microphone themselves. Each
// only changes one of these facts, and update() then decides by all of them:
//
//     m_state           who is on the stage, as the service said last
//     m_question        what the service is being asked
//     m_hasLeft         the user has left the stage or its queue, and the service may not know it yet. So its answers
//                       don't bring him back, and it is asked once more when they still have him there.
//     m_hasAsked        he has asked for the stage. Staff can also call somebody who hasn't: then his microphone stays
//                       closed until he opens it himself.
//     wantsToTalk()     he is on the stage, and nobody has closed his microphone there
//     broadcastMuted()  the user has paused his microphone
#pragma once

#include "room/FloorCalls.h"
#include "room/Microphone.h"
#include "room/Mutes.h"
#include "room/RoomMessages.h"
#include "room/SeenSwitch.h"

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
    // The state that the microphone button shows. Opening: the user isn't heard yet, which can also be due to a broken
    // connection. Stuck: the microphone hasn't opened in spite of many attempts.
    enum MicState { Idle, Queued, Opening, Open, Paused, Closed, Stuck, Muted };
    Q_ENUM(MicState)

    Floor(RoomNeeds &needs, const Standing &standing, RoomConnection &connection, RoomMessages &messages,
          LocalUser &user, const Mutes &mutes);

    const QStringList &speakers() const { return m_state.speakers; }
    bool hasSeveralSpeakers() const { return speakers().size() > 1; }
    const QStringList &micQueue() const { return m_state.queue; }
    int maxTalkers() const { return m_state.maxTalkers; }
    // Empty when the service doesn't tell it
    std::optional<bool> bgMusicEnabled() const { return m_state.bgMusicEnabled; }
    int talkTimeFor(int role) const; // in seconds
    bool isSelfSpeaker() const { return speakers().contains(m_user.localIdentity()); }
    bool isSelfInMicQueue() const { return micQueue().contains(m_user.localIdentity()); }
    // 0 when the user isn't in the queue
    int queuePosition() const { return int(micQueue().indexOf(m_user.localIdentity())) + 1; }

    // The user's microphone
    MicState micState() const;
    bool micEnabled() const { return m_microphone.isPublished(); }
    bool isMicOpen() const { return m_microphone.isOpen(); }
    bool micEnabling() const { return m_microphone.isOpening(); }
    bool wantsToTalk() const { return m_wantsToTalk; }
    // The program keeps the microphone closed itself, until the service has confirmed his place after a break.
    bool awaitsPlace() const { return m_microphone.isHeld() || m_hadPlace; }
    bool broadcastMuted() const { return m_broadcastMuted; }
    bool isRequesting() const { return m_question == request; } // a request for the stage hasn't been answered yet
    // The request that gives back his place on the stage or in the queue; empty when he has none
    QString leavingRequest() const;
    qint64 talkSeconds() const { return m_microphone.openSeconds(); }

    Q_INVOKABLE void pressMicButton();

    // The action of the microphone button: asks for the stage, gives back the place there or in the queue, or opens a
    // microphone that is paused or closed.
    void requestOrToggleFloor();
    void releaseFloor();

    // Silences the user, who stays on the stage.
    void togglePauseMic();

    // Staff have closed the user's microphone. His place on the stage only changes with the service's answer.
    void revokeMicrophone();

    // Opens the microphone again when it is closed although the user is on the stage.
    void reopenMicrophone();

    // The user is on the stage for something else than his microphone, such as a song that he plays to the room.
    void setUsedOtherwise(bool used) { m_isUsedOtherwise = used; }

    // For staff, who change the stage with these calls and show the service's answer here.
    FloorCalls calls() const { return {m_needs.api, m_standing.roomToken()}; }
    void applyFloorState(const FloorState &state);
    void applyRoomMusicEnabled(bool isEnabled); // valid until the service tells it with the next state

    void refreshFloorState();
    // Empty until the service has told it
    std::optional<bool> isShared() const { return m_isNew ? std::nullopt : std::optional(m_state.shared); }

Q_SIGNALS:
    void changed();
    void broadcastMutedChanged();

private:
    static inline const QString status = "status";
    static inline const QString request = "request";
    static inline const QString cancel = "cancel";
    static inline const QString release = "release";

    bool leavesByClick() const; // what the microphone button does at present
    void leave(const QString &question);
    void ask(const QString &question);
    void askAgain();
    Task<> talkToService(Clock::Duration pause = {});
    void apply(FloorState state);
    void speakOn();
    Task<> invite();
    void onConnectionChanged();
    void holdMicrophone();
    bool hasPlace() const { return isSelfSpeaker() || isSelfInMicQueue(); }
    void update();
    void setBroadcastMuted(bool paused);

    RoomNeeds &m_needs;
    const Standing &m_standing;
    RoomConnection &m_connection;
    LocalUser &m_user;
    const Mutes &m_mutes;

    FloorState m_state;
    QString m_question = status;
    bool m_isNew = true; // the service hasn't told the state of the stage yet
    bool m_isAsked = false; // a request is running
    bool m_isOutdated = false; // the stage may have changed since the running request was sent
    bool m_hasLeft = false;
    bool m_hasAsked = false;
    bool m_wantsToTalk = false;
    bool m_broadcastMuted = false;
    bool m_isUsedOtherwise = false;
    // The user was on the stage or in the queue when the connection broke, and the service hasn't
    // said yet whether he still is.
    bool m_hadPlace = false;
    qint64 m_toldAt = 0; // when the service was asked for its latest answer, in ms since the epoch
    Microphone m_microphone;
    SeenSwitch m_leavesByClick;

    Scope m_invitation; // runs while he is on the stage without having asked for it
    Scope m_asking;
};
