#include "SystemAudioPlayer.h"

#include "PlayerBackend.h"

#include <QAudioDevice>
#include <QMediaDevices>
#include <QUrl>

SystemAudioPlayer::SystemAudioPlayer(const QString &file, const QString &loudspeaker)
{
    for (const QAudioDevice &device : QMediaDevices::audioOutputs()) {
        if (device.description() == loudspeaker)
            m_loudspeaker.setDevice(device);
    }
    m_player.setAudioOutput(&m_loudspeaker);
    // Queued, as whoever hears of it may let the player go, which must not go while it speaks.
    connect(&m_player, &QMediaPlayer::mediaStatusChanged, this, &SystemAudioPlayer::readStatus, Qt::QueuedConnection);
    connect(&m_player, &QMediaPlayer::playbackStateChanged, this, &AudioPlayer::changed, Qt::QueuedConnection);
    connect(&m_player, &QMediaPlayer::positionChanged, this, &AudioPlayer::changed, Qt::QueuedConnection);
    connect(&m_player, &QMediaPlayer::durationChanged, this, &AudioPlayer::changed, Qt::QueuedConnection);
    const auto onError = [this] {
        m_hasFailed = true; // it says that it plays all the same
        Q_EMIT changed();
        Q_EMIT failed(Failure::Unreadable);
    };
    connect(&m_player, &QMediaPlayer::errorOccurred, this, onError, Qt::QueuedConnection);
    m_player.setSource(QUrl::fromLocalFile(file));
}

void SystemAudioPlayer::play()
{
    if (QMediaDevices::defaultAudioOutput().isNull()) {
        Q_EMIT failed(Failure::Sound);
        return;
    }
    m_hasEnded = false;
    m_player.play();
}

// At its end it has stopped, and a stopped one stays where it is.
void SystemAudioPlayer::seek(qint64 ms)
{
    if (std::exchange(m_hasEnded, false))
        m_player.pause();
    m_player.setPosition(ms);
}

bool SystemAudioPlayer::isPlaying() const
{
    return !m_hasFailed && !m_hasEnded && m_player.playbackState() == QMediaPlayer::PlayingState;
}

void SystemAudioPlayer::readStatus(QMediaPlayer::MediaStatus status)
{
    if (status != QMediaPlayer::EndOfMedia)
        return;
    m_hasEnded = true;
    Q_EMIT changed();
}
