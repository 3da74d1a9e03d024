// Sounds on the system's chosen loudspeaker.
#pragma once

#include "platform/SoundPlayer.h"

class SystemSoundPlayer : public SoundPlayer
{
public:
    Task<> play(QString file) override;
};
