/*
 * Keeps a hold for each member who has announced a short absence, whether by message or, for the
 * user himself, by a direct call. A hold ends by the closing message, after two minutes, by a
 * refusal, or when the member leaves again after coming back. Listeners learn of its start and end
 * through `changed`.
 */
#include "AudioTransitions.h"

#include "room/LocalUser.h"
#include "room/RoomConnection.h"

AudioTransitions::AudioTransitions(Clock &clock, const LocalUser &user, RoomConnection &connection,
                                   RoomMessages &messages)
    : m_clock(clock), m_user(user), m_messages(messages)
{
    messages.on("audio_profile_transition", [this](const RoomMessage &message) {
        holdParticipantForAudioTransition(message.content.text("identity"));
    });
    messages.on("audio_profile_transition_end",
                [this](const RoomMessage &message) { endAudioTransitionHold(message.content.text("identity")); });
    connect(&connection, &RoomConnection::participantJoined, this, &AudioTransitions::onCome);
    connect(&connection, &RoomConnection::participantRenewed, this, &AudioTransitions::onCome);
    connect(&connection, &RoomConnection::participantLeft, this, &AudioTransitions::onLeft);
    if (user.join().isSilent)
        connect(&connection, &RoomConnection::connected, this, &AudioTransitions::announceAudioTransition);
}

void AudioTransitions::holdParticipantForAudioTransition(const QString &identity)
{
    if (identity.isEmpty() || m_refused.contains(identity))
        return;
    // A repeated announcement replaces the hold: the two minutes start anew, and isBack is false
    // again.
    m_holds[identity] = {
        m_clock.after(std::chrono::minutes(2), [this, identity] { endAudioTransitionHold(identity); })};
    Q_EMIT changed(identity);
}

void AudioTransitions::endAudioTransitionHold(const QString &identity)
{
    // Without a hold nothing is emitted, so ending twice does no harm.
    if (m_holds.erase(identity) > 0)
        Q_EMIT changed(identity);
}

void AudioTransitions::refuseAudioTransitionHold(const QString &identity)
{
    // Recorded even if there is no hold yet, so that an announcement which arrives later is
    // ignored.
    m_refused.insert(identity);
    endAudioTransitionHold(identity);
}

void AudioTransitions::onCome(const MediaParticipant &participant)
{
    // Entering lifts the refusal, but an existing hold is only marked, as the closing message may
    // still follow.
    m_refused.remove(participant.identity);
    if (const auto hold = m_holds.find(participant.identity); hold != m_holds.end())
        hold->second.isBack = true;
}

// Normally his program reports that it is back. If it didn't, and he leaves again, his place is no longer kept.
void AudioTransitions::onLeft(const MediaParticipant &participant)
{
    // The announced leaving finds isBack false and keeps the hold. Coming back sets it, so the
    // next leaving ends the hold.
    if (const auto hold = m_holds.find(participant.identity); hold != m_holds.end() && hold->second.isBack)
        endAudioTransitionHold(participant.identity);
}

void AudioTransitions::announceAudioTransition()
{
    // The user's own place is held here directly, without waiting for a message.
    holdParticipantForAudioTransition(m_user.localIdentity());
    tell("audio_profile_transition");
}

void AudioTransitions::sendAudioTransitionEnd()
{
    endAudioTransitionHold(m_user.localIdentity());
    tell("audio_profile_transition_end");
}

void AudioTransitions::tell(const QString &type)
{
    m_messages.send({{"type", type}, {"identity", m_user.localIdentity()}});
}
