/*
 * Derives the highlight, the microphone's sign, the name's style and the avatar's colour from one
 * ParticipantView, without any state of its own.
 */
#include "ParticipantLook.h"

#include "base/Roles.h"
#include "ui/Theme.h"

bool ParticipantLook::isHighlighted(const ParticipantView &participant, bool severalSpeakers)
{
    if (participant.isInAudioTransition)
        return false;
    return participant.broadcastMuted || (participant.micLive && (!severalSpeakers || participant.isActiveSpeaker));
}

ParticipantLook::MicSign ParticipantLook::micSign(const ParticipantView &participant)
{
    // The order of the tests decides: a transition hides all other states, and a pause counts only
    // while the microphone is open. So micOpen with both broadcastMuted and micLive gives
    // MicPaused, not MicLive.
    if (participant.isInAudioTransition)
        return MicInTransition;
    if (!participant.micOpen)
        return participant.micLive ? MicStuck : NoMic;
    if (participant.broadcastMuted)
        return MicPaused;
    return participant.micLive ? MicLive : MicOpen;
}

QColor ParticipantLook::nameColor(const ParticipantView &participant)
{
    return participant.role >= roles::admin ? Theme::roleColor(participant.role) : QColor();
}

bool ParticipantLook::isNameBold(const ParticipantView &participant)
{
    return participant.role > roles::visitor || participant.isRegistered();
}

QColor ParticipantLook::avatarFill(const ParticipantView &participant)
{
    return Theme::roleColor(participant.role);
}
