// Plays through the system's loudspeakers.
#pragma once

#include "platform/AudioPlayer.h"

#include <QAudioOutput>
#include <QMediaPlayer>

class SystemAudioPlayer : public AudioPlayer
{
    Q_OBJECT

public:
    // An empty name is the system's own choice.
    SystemAudioPlayer(const QString &file, const QString &loudspeaker);

    void play() override;
    void pause() override { m_player.pause(); }
    void seek(qint64 ms) override;
    bool isPlaying() const override;
    qint64 position() const override { return m_hasEnded ? 0 : m_player.position(); }
    qint64 duration() const override { return m_player.duration(); }

private:
    void readStatus(QMediaPlayer::MediaStatus status);

    QAudioOutput m_loudspeaker;
    QMediaPlayer m_player;
    bool m_hasEnded = false;
    bool m_hasFailed = false;
};
