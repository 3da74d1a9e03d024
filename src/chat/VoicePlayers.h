// Makes the players of voice notes: a VoiceNotePlayer comes from a view, so nobody can hand it what it needs.
#pragma once

#include "platform/AudioPlayer.h"
#include "ui/Ui.h"

class VoiceNotePlayer;

class VoicePlayers : public AppWide<VoicePlayers>
{
public:
    VoicePlayers(const Ui &ui, AudioPlayers make) : ui(ui), make(std::move(make)) {}

    const Ui ui;
    const AudioPlayers make;
    QPointer<VoiceNotePlayer> latest; // two at once would be noise
};
