/*
 * Works out whether the room's music can be heard and tells when that changes. Each relevant
 * signal of the connection, the stage or the songs leads to refreshBackgroundMusicState, which
 * computes the result anew from the current state. On the way it updates the hold-off and starts
 * or stops the polling. Both of these call the refresh again later, when the hold-off ends or the
 * service has answered.
 */
#include "BackgroundMusic.h"

#include "base/Identity.h"
#include "base/Json.h"

using namespace std::chrono_literals;

BackgroundMusic::BackgroundMusic(Clock &clock, ServiceApi &api, RoomSession &session, const SoundLibrary &songs)
    : m_clock(clock), m_api(api), m_session(session), m_songs(songs)
{
    RoomConnection &connection = session.connection();
    const auto refresh = [this] { refreshBackgroundMusicState(); };
    // Of the other participants, just the bot's metadata and tracks count, so events about anybody
    // else are skipped.
    const auto refreshForBot = [this](const MediaParticipant &participant) {
        if (isMusicBot(participant.identity))
            refreshBackgroundMusicState();
    };
    connect(&connection, &RoomConnection::stateChanged, this, refresh);
    connect(&connection, &RoomConnection::participantJoined, this, refreshForBot);
    connect(&connection, &RoomConnection::participantLeft, this, refreshForBot);
    connect(&connection, &RoomConnection::participantChanged, this, refreshForBot);
    connect(&connection, &RoomConnection::tracksChanged, this, refreshForBot);
    connect(&connection, &RoomConnection::activeSpeakersChanged, this, refresh);
    connect(&session.floor(), &Floor::changed, this, refresh);
    connect(&songs, &SoundLibrary::changed, this, refresh);
}

void BackgroundMusic::refreshBackgroundMusicState()
{
    // A value from the stage overrides the known one. When the stage has none, the last known
    // value stays until a poll replaces it.
    if (const auto isEnabled = m_session.floor().bgMusicEnabled())
        m_roomMusicEnabled = isEnabled;
    // This has to come before isPlaying is computed, which reads m_isMusicHeldOff.
    updateMusicHoldOff();
    updatePolling();

    const auto others = m_session.connection().others();
    const auto bot =
        std::find_if(others.begin(), others.end(), [](const auto *other) { return isMusicBot(other->identity); });
    // While nobody has said whether the music is on, it counts as on, and the bot decides.
    const bool isPlaying =
        m_roomMusicEnabled.value_or(true) && !m_isMusicHeldOff && bot != others.end() && isMusicBotPlaying(**bot);
    if (std::exchange(m_isPlaying, isPlaying) != isPlaying)
        Q_EMIT changed();
}

// The bot's metadata tells it. Without that, whatever is heard from the bot counts, unless the user is playing a song of
// his own: that comes from the same bot.
bool BackgroundMusic::isMusicBotPlaying(const MediaParticipant &bot) const
{
    const QJsonValue isPlaying = decodeJson(bot.metadata.toUtf8())["bg_playing"];
    // If the metadata has a value, it settles the matter: true means playing, and anything else,
    // even the number 1, means not playing.
    if (!isPlaying.isUndefined() && !isPlaying.isNull())
        return isPlaying == QJsonValue(true);
    if (m_songs.ownSong()->isPlaying())
        return false;
    const QStringList heard = m_session.connection().activeSpeakers();
    const auto arrives = [](const MediaTrack &track) { return track.isSound && !track.muted && track.arrives; };
    return std::any_of(heard.begin(), heard.end(), isMusicBot) ||
           std::any_of(bot.tracks.begin(), bot.tracks.end(), arrives);
}

void BackgroundMusic::updateMusicHoldOff()
{
    // Somebody on the stage cancels a countdown that has begun. If the stage empties at 0 s, is
    // taken at 6 s and empties again at 20 s, the hold-off ends at 30 s. Further refreshes with an
    // empty stage don't prolong it, because m_holdOffEnd is already set.
    if (!m_session.floor().speakers().isEmpty()) {
        m_isMusicHeldOff = true;
        m_holdOffEnd.reset();
    } else if (m_isMusicHeldOff && !m_holdOffEnd) {
        m_holdOffEnd = m_clock.after(10s, [this] {
            m_isMusicHeldOff = false;
            // Without this reset, the next hold-off would find a timer in place, start none and
            // never end.
            m_holdOffEnd.reset();
            refreshBackgroundMusicState();
        });
    }
}

// The service is only asked while the state of the stage doesn't say whether the music is on. It answers for rooms
// from number 1000 on.
void BackgroundMusic::updatePolling()
{
    const bool isWanted = m_session.connection().isConnected() && !m_session.floor().bgMusicEnabled() &&
                          m_session.localUser().join().roomNumber >= 1000;
    if (!isWanted)
        m_polling.end();
    else if (!m_polling.isRunning())
        m_polling.run(pollRoomMusicStatus());
}

Task<> BackgroundMusic::pollRoomMusicStatus()
{
    const RoomJoin &join = m_session.localUser().join();
    const QJsonObject question{{"session_token", join.sessionToken}, {"room_number", join.roomNumber}};
    for (;;) {
        // Sleeping at the top of the loop also spaces out the attempts after a failed reply, which
        // go straight to `continue`.
        co_await m_clock.sleep(2s);
        const ApiReply reply =
            co_await m_api.postJson(m_api.addresses().buildApiUrl("get_room_music_status"), question);
        if (!reply.isSuccess())
            continue;
        const QJsonValue isEnabled = reply.json["enabled"];
        // The service may answer with true or 1. Anything else, even a missing field, counts as
        // off.
        m_roomMusicEnabled = isEnabled == QJsonValue(true) || isEnabled == QJsonValue(1);
        refreshBackgroundMusicState();
    }
}
