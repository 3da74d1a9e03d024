#include "Floor.h"

using namespace std::chrono_literals;

Floor::Floor(RoomNeeds &needs, const Standing &standing, RoomConnection &connection, RoomMessages &messages,
             LocalUser &user, const Mutes &mutes)
    : m_needs(needs), m_standing(standing), m_connection(connection), m_user(user), m_mutes(mutes),
      m_microphone(needs, connection), m_leavesByClick(needs.clock)
{
    connect(this, &Floor::changed, this, [this] { m_leavesByClick.follow(leavesByClick()); });
    // The user may still have a place on the stage from an earlier stay, so it is given back first.
    connect(&connection, &RoomConnection::connected, this, [this] {
        m_hasAsked = m_user.join().isSilent;
        m_hasLeft = !m_hasAsked;
        ask(m_hasLeft ? release : status);
    });
    connect(&connection, &RoomConnection::reconnected, this, [this] {
        holdMicrophone();
        refreshFloorState();
        update();
    });
    connect(&connection, &RoomConnection::participantChanged, this,
            &Floor::update); // the user may have got the right to speak
    connect(&connection, &RoomConnection::tracksChanged, this, [this](const MediaParticipant &participant) {
        if (participant.identity != m_user.localIdentity())
            return;
        if (micEnabled() && !isMicOpen() && !m_broadcastMuted && !m_microphone.isHeld())
            revokeMicrophone(); // the media server has closed the microphone
        Q_EMIT changed();
    });
    connect(&connection, &RoomConnection::stateChanged, this, &Floor::onConnectionChanged);
    connect(&connection, &RoomConnection::slept, this, [this] {
        if (!hasPlace())
            return;
        m_wantsToTalk = m_hasAsked = false;
        m_hasLeft = m_hadPlace = true; // with the next answer he gives back his place, and is told that he has lost it
        update();
    });
    connect(&mutes, &Mutes::ownChanged, this, [this] {
        update();
        Q_EMIT changed();
        m_leavesByClick.markNoticed(); // a muted microphone doesn't open by a click
    });
    connect(&m_microphone, &Microphone::changed, this, &Floor::changed);
    connect(&m_microphone, &Microphone::missing, this, &Floor::releaseFloor);

    // This only makes the next of the regular questions come earlier, so it needn't ever wait longer.
    messages.setInquiry(Matter::Stage, [this](const RoomMessage &) -> Task<> {
        askAgain();
        co_return;
    });
}

int Floor::talkTimeFor(int role) const
{
    return role < roles::member    ? m_state.talkTimeVisitor
           : role == roles::member ? m_state.talkTimeMember
                                   : m_state.talkTimeAdmin;
}

Floor::MicState Floor::micState() const
{
    if (m_mutes.localMicMuted())
        return Muted;
    if (!isSelfSpeaker())
        return isSelfInMicQueue() ? Queued : Idle;
    if (m_broadcastMuted)
        return Paused;
    if (isMicOpen())
        return m_connection.isConnected() ? Open : Opening;
    if (m_microphone.hasFailed())
        return Stuck;
    return m_wantsToTalk ? Opening : Closed;
}

QString Floor::leavingRequest() const
{
    if (isRequesting())
        // What the service will have given him when the request arrives.
        return speakers().size() < maxTalkers() ? release : cancel;
    return isSelfSpeaker() || m_hasLeft ? release : isSelfInMicQueue() ? cancel : QString();
}

// The user's actions

void Floor::pressMicButton()
{
    if (m_mutes.localMicMuted())
        m_needs.refuse("chat.mic.muted", {}, Notices::Failure);
    else
        requestOrToggleFloor();
}

void Floor::requestOrToggleFloor()
{
    if (isRequesting())
        return;
    if (m_broadcastMuted) {
        togglePauseMic();
    } else if (m_leavesByClick.isOn()) {
        // He may just have lost his place, or have been called from the queue.
        if (hasPlace()) {
            leave(leavingRequest());
            m_leavesByClick.markNoticed();
        }
    } else if (m_mutes.localMicMuted()) {
        m_needs.refuse("chat.mic.muted", {}, Notices::Failure);
    } else if (isSelfSpeaker()) {
        if (!micEnabling())
            reopenMicrophone();
    } else if (m_connection.wasConnected()) {
        m_hasAsked = true;
        m_hasLeft = false;
        ask(request);
        Q_EMIT changed();
    }
}

bool Floor::leavesByClick() const
{
    return !m_broadcastMuted && (isSelfInMicQueue() || (isSelfSpeaker() && (micEnabled() || m_microphone.hasFailed())));
}

void Floor::releaseFloor()
{
    leave(release);
}

void Floor::leave(const QString &question)
{
    m_hadPlace = false;
    m_state.speakers.removeAll(m_user.localIdentity());
    m_state.queue.removeAll(m_user.localIdentity());
    m_wantsToTalk = m_hasAsked = false;
    m_hasLeft = true;
    m_invitation.end();
    update();
    ask(question);
    Q_EMIT changed();
}

void Floor::togglePauseMic()
{
    if (!m_broadcastMuted && !isMicOpen())
        return;
    setBroadcastMuted(!m_broadcastMuted);
    m_microphone.setMuted(m_broadcastMuted);
    update();
}

void Floor::revokeMicrophone()
{
    m_wantsToTalk = m_hasAsked = false;
    if (isRequesting())
        ask(status); // the answer to the request may be older than this withdrawal
    update();
    Q_EMIT changed();
}

void Floor::reopenMicrophone()
{
    m_microphone.forgetFailure();
    m_hadPlace = false; // the user doesn't want to wait until the service has confirmed his place
    m_wantsToTalk = isSelfSpeaker();
    m_invitation.end();
    if (!micEnabled())
        m_microphone.close(); // an earlier attempt may hang
    update();
    Q_EMIT changed();
}

