#include "OwnSong.h"

#include "activities/UserSongs.h"
#include "base/Json.h"
#include "services/RefusalText.h"

using namespace std::chrono_literals;

OwnSong::OwnSong(const Ui &ui, ServiceApi &api, RoomSession &session) : m_ui(ui), m_api(api), m_session(session)
{
    connect(&session.floor(), &Floor::changed, this, &OwnSong::onStageChanged);
    connect(this, &OwnSong::changed, &session.floor(), [this] { m_session.floor().setUsedOtherwise(isPlaying()); });
}

bool OwnSong::canPlayOwnSong() const
{
    const Floor &floor = m_session.floor();
    return floor.isSelfSpeaker() && !floor.hasSeveralSpeakers();
}

void OwnSong::tellFailure(const QString &text) const
{
    m_ui.notices.showSnackBar(text, Notices::Failure);
}

// Position

double OwnSong::position() const
{
    const Clock::Duration passed = isPaused() ? 0ms : m_ui.clock.elapsed() - m_progress.at;
    const qint64 position = m_progress.from + passed.count();
    return double(duration() > 0 ? std::min(position, duration()) : position);
}

void OwnSong::setProgress(const Progress &progress)
{
    m_progress = progress;
    Q_EMIT changed();
}

// Clears the song when its time is over. It isn't cleared while a request runs, whose answer may change the position. A
// long timer may fire too early, so the rest is computed anew.
void OwnSong::waitForEnd()
{
    m_end.reset();
    if (duration() == 0 || isPaused() || m_isBusy)
        return;
    if (const Clock::Duration rest(duration() - qint64(position())); rest > 0ms)
        m_end = m_ui.clock.after(rest, [this] { waitForEnd(); });
    else
        clearRoomSongPlayback();
}

void OwnSong::clearRoomSongPlayback()
{
    m_mayBeHeard = false;
    m_song.reset();
    setProgress({});
}

// Requests

QJsonObject OwnSong::inRoom(QJsonObject more) const
{
    const RoomJoin &join = m_session.localUser().join();
    more.insert("session_token", join.sessionToken);
    more.insert("room_number", join.roomNumber);
    return more;
}

Task<ChangeResult> OwnSong::ask(QString call, QJsonObject more, int tries)
{
    Change change;
    change.send = [&]() -> Task<ApiReply> {
        const Clock::Duration limit = tries == ServiceApi::once ? 10s : 5s;
        const QString address = m_api.addresses().buildApiUrl(call);
        ApiReply reply = co_await m_api.postJson(address, inRoom(more), limit, ServiceApi::once);
        // To all but the first of these calls the service may answer anything: it is done unless it says no.
        if (call != "play_user_song" && !reply.failure)
            reply.json.insert("success", true);
        co_return reply;
    };
    change.tries = tries;
    co_return co_await makeChange(m_ui.clock, std::move(change));
}

// Asks the service to stop the song, and returns whether it is silent. When an earlier answer was lost, the service may
// already have stopped it and refuses to do it again; that counts as stopped. So does any refusal to somebody who may
// no longer play: there is nothing left to stop, and silence() would ask for ever.
Task<bool> OwnSong::askToStop()
{
    const ChangeResult result = co_await ask("stop_user_song");
    const bool isRefused = resultOf(result.reply) == ChangeResult::Refused && !isTurnedAway(result.reply);
    const bool wasLost = m_mayHaveStopped || result.kind == ChangeResult::Unknown;
    const bool isNotPlaying = isRefused && (wasLost || result.reply.json["error"] == "not_playing");
    const bool isOver = result.isDone() || isNotPlaying || (isRefused && !canPlayOwnSong());
    m_mayHaveStopped = !isOver && wasLost;
    if (isOver)
        clearRoomSongPlayback();
    co_return isOver;
}

std::optional<QJsonObject> OwnSong::stopWhenLeaving() const
{
    return m_mayBeHeard ? std::optional(inRoom()) : std::nullopt;
}

