/*
 * Plays one of the program's own sounds and finishes when it has ended, or throws when it can't be
 * heard. The flow owns the player, so when the flow ends, the player's destructor takes a still
 * playing sound out of the mixer.
 */
#include "SystemSoundPlayer.h"

#include "SoundFiles.h"
#include "SystemMediaDevices.h"

Task<> SystemSoundPlayer::play(QString file)
{
    if (m_devices.mixer().isFull())
        co_return;
    const std::function<std::vector<qint16>()> read = [file] { return soundfiles::readOwnSound(file); };
    const std::unique_ptr<AudioPlayer> player = co_await m_devices.makePlayer(read);
    // Asked again, as other sounds may have started while this one was read.
    if (m_devices.mixer().isFull())
        co_return;
    Eventual<> ended;
    // Queued: the player is deleted when the flow ends, which must not happen inside its own signal.
    const auto onChange = [ended, player = player.get()] {
        if (!player->isPlaying())
            ended.set();
    };
    const auto onFailure = [ended](Failure::Kind kind) {
        // Rethrown by the co_await below.
        ended.fail(std::make_exception_ptr(FailureError({.kind = kind, .message = "there is no loudspeaker"})));
    };
    player->play();
    QObject::connect(player.get(), &AudioPlayer::changed, player.get(), onChange, Qt::QueuedConnection);
    QObject::connect(player.get(), &AudioPlayer::failed, player.get(), onFailure, Qt::QueuedConnection);
    co_await ended;
}
