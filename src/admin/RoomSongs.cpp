#include "RoomSongs.h"

#include "base/Json.h"

#include <QFileInfo>

using namespace std::chrono_literals;

static constexpr qint64 largestSong = 15'728'640; // in bytes: 15 MB

RoomSongs::RoomSongs(const Ui &ui, PanelActions &actions, Floor &floor, FilePicker &files)
    : m_ui(ui), m_actions(actions), m_floor(floor), m_files(files)
{}

void RoomSongs::loadSongs()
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
    if (reply.isSuccess() && isListOrAbsent(songs)) {
        m_isKnown = true;
        applyRoomMusicEnabled(reply.json["music_enabled"] == QJsonValue(true));
        m_maxSongs = int(jsonInteger(reply.json["max_songs"]).value_or(20));
        m_songs = m_stored = jsonList(songs, readSong);
    } else {
        m_errorText = refusalText(m_ui.texts, reply, m_ui.text("admin.load_failed"));
    }
    Q_EMIT changed();
}

Task<std::optional<bool>> RoomSongs::look(Check isSo) const
{
    const auto read = [isSo](const QJsonObject &reply) {
        const QJsonValue songs = reply["songs"];
        return isListOrAbsent(songs) ? std::optional(isSo(jsonList(songs, readSong))) : std::nullopt;
    };
    return m_actions.calls().look("get_room_songs", read);
}

// Changes the list in this program. A reply that is still on its way would bring the old list back, so it is cancelled.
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

// This program takes the new state at once, before the service has answered. The others learn it from the service.
void RoomSongs::applyRoomMusicEnabled(bool isEnabled)
{
    m_isMusicEnabled = isEnabled;
    m_floor.applyRoomMusicEnabled(isEnabled);
}

Task<> RoomSongs::switchMusic(bool isEnabled)
{
    applyRoomMusicEnabled(isEnabled);
    edit(m_songs); // the songs stay the same, but a reply that is on its way would bring the old switch back
    Change change;
    change.tries = 2;
    change.send = [this, isEnabled] {
        return m_actions.calls().postOnce("toggle_room_music", {{"enabled", isEnabled}});
    };
    change.holds = [this, isEnabled] {
        return m_actions.calls().look("get_room_songs", [isEnabled](const QJsonObject &reply) {
            return std::optional(reply["music_enabled"].toBool() == isEnabled);
        });
    };
    const ChangeResult result = co_await makeChange(m_ui.clock, change);
    if (result.isDone())
        co_return;
    applyRoomMusicEnabled(!isEnabled);
    Outcome::of(m_ui, result, {}, m_ui.text("admin.settings_save_failed")).tell(m_ui);
    loadSongs(); // somebody else may have switched it
}

// Adding

void RoomSongs::addRoomSong()
{
    if (m_songs.size() >= m_maxSongs)
        m_ui.notices.showSnackBar(m_ui.text("admin.songs.max_reached", {{"max", m_maxSongs}}), Notices::Warning, 4s);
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
        Outcome::failed(m_ui.text("admin.songs.file_too_large")).tell(m_ui);
        co_return;
    }
    const QString title = co_await askSongTitle(m_ui, "admin.songs.", path);
    if (title.isEmpty() || !m_actions.calls().hasSession())
        co_return;
    m_isUploading = true;
    Q_EMIT changed();
    const Outcome outcome = co_await upload(path, title);
    m_isUploading = false;
    outcome.tell(m_ui);
    Q_EMIT changed();
}

Task<Outcome> RoomSongs::upload(QString path, QString title)
{
    const FileUpload form = songForm(m_actions.calls().addresses().buildApiUrl("upload_room_song"), path, title);
    const QList<Song> before = m_stored;
    Change change;
    change.send = [this, form] { return m_actions.calls().postFile(form); };
    change.holds = [this, before, title] {
        return look([before, title](const QList<Song> &now) {
            return std::any_of(now.begin(), now.end(), [&](const Song &song) {
                const auto isIt = [&](const Song &known) { return known.id == song.id; };
                return song.title == title && std::none_of(before.begin(), before.end(), isIt);
            });
        });
    };
    const ChangeResult result = co_await makeChange(m_ui.clock, change);
    const QJsonValue song = result.reply.json["song"];
    // Agreed: a success without the song counts as a failure.
    if (result.reply.isSuccess() && !song.isObject())
        co_return Outcome::failed(m_ui.text("admin.songs.upload_failed"));
    if (result.isDone() && song.isObject()) {
        const Song added = readSong(song.toObject());
        m_stored << added;
        edit(m_songs + QList{added});
    } else if (result.kind != ChangeResult::Refused) {
        loadSongs(); // the list shows whether the song has arrived
    }
    co_return Outcome::of(m_ui, result, m_ui.text("admin.songs.uploaded"), m_ui.text("admin.songs.upload_failed"));
}

