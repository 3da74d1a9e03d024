#include "SystemSoundPlayer.h"

#include "PlayerBackend.h"
#include "base/Failure.h"

#include <QAudioDevice>
#include <QAudioOutput>
#include <QMediaDevices>
#include <QMediaPlayer>
#include <QUrl>

// Queued, as the player goes with the flow, and must not go while it speaks.
Task<> SystemSoundPlayer::play(QString file)
{
    if (QMediaDevices::defaultAudioOutput().isNull())
        throw FailureError({.kind = Failure::Sound, .message = "there is no loudspeaker"});
    QAudioOutput loudspeaker;
    QMediaPlayer player;
    Eventual<> ended;
    const auto onStatus = [ended](QMediaPlayer::MediaStatus status) {
        if (status == QMediaPlayer::EndOfMedia)
            ended.set();
    };
    const auto onError = [ended](QMediaPlayer::Error, const QString &text) {
        ended.fail(std::make_exception_ptr(FailureError({.kind = Failure::Unreadable, .message = text})));
    };
    QObject::connect(&player, &QMediaPlayer::mediaStatusChanged, &player, onStatus, Qt::QueuedConnection);
    QObject::connect(&player, &QMediaPlayer::errorOccurred, &player, onError, Qt::QueuedConnection);
    player.setAudioOutput(&loudspeaker);
    player.setSource(QUrl::fromLocalFile(file));
    player.play();
    co_await ended;
}
