// Plays one voice note in its row of the chat. The real player is only made with the first click, as
// most notes are never played.
#pragma once

#include "base/Failure.h"
#include "base/Task.h"
#include "chat/VoiceNote.h"

class AudioPlayer;
class VoicePlayers;

class VoiceNotePlayer : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(VoiceNote note MEMBER m_note NOTIFY changed REQUIRED)
    Q_PROPERTY(bool isPreparing READ isPreparing NOTIFY changed)
    Q_PROPERTY(bool isPlaying READ isPlaying NOTIFY changed)
    Q_PROPERTY(double progress READ progress NOTIFY changed) // from 0 to 1
    Q_PROPERTY(QString position READ position NOTIFY changed) // "0:07"
    Q_PROPERTY(QString duration READ duration NOTIFY changed)

public:
    explicit VoiceNotePlayer(QObject *parent = nullptr);
    ~VoiceNotePlayer() override;

    bool isPreparing() const { return m_isPreparing; }
    bool isPlaying() const;
    double progress() const;
    QString position() const;
    QString duration() const;

    Q_INVOKABLE void toggleVoiceMessagePlayback();
    Q_INVOKABLE void seekAudioPlayer(double progress);

Q_SIGNALS:
    void changed();

private:
    qint64 durationMs() const;
    Task<> prepare();
    void tell(Failure::Kind kind);
    void play();
    void setPreparing(bool preparing);

    VoicePlayers &m_players;
    VoiceNote m_note;
    bool m_isPreparing = false;
    std::unique_ptr<AudioPlayer> m_player;
    Scope m_flows;
};
