#include "SystemSoundPlayer.h"

#include "base/Failure.h"

#include <QAudioOutput>
#include <QMediaPlayer>
#include <QUrl>

Task<> SystemSoundPlayer::play(QString file)
{
    QAudioOutput loudspeaker;
    QMediaPlayer player;
    Eventual<> ended;
    QObject::connect(&player, &QMediaPlayer::mediaStatusChanged, &player, [ended](QMediaPlayer::MediaStatus status) {
        if (status == QMediaPlayer::EndOfMedia)
            ended.set();
    });
    QObject::connect(&player, &QMediaPlayer::errorOccurred, &player, [ended](QMediaPlayer::Error, const QString &text) {
        ended.fail(std::make_exception_ptr(FailureError({.kind = Failure::Unreadable, .message = text})));
    });
    player.setAudioOutput(&loudspeaker);
    player.setSource(QUrl::fromLocalFile(file));
    player.play();
    co_await ended;
}