void OwnSong::run(Task<> request)
{
    if (!m_isBusy)
        m_asking.run(carryOut(std::move(request)));
}

Task<> OwnSong::carryOut(Task<> request)
{
    m_isBusy = true;
    Q_EMIT changed();
    co_await std::move(request);
    m_isBusy = false;
    waitForEnd();
    onStageChanged(); // the stage may have changed while the request ran
}

void OwnSong::playUserSong(const Song &song)
{
    if (isPlaying(song))
        stopUserSong();
    else if (canPlayOwnSong())
        run(begin(song));
    else
        m_ui.refuse("user_songs.mic_required");
}

Task<> OwnSong::begin(Song song)
{
    if (isPlaying())
        co_await askToStop();
    m_mayBeHeard = true;
    const QJsonObject which{{"song_id", song.id}, {"requester_identity", m_session.localUser().localIdentity()}};
    // Sent once: a second request would start the song again from its beginning.
    const ChangeResult result = co_await ask("play_user_song", which, ServiceApi::once);
    const ApiReply &reply = result.reply;
    if (reply.isSuccess()) {
        song.seconds = jsonInteger(reply.json["duration_seconds"]).value_or(song.seconds);
        m_song = song;
        setProgress({.at = m_ui.clock.elapsed()});
        m_ui.tell("user_songs.playing");
        co_return;
    }
    tellFailure(userSongsErrorText(m_ui, reply, "user_songs.play_failed"));
    if (resultOf(reply) == ChangeResult::Refused) {
        m_mayBeHeard = isPlaying();
        co_return;
    }
    const bool isOver = co_await askToStop(); // the answer may have been lost after the song had started
    if (isOver)
        co_return;
    m_song = song; // it may still be playing, so the user is given the button that stops it
    setProgress({.at = m_ui.clock.elapsed()});
}

void OwnSong::stopUserSong()
{
    if (isPlaying())
        run(stop());
}

Task<> OwnSong::stop()
{
    const bool isOver = co_await askToStop();
    if (!isOver && isPlaying())
        tellFailure(m_ui.text("user_songs.stop_failed"));
}

Task<> OwnSong::stopBeforeDeletion(Song song)
{
    if (isPlaying(song))
        co_await askToStop();
}

void OwnSong::toggleUserSongPaused()
{
    if (isPlaying())
        run(changeProgress(isPaused() ? "resume_user_song" : "pause_user_song", qint64(position()), !isPaused()));
}

void OwnSong::seekRoomSong(double position)
{
    const auto target = qint64(std::max(duration() > 0 ? std::min(position, double(duration())) : position, 0.0));
    if (isPlaying())
        run(changeProgress("seek_user_song", target, isPaused(), {{"position_ms", target}}));
}

// Shows the new state at once, and the old one again when the service refuses.
Task<> OwnSong::changeProgress(QString call, qint64 position, bool isPaused, QJsonObject more)
{
    const Progress before = m_progress;
    setProgress({.from = position, .at = m_ui.clock.elapsed(), .isPaused = isPaused});
    const ChangeResult result = co_await ask(call, more);
    const ApiReply &reply = result.reply;
    // An older service can't seek. Agreed: the user isn't told, and sees the position that he chose.
    const bool isUnknownThere = call == "seek_user_song" && reply.json["error"] == "endpoint_not_found";
    if (reply.isSuccess() || isUnknownThere || !isPlaying())
        co_return;
    setProgress(before);
    tellFailure(userSongsErrorText(m_ui, reply));
}

// The right to play

void OwnSong::onStageChanged()
{
    if (m_mayBeHeard && !canPlayOwnSong())
        run(silence());
    Q_EMIT changed();
}

// The service goes on playing even when the request to stop fails, and without the microphone the user has no button to
// stop it. So this tries until the song is silent.
Task<> OwnSong::silence()
{
    while (m_mayBeHeard && !canPlayOwnSong()) {
        const bool isOver = co_await askToStop();
        if (!isOver)
            co_await m_ui.clock.sleep(5s);
    }
}
