/*
 * The first toggle runs prepare(), which makes a player from the note's bytes and starts it; later
 * toggles only pause or resume that player. Each start goes through play(), which tells the shared
 * VoicePlayers first, so that the other rows can pause. What the row shows is computed anew on
 * each read, and changed() makes the view read it again.
 */
#include "VoiceNotePlayer.h"

#include "base/FailureTexts.h"
#include "base/Times.h"
#include "chat/VoicePlayers.h"

VoiceNotePlayer::VoiceNotePlayer(QObject *parent) : QObject(parent), m_players(VoicePlayers::present())
{
    connect(&m_players, &VoicePlayers::started, this, [this](const VoiceNotePlayer *player) {
        if (player != this && isPlaying())
            m_player->pause();
    });
}

// The header only declares AudioPlayer, and the unique_ptr needs the whole type to delete it.
VoiceNotePlayer::~VoiceNotePlayer() = default;

bool VoiceNotePlayer::isPlaying() const
{
    return m_player && m_player->isPlaying();
}

// The length that was sent with the note, until the file has been read.
qint64 VoiceNotePlayer::durationMs() const
{
    const qint64 known = m_player ? m_player->duration() : 0;
    return known > 0 ? known : m_note.durationMs;
}

double VoiceNotePlayer::progress() const
{
    // The length sent with the note may be wrong: 8000 ms played of a claimed 7000 would give more
    // than 1, so the result is clamped.
    return m_player && durationMs() > 0 ? std::clamp(double(m_player->position()) / double(durationMs()), 0.0, 1.0) : 0;
}

QString VoiceNotePlayer::position() const
{
    return formatShortDuration(m_player ? m_player->position() : 0);
}

QString VoiceNotePlayer::duration() const
{
    return formatShortDuration(durationMs());
}

void VoiceNotePlayer::toggleVoiceMessagePlayback()
{
    // A click while the player is still being made is dropped, as it would start a second
    // prepare().
    if (m_isPreparing)
        return;
    if (isPlaying())
        m_player->pause();
    else if (m_player)
        play();
    else
        m_flows.run(prepare());
}

Task<> VoiceNotePlayer::prepare()
{
    setPreparing(true);
    try {
        m_player = co_await m_players.make(m_note.sound);
    } catch (const FailureError &error) {
        tell(error.failure.kind);
    }
    // This also runs after a failure. There is no player then, so the next click tries again.
    setPreparing(false);
    if (!m_player)
        co_return;
    connect(m_player.get(), &AudioPlayer::changed, this, &VoiceNotePlayer::changed);
    connect(m_player.get(), &AudioPlayer::failed, this, [this](Failure::Kind kind) {
        tell(kind);
        Q_EMIT changed();
    });
    play();
}

void VoiceNotePlayer::tell(Failure::Kind kind)
{
    m_players.ui.notices.showSnackBar(describeAudioPlaybackError(m_players.ui.texts, kind));
}

void VoiceNotePlayer::play()
{
    Q_EMIT m_players.started(this);
    m_player->play();
}

void VoiceNotePlayer::setPreparing(bool preparing)
{
    m_isPreparing = preparing;
    Q_EMIT changed();
}

void VoiceNotePlayer::seekAudioPlayer(double progress)
{
    if (m_player)
        m_player->seek(qint64(progress * double(durationMs())));
}
