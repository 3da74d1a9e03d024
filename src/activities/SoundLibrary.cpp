/*
 * Connects the list of the user's songs with the one being played in the current room, and serves
 * both to the dialog. A choice in a row either starts the song or, after a question to the user,
 * stops and deletes it. When the user leaves, the song that was playing is handed to a flow that
 * goes on asking the service to stop it after the stay has ended.
 */
#include "SoundLibrary.h"

#include "base/Numbers.h"
#include "services/RefusalText.h"

using namespace std::chrono_literals;

SoundLibrary::SoundLibrary(const Ui &ui, ServiceApi &api, SecureSessionStore &sessionStore, FilePicker &files,
                           RoomController &room)
    : m_ui(ui), m_api(api), m_songs(m_ui, api, sessionStore, files),
      m_rows([](const Song &song) { return song.card(); },
             [this](const Song &song, const QString &entry) { choose(song, entry); }),
      m_parts(
          room, [this](RoomSession &stay) { return makeParts(stay); },
          [this] {
              // The dialog's ownSong follows roomChanged(), but canPlay and playingRow are
              // computed from that object and follow changed(), so a new room needs both signals.
              Q_EMIT roomChanged();
              Q_EMIT changed();
          })
{
    connect(&m_songs, &UserSongs::changed, this, &SoundLibrary::onSongsChanged);
    ui.openers.offer("sound_library", {.icon = "library-music", .color = 0x673AB7, .text = "room.menu.sound_library"},
                     [this](const QVariantMap &) { m_parts->showing.restart(showSoundLibrary()); });
}

std::unique_ptr<SoundLibrary::Parts> SoundLibrary::makeParts(RoomSession &session)
{
    auto parts = std::make_unique<Parts>(m_ui, m_api, session);
    connect(&parts->ownSong, &OwnSong::changed, this, &SoundLibrary::changed);
    return parts;
}

void SoundLibrary::onSongsChanged()
{
    m_rows.show(m_songs.songs());
    Q_EMIT changed();
}

static QString outOf(const QString &used, const QString &most)
{
    return most.isEmpty() ? used : used + " / " + most;
}

QString SoundLibrary::storage() const
{
    const qint64 most = m_songs.maxBytes();
    return outOf(formatByteSize(m_songs.usedBytes()), most > 0 ? formatByteSize(most) : QString());
}

QString SoundLibrary::files() const
{
    const int most = m_songs.maxSongs();
    return outOf(QString::number(m_songs.songs().size()), most > 0 ? QString::number(most) : QString());
}

int SoundLibrary::playingRow() const
{
    const QList<Song> &songs = m_songs.songs();
    // The position in songs() serves as the row's number because onSongsChanged() gives the rows
    // this same list in the same order.
    const auto playing =
        std::find_if(songs.begin(), songs.end(), [this](const Song &song) { return ownSong()->isPlaying(song); });
    return playing == songs.end() ? -1 : int(playing - songs.begin());
}

Task<> SoundLibrary::showSoundLibrary()
{
    reload();
    co_await m_ui.dialogs.showAppDialog("SoundLibraryDialog");
}

void SoundLibrary::choose(const Song &song, const QString &entry)
{
    if (entry == "delete")
        m_parts->deleting.run(deleteSong(song));
    else
        ownSong()->playUserSong(song);
}

Task<> SoundLibrary::deleteSong(Song song)
{
    // The song is held by value, since the list may be loaded anew while the user makes up his
    // mind. Playing ends before the deletion is sent.
    const bool isSure = co_await askToDelete(m_ui, "user_songs.", song);
    if (!isSure)
        co_return;
    co_await ownSong()->stopBeforeDeletion(song);
    co_await m_songs.deleteUserSong(song);
}

void SoundLibrary::leaving()
{
    const auto song = ownSong()->stopWhenLeaving();
    if (!song)
        return;
    const std::chrono::milliseconds rest(ownSong()->duration() - qint64(ownSong()->position()));
    // A song of 180,000 ms left at 60,000 is asked about for another 120 s. Without a known
    // duration the limit is an hour.
    const Clock::Duration end = m_ui.clock.elapsed() + (ownSong()->duration() > 0 ? rest : 1h);
    m_leaving.run(stopSong(m_api.addresses().buildApiUrl("stop_user_song"), *song, end));
}

// The user may have left because his network is gone, and the service goes on playing without him. So this asks until
// the service answers, the song must be over, or he plays another one in that room.
Task<> SoundLibrary::stopSong(QString address, QJsonObject song, Clock::Duration end)
{
    // ownSong() is fetched anew for each check, as by then the user may be in a room with other
    // parts. A song in a different room doesn't end the requests for this one.
    const auto isPlayingAnew = [&] {
        const auto newSong = ownSong()->stopWhenLeaving();
        return newSong && newSong->value("room_number") == song["room_number"];
    };
    do {
        const ApiReply reply = co_await m_api.postJson(address, song, 10s, ServiceApi::once);
        const bool isDone = !reply.failure; // whatever it answers
        // A refusal counts as an answer unless isTurnedAway() holds. Then, as after a lost
        // connection, the loop asks again, unless the session is over.
        const bool isAnswered = isDone || (resultOf(reply) == ChangeResult::Refused && !isTurnedAway(reply));
        if (isAnswered || isSessionOver(reply))
            co_return;
        // The end and the new song are checked after the pause, just before the next request, so a
        // song started during the pause isn't stopped by it. The first request goes out even when
        // no time is left.
        co_await m_ui.clock.sleep(5s);
    } while (m_ui.clock.elapsed() < end && !isPlayingAnew());
}
