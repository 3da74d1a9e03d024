#include "RoomSongs.h"

#include "base/Json.h"

#include <QFileInfo>

using namespace std::chrono_literals;

static constexpr qint64 largestSong = 15'728'640;

RoomSongs::RoomSongs(const Ui &ui, PanelActions &actions, Floor &floor, FilePicker &files)
    : m_ui(ui), m_actions(actions), m_floor(floor), m_files(files)
{
}

void RoomSongs::tell(const Outcome &outcome) const
{
    m_ui.notices.showSnackBar(outcome.text, outcome.color, 4s);
}

void RoomSongs::fetchRoomMusicEnabled()
{
    if (!m_actions.calls().hasSession())
        return;
    m_errorText.clear();
    m_loading.restart(load());
    Q_EMIT changed();
}

Task<> RoomSongs::load()
{
    const ApiReply reply = co_await m_actions.calls().post("get_room_songs");
    const QJsonValue songs = reply.json["songs"];
    if (reply.isSuccess() && (songs.isArray() || songs.isNull() || songs.isUndefined())) {
        m_isKnown = true;
        applyRoomMusicEnabled(reply.json["music_enabled"] == QJsonValue(true));
        m_maxSongs = int(jsonInteger(reply.json["max_songs"]).value_or(20));
        m_songs = m_stored = jsonList(songs, readSong);
    } else {
        m_errorText = refusalText(reply, m_ui.text("admin.load_failed"));
    }
    Q_EMIT changed();
}

// What is still on its way would be older.
void RoomSongs::edit(const QList<Song> &songs)
{
    m_loading.end();
    m_songs = songs;
    Q_EMIT changed();
}

// The switch

void RoomSongs::setRoomMusicEnabled(bool isEnabled)
{
    if (!m_switching.isRunning())
        m_switching.run(switchMusic(isEnabled));
}

// The room shows at once whether music plays.
void RoomSongs::applyRoomMusicEnabled(bool isEnabled)
{
    m_isMusicEnabled = isEnabled;
    m_floor.applyRoomMusicEnabled(isEnabled);
}

Task<> RoomSongs::switchMusic(bool isEnabled)
{
    applyRoomMusicEnabled(isEnabled);
    edit(m_songs);
    const QJsonObject question{{"enabled", isEnabled}};
    const ApiReply reply = co_await m_actions.calls().post("toggle_room_music", question);
    if (reply.isSuccess())
        co_return;
    applyRoomMusicEnabled(!isEnabled);
    tell(Outcome::failed(refusalText(reply, m_ui.text("admin.settings_save_failed"))));
    Q_EMIT changed();
}

// A new song

void RoomSongs::addRoomSong()
{
    if (m_songs.size() >= m_maxSongs)
        m_ui.notices.showSnackBar(m_ui.text("admin.songs.max_reached", {{"max", m_maxSongs}}), Outcome::orange, 4s);
    else if (!m_adding.isRunning())
        m_adding.run(chooseSong());
}

Task<> RoomSongs::chooseSong()
{
    const FileWish wish = songWish(m_ui.text("admin.songs.add_song"));
    const QString path = co_await m_files.pickFile(wish);
    if (path.isEmpty())
        co_return;
    if (QFileInfo(path).size() > largestSong) {
        tell(Outcome::failed(m_ui.text("admin.songs.file_too_large")));
        co_return;
    }
    const QString title = co_await askSongTitle(m_ui, "admin.songs.", path);
    if (title.isEmpty() || !m_actions.calls().hasSession())
        co_return;
    m_isUploading = true;
    Q_EMIT changed();
    const Outcome outcome = co_await upload(path, title);
    m_isUploading = false;
    tell(outcome);
    Q_EMIT changed();
}

Task<Outcome> RoomSongs::upload(QString path, QString title)
{
    const FileUpload form = songForm(m_actions.calls().addresses().buildApiUrl("upload_room_song"), path, title);
    const ApiReply reply = co_await m_actions.calls().postFile(form);
    const auto added = readSong(reply.json["song"].toObject());
    if (!reply.isSuccess() || !reply.json["song"].isObject())
        co_return Outcome::failed(refusalText(reply, m_ui.text("admin.songs.upload_failed")));
    m_stored << *added;
    edit(m_songs + QList{*added});
    co_return Outcome::done(m_ui.text("admin.songs.uploaded"));
}

// One that goes

void RoomSongs::deleteRoomSong(const Song &song)
{
    m_deleting.run(askAndDelete(song));
}

Task<> RoomSongs::askAndDelete(Song song)
{
    const bool isSure = co_await askToDelete(m_ui, "admin.songs.", song);
    if (!isSure)
        co_return;
    const QJsonObject which{{"song_id", song.id}};
    const ApiReply reply = co_await m_actions.calls().post("delete_room_song", which);
    if (!reply.isSuccess())
        co_return;
    const auto isIt = [&](const Song &each) { return each.id == song.id; };
    m_stored.removeIf(isIt);
    QList<Song> rest = m_songs;
    rest.removeIf(isIt);
    edit(rest);
}

// Their order

void RoomSongs::reorderRoomSongs(int song, int before)
{
    const int to = song < before ? before - 1 : before;
    if (song < 0 || song >= m_songs.size() || to < 0 || to >= m_songs.size() || to == song)
        return;
    QList<Song> songs = m_songs;
    songs.move(song, to);
    edit(songs);
    m_ordering.restart(tellOrder()); // it names all of them, so the one before doesn't count any more
}

Task<> RoomSongs::tellOrder()
{
    QJsonArray ids;
    for (const Song &song : std::as_const(m_songs))
        ids << song.id;
    const QJsonObject order{{"song_ids", ids}};
    const ApiReply reply = co_await m_actions.calls().post("reorder_room_songs", order);
    if (reply.isSuccess()) {
        m_stored = m_songs;
        co_return;
    }
    edit(m_stored);
    tell(Outcome::failed(refusalText(reply, m_ui.text("admin.settings_save_failed"))));
}