// The service's answers

void Floor::refreshFloorState()
{
    if (!isRequesting())
        ask(m_question);
}

// Somebody in the room says that the stage has changed. A running request isn't started anew for that: frequent
// messages would otherwise keep its answer from ever arriving.
void Floor::askAgain()
{
    if (m_isAsked)
        m_isOutdated = true;
    else
        refreshFloorState();
}

void Floor::applyFloorState(const FloorState &state)
{
    if (!isRequesting())
        m_asking.restart(talkToService(2s)); // cancels the running request, whose answer would be older
    apply(state);
}

void Floor::applyRoomMusicEnabled(bool isEnabled)
{
    if (std::exchange(m_state.bgMusicEnabled, isEnabled) != isEnabled)
        Q_EMIT changed();
}

// Replaces the previous question, as its answer would be outdated.
void Floor::ask(const QString &question)
{
    m_question = question;
    m_asking.restart(talkToService());
}

Task<> Floor::talkToService(Clock::Duration pause)
{
    for (;; pause = std::exchange(m_isOutdated, false) ? 0s : 2s) {
        m_isAsked = false;
        if (pause > 0s)
            co_await m_needs.clock.sleep(pause);
        m_isAsked = true;
        const qint64 askedAt = m_needs.clock.msSinceEpoch();
        const ApiReply reply = co_await calls().ask(m_question);
        if (const auto state = FloorCalls::stateIn(reply)) {
            m_toldAt = askedAt;
            m_connection.markLiveness();
            if (isRequesting())
                m_question = status;
            apply(*state);
        } else if (isRequesting()) {
            // The service may have granted the request, and only its answer was lost. The user was told that it failed,
            // so the place is given back.
            m_question = release;
            m_hasLeft = true;
            m_hasAsked = false;
            m_needs.refuse("error.floor_request_failed");
            Q_EMIT changed();
        } else {
            // Who has no place may be refused when he gives it back. So the next question is how the stage stands.
            m_isOutdated |= std::exchange(m_question, status) != status;
        }
    }
}

void Floor::apply(FloorState state)
{
    const QString &self = m_user.localIdentity();
    if (m_hasLeft) {
        m_question = state.speakers.contains(self) ? release : state.queue.contains(self) ? cancel : status;
        m_hasLeft = m_question != status;
        state.speakers.removeAll(self);
        state.queue.removeAll(self);
    }
    const bool wasSpeaker = isSelfSpeaker();
    const bool isNews = std::exchange(m_state, state) != state;
    m_user.setFloorAdmin(state.isAdmin);
    m_hasAsked &= hasPlace() || isRequesting();
    if (isSelfSpeaker() != wasSpeaker) {
        m_wantsToTalk = isSelfSpeaker() && m_hasAsked;
        m_microphone.forgetFailure();
        if (isSelfSpeaker() && !m_hasAsked)
            m_invitation.restart(invite());
        else
            m_invitation.end();
    }
    if (std::exchange(m_isNew, false) && m_user.join().isSilent)
        speakOn();
    const bool isBack = m_connection.isConnected() && std::exchange(m_hadPlace, false);
    update(); // even without a change, as the microphone may not have opened yet
    if (isNews)
        Q_EMIT changed();
    if (isBack && !hasPlace())
        m_needs.notices.showSnackBar(m_needs.text("error.floor_lost"), Notices::Warning, 8s);
}

// After a restart of the program the user is heard again only if he was heard before. Then he also asks for the stage
// again, if he has lost his place.
void Floor::speakOn()
{
    const bool wasHeard = m_user.join().wasHeard;
    m_wantsToTalk &= wasHeard;
    if (!wasHeard || hasPlace() || m_mutes.localMicMuted())
        return;
    m_hasAsked = true;
    ask(request);
}

// Staff have called him onto the stage. If he does nothing there, he makes room for others.
Task<> Floor::invite()
{
    const QString text = m_needs.text("error.called_to_stage");
    m_needs.notices.showSnackBar(text, Notices::Plain, 8s);
    const auto ending = qScopeGuard([this, text] { // also when he has opened his microphone
        if (m_needs.notices.text() == text)
            m_needs.notices.hide();
    });
    do {
        co_await m_needs.clock.sleep(1min);
    } while (m_isUsedOtherwise);
    releaseFloor();
}

// A user whose connection is broken for too long loses his place on the stage. He is told when he is back.
void Floor::onConnectionChanged()
{
    if (!m_connection.isConnected())
        m_hadPlace |= hasPlace();
    Q_EMIT changed();
}

// The microphone

// The media engine lets the user be heard as soon as the connection is back, but after a long break somebody else may be
// on the stage. So his microphone is muted until the service has confirmed his place. A short break cuts nobody off.
void Floor::holdMicrophone()
{
    const bool isPlaceSure = m_needs.clock.msSinceEpoch() - m_toldAt < 10'000;
    if (!isPlaceSure)
        m_microphone.hold();
}

void Floor::update()
{
    if (m_mutes.localMicMuted() && (isSelfSpeaker() || isSelfInMicQueue())) {
        leave(leavingRequest()); // he can't speak, so he would only take a place from others
    } else if (!m_wantsToTalk) {
        setBroadcastMuted(false);
        m_microphone.close();
    } else if (m_connection.isConnected() && !m_hadPlace) {
        m_microphone.letGo();
        if (!m_broadcastMuted)
            m_microphone.open();
    }
}

void Floor::setBroadcastMuted(bool paused)
{
    if (std::exchange(m_broadcastMuted, paused) == paused)
        return;
    Q_EMIT broadcastMutedChanged();
    Q_EMIT changed();
}