// Deleting

void RoomSongs::deleteRoomSong(const Song &song)
{
    m_deleting.run(askAndDelete(song));
}

Task<> RoomSongs::askAndDelete(Song song)
{
    const bool isSure = co_await askToDelete(m_ui, "admin.songs.", song);
    if (!isSure)
        co_return;
    const auto isIt = [id = song.id](const Song &each) { return each.id == id; };
    Change change;
    change.tries = 2;
    change.looksWhenRefused = true;
    change.send = [this, song] { return m_actions.calls().postOnce("delete_room_song", {{"song_id", song.id}}); };
    change.holds = [this, isIt] {
        return look([isIt](const QList<Song> &now) { return std::none_of(now.begin(), now.end(), isIt); });
    };
    const ChangeResult result = co_await makeChange(m_ui.clock, change);
    if (!result.isDone()) {
        Outcome::of(m_ui, result, {}, m_ui.text("admin.songs.delete_failed")).tell(m_ui);
        loadSongs();
        co_return;
    }
    m_stored.removeIf(isIt);
    QList<Song> rest = m_songs;
    rest.removeIf(isIt);
    edit(rest);
}

// Sorting

void RoomSongs::reorderRoomSongs(int song, int before)
{
    const int to = song < before ? before - 1 : before;
    if (song < 0 || song >= m_songs.size() || to < 0 || to >= m_songs.size() || to == song)
        return;
    QList<Song> songs = m_songs;
    songs.move(song, to);
    edit(songs);
    m_ordering.restart(tellOrder()); // each request names all songs, so an earlier one can be cancelled
}

Task<ChangeResult> RoomSongs::sendOrder(QList<Song> songs) const
{
    QJsonArray ids;
    for (const Song &song : std::as_const(songs))
        ids << song.id;
    Change change;
    change.tries = 2;
    change.send = [this, ids] { return m_actions.calls().postOnce("reorder_room_songs", {{"song_ids", ids}}); };
    change.holds = [this, ids] {
        return look([ids](const QList<Song> &now) {
            return std::equal(now.begin(), now.end(), ids.begin(), ids.end(),
                              [](const Song &song, const QJsonValue &id) { return song.id == id; });
        });
    };
    return makeChange(m_ui.clock, std::move(change));
}

// The service refuses an order whose songs aren't exactly those that it has. When somebody else has added or deleted
// songs, the user's order is applied to the present ones and sent again.
Task<> RoomSongs::tellOrder()
{
    ChangeResult result = co_await sendOrder(m_songs);
    if (result.kind == ChangeResult::Refused) {
        const ApiReply reply = co_await m_actions.calls().post("get_room_songs");
        QList<Song> now = jsonList(reply.json["songs"], readSong);
        const auto place = [this](const Song &song) {
            const auto isIt = [&](const Song &each) { return each.id == song.id; };
            // Songs that the user doesn't have yet come last.
            return std::find_if(m_songs.cbegin(), m_songs.cend(), isIt) - m_songs.cbegin();
        };
        const QList<Song> stored = now;
        std::stable_sort(now.begin(), now.end(),
                         [&](const Song &one, const Song &other) { return place(one) < place(other); });
        const auto isKnown = [&](const Song &song) { return place(song) < m_songs.size(); };
        const bool isSameList = now.size() == m_songs.size() && std::all_of(now.begin(), now.end(), isKnown);
        if (reply.isSuccess() && isListOrAbsent(reply.json["songs"]) && !isSameList) {
            m_stored = stored;
            edit(now);
            result = co_await sendOrder(now);
        }
    }
    if (result.isDone()) {
        m_stored = m_songs;
        co_return;
    }
    edit(m_stored);
    Outcome::of(m_ui, result, {}, m_ui.text("admin.settings_save_failed")).tell(m_ui);
    loadSongs();
}
