// Creates the players for voice notes. A VoiceNotePlayer is made by a view, which can't hand it what it needs.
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
    void started(VoiceNotePlayer *player); // pauses the other players, so that two notes never play at once
};
