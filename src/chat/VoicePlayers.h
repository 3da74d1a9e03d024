// Makes the players of voice notes: a VoiceNotePlayer comes from a view, so nobody can hand it what it needs.
#pragma once

#include "platform/AudioPlayer.h"
#include "ui/Ui.h"

class VoiceNotePlayer;

class VoicePlayers : public QObject, public AppWide<VoicePlayers>
{
    Q_OBJECT

public:
    VoicePlayers(const Ui &ui, AudioPlayers make) : ui(ui), make(std::move(make)) {}

    const Ui ui;
    const AudioPlayers make;

Q_SIGNALS:
    void started(VoiceNotePlayer *player); // the others pause: two at once would be noise
};
