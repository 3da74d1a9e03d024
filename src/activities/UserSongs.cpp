#include "UserSongs.h"

#include "base/Json.h"
#include "services/Change.h"
#include "services/RefusalText.h"

using namespace std::chrono_literals;

QString userSongsErrorText(const Ui &ui, const ApiReply &reply, const QString &otherwise)
{
    const QString error = reply.json["error"].toString();
    if (resultOf(reply) != ChangeResult::Refused)
        return ui.text(error == "network_error" ? "user_songs.network_error" : "user_songs.server_error");
    return error == "endpoint_not_found" ? ui.text("user_songs.server_not_updated")
                                         : refusalText(ui.texts, reply, ui.text(otherwise));
}

void UserSongs::loadUserSongs()
{
    m_errorText.clear();
    m_loading.restart([this]() -> Task<> { co_await load(); });
    Q_EMIT changed();
}

// Loads the list of songs. Returns whether the service has answered.
Task<bool> UserSongs::load()
{
    const QString token = co_await m_sessionStore.readSessionToken();
    if (std::exchange(m_owner, token) != token) {
        m_songs.clear();
        m_isKnown = false;
    }
    const QJsonObject question{{"session_token", token}};
    ApiReply reply;
    if (!token.isEmpty())
        reply = co_await m_api.postJson(m_api.addresses().buildApiUrl("get_user_songs"), question);
    const QJsonValue songs = reply.json["songs"];
    const bool isRead = reply.isSuccess() && isListOrAbsent(songs);
    if (isRead) {
        m_isKnown = true;
        m_errorText.clear();
        m_songs = jsonList(songs, readSong);
        m_maxSongs = int(jsonInteger(reply.json["max_songs"]).value_or(0));
        m_usedBytes = jsonInteger(reply.json["total_bytes"]).value_or(0);
        m_maxBytes = jsonInteger(reply.json["max_bytes"]).value_or(0);
    } else {
        m_errorText = token.isEmpty() ? m_ui.text("rooms.session_expired") : userSongsErrorText(m_ui, reply);
    }
    Q_EMIT changed();
    co_return isRead;
}

// Changes the list in this program. A reply that is still on its way would bring the old list back, so it is cancelled.
void UserSongs::setSongs(const QList<Song> &songs, qint64 usedBytes)
{
    m_songs = songs;
    m_usedBytes = std::max<qint64>(usedBytes, 0);
    if (m_loading.isRunning() || !m_isKnown)
        loadUserSongs();
    Q_EMIT changed();
}

void UserSongs::uploadUserSong()
{
    if (!m_adding.isRunning() && !isFull())
        m_adding.run(chooseSong());
}

Task<> UserSongs::chooseSong()
{
    const FileWish wish = songWish(m_ui.text("user_songs.add_file"));
    const QString path = co_await m_files.pickFile(wish);
    if (path.isEmpty())
        co_return;
    const QString title = co_await askSongTitle(m_ui, "user_songs.", path);
    if (title.isEmpty())
        co_return;
    m_isUploading = true;
    Q_EMIT changed();
    co_await upload(path, title);
    m_isUploading = false;
    Q_EMIT changed();
}

Task<> UserSongs::upload(QString path, QString title)
{
    const QString token = co_await m_sessionStore.readSessionToken();
    FileUpload form = songForm(m_api.addresses().buildApiUrl("upload_user_song"), path, title);
    form.fields.prepend({"session_token", token});
    const QList<Song> before = m_songs;
    Change change;
    change.send = [&] { return m_api.postMultipartFile(form); };
    change.holds = [&]() -> Task<std::optional<bool>> {
        const bool isRead = co_await load();
        const auto isNew = [&](const Song &song) { return song.title == title && !before.contains(song); };
        co_return isRead ? std::optional(std::ranges::any_of(m_songs, isNew)) : std::nullopt;
    };
    const ChangeResult result = co_await makeChange(m_ui.clock, std::move(change));
    if (!result.isDone()) {
        m_ui.notices.showSnackBar(userSongsErrorText(m_ui, result.reply, "user_songs.upload_failed"), Notices::Failure);
        co_return;
    }
    if (const QJsonValue added = result.reply.json["song"]; added.isObject()) {
        const Song song = readSong(added.toObject());
        setSongs(m_songs + QList{song}, m_usedBytes + song.bytes);
    }
    m_ui.notices.showSnackBar(m_ui.text("user_songs.uploaded"), Notices::Success);
}

Task<> UserSongs::deleteUserSong(Song song)
{
    const QString token = co_await m_sessionStore.readSessionToken();
    const QJsonObject question{{"session_token", token}, {"song_id", song.id}};
    const auto isIt = [&](const Song &each) { return each.id == song.id; };
    Change change;
    change.tries = 3;
    change.send = [&] {
        return m_api.postJson(m_api.addresses().buildApiUrl("delete_user_song"), question, 10s, ServiceApi::once);
    };
    change.holds = [&]() -> Task<std::optional<bool>> {
        const bool isRead = co_await load();
        co_return isRead ? std::optional(std::ranges::none_of(m_songs, isIt)) : std::nullopt;
    };
    const ChangeResult result = co_await makeChange(m_ui.clock, std::move(change));
    if (!result.isDone()) {
        m_ui.notices.showSnackBar(userSongsErrorText(m_ui, result.reply, "user_songs.delete_failed"), Notices::Failure);
        co_return;
    }
    QList<Song> rest = m_songs;
    if (rest.removeIf(isIt) > 0)
        setSongs(rest, m_usedBytes - song.bytes);
}
