/*
 * Loads, uploads and deletes the songs of the account whose session token is stored. Loading
 * replaces the whole list, while a finished upload or deletion is worked into it through
 * setSongs() where possible. Both changes run under a key in AccountChanges, and their callbacks
 * update the list and tell the user the outcome. Each change also brings a check that reads the
 * service's list again to find out whether it has taken effect.
 */
#include "UserSongs.h"

#include "base/Json.h"
#include "services/Change.h"
#include "services/RefusalText.h"
#include "ui/MemberSignIn.h"

using namespace std::chrono_literals;

static void tellFailure(const Ui &ui, const ChangeResult &result, const QString &otherwise)
{
    const QString reason = result.kind == ChangeResult::Unknown ? ui.text("error.outcome_unknown")
                                                                : userSongsErrorText(ui, result.reply, otherwise);
    ui.notices.showSnackBar(reason, Notices::Failure);
}

// `otherwise` is used only for a file error and for a refusal without a readable reason. Any other
// failure gets the text for the network or for the service.
QString userSongsErrorText(const Ui &ui, const ApiReply &reply, const QString &otherwise)
{
    const QString error = reply.json["error"].toString();
    if (error == "file_error") // it never reached the service
        return ui.text(otherwise);
    if (resultOf(reply) != ChangeResult::Refused)
        return ui.text(error == "network_error" ? "user_songs.network_error" : "user_songs.server_error");
    return error == "endpoint_not_found" ? ui.text("user_songs.server_not_updated")
                                         : refusalText(ui.texts, reply, ui.text(otherwise));
}

// All uploads share this key, so isUploading() can ask AccountChanges and needs no flag of its
// own.
static const QString uploading = "songs/new";

// A successful reply without "songs" still counts as an answer. One where it is something other
// than a list doesn't, and load() then keeps the list it has.
static bool isAnswer(const ApiReply &reply)
{
    return reply.isSuccess() && isListOrAbsent(reply.json["songs"]);
}

UserSongs::UserSongs(const Ui &ui, ServiceApi &api, SecureSessionStore &sessionStore, FilePicker &files)
    : m_ui(ui), m_api(api), m_sessionStore(sessionStore), m_files(files)
{
    // Other matters are ignored, since only isUploading() depends on these notices. A deletion is
    // announced by setSongs().
    connect(&ui.changes, &AccountChanges::changed, this, [this](const QString &matter) {
        if (matter == uploading)
            Q_EMIT changed();
    });
}

bool UserSongs::isUploading() const
{
    return m_ui.changes.isUnderWay(uploading);
}

void UserSongs::loadUserSongs()
{
    // This comes before the start because load() sets the text again when it fails.
    m_errorText.clear();
    m_loading.restart([this]() -> Task<> { co_await load(); });
    Q_EMIT changed();
}

// Loads the list of songs. Returns whether the service has answered.
Task<bool> UserSongs::load()
{
    const QString token = co_await m_sessionStore.readSessionToken();
    // With another token the old songs go before the request, so a failed load can't leave them
    // standing under the new account. With the same token a failure keeps the list and only sets
    // the error.
    if (std::exchange(m_owner, token) != token) {
        m_songs.clear();
        m_isKnown = false;
    }
    ApiReply reply;
    if (!token.isEmpty())
        reply = co_await ask(token);
    const bool isRead = isAnswer(reply);
    if (isRead) {
        m_isKnown = true;
        m_errorText.clear();
        m_songs = jsonList(reply.json["songs"], readSong);
        m_maxSongs = int(jsonInteger(reply.json["max_songs"]).value_or(0));
        const auto add = [](qint64 sum, const Song &song) { return sum + song.bytes; };
        const qint64 ofSongs = std::accumulate(m_songs.cbegin(), m_songs.cend(), qint64(0), add);
        // Without a total from the service the sizes are added up: songs of 300 and 500 bytes give
        // 800.
        m_usedBytes = jsonInteger(reply.json["total_bytes"]).value_or(ofSongs);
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
    // If the list was never loaded for this account, m_songs may hold just the song that was
    // added, so the full list is fetched.
    if (m_loading.isRunning() || !m_isKnown)
        loadUserSongs();
    Q_EMIT changed();
}

void UserSongs::uploadUserSong()
{
    // m_adding covers the time in which the user chooses, isUploading() the sending that follows,
    // when chooseSong() has already ended. Before the first load the limit is 0, so isFull()
    // doesn't hold anybody back.
    if (!m_adding.isRunning() && !isUploading() && !isFull())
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
    const QString token = co_await sessionToAct(m_ui, m_sessionStore);
    if (token.isEmpty())
        co_return;
    // Everything is captured by value, since chooseSong() returns while the upload is under way.
    // `before` keeps the list as it was when the upload began.
    const std::function<Task<ChangeResult>()> send = [this, token, path, title, before = m_songs] {
        return upload(token, path, title, before);
    };
    m_ui.changes.run<ChangeResult>(uploading, send, [this](const ChangeResult &result) { takeUploaded(result); });
}

Task<ApiReply> UserSongs::ask(QString token)
{
    const QJsonObject question{{"session_token", token}};
    return m_api.postJson(m_api.addresses().buildApiUrl("get_user_songs"), question);
}

// Whether there is such a song among those of the token's account; nothing when the service couldn't tell.
Task<std::optional<bool>> UserSongs::has(QString token, std::function<bool(const Song &)> isIt)
{
    // "Couldn't tell" must stay distinct from "not there", or a failed request would pass for a
    // missing song.
    const ApiReply reply = co_await ask(token);
    if (!isAnswer(reply))
        co_return std::nullopt;
    co_return std::ranges::any_of(jsonList(reply.json["songs"], readSong), isIt);
}

Task<ChangeResult> UserSongs::upload(QString token, QString path, QString title, QList<Song> before)
{
    FileUpload form = songForm(m_api.addresses().buildApiUrl("upload_user_song"), path, title);
    form.fields.prepend({"session_token", token});
    // The title alone isn't enough: with an "Intro" already in `before`, only another "Intro"
    // shows that the upload has arrived.
    const auto isNew = [&](const Song &song) { return song.title == title && !before.contains(song); };
    Change change;
    // These lambdas may refer to the locals, as this coroutine waits for makeChange() and keeps
    // them alive until then.
    change.send = [&] { return m_api.postMultipartFile(form); };
    change.holds = [&] { return has(token, isNew); };
    co_return co_await makeChange(m_ui.clock, std::move(change));
}

void UserSongs::takeUploaded(const ChangeResult &result)
{
    if (!result.isDone()) {
        tellFailure(m_ui, result, "user_songs.upload_failed");
        return;
    }
    // With the song in the reply, 1,000 used bytes and a song of 500 become 1,500 without a
    // request. Otherwise the list has to be loaded.
    if (const QJsonValue added = result.reply.json["song"]; added.isObject()) {
        const Song song = readSong(added.toObject());
        setSongs(m_songs + QList{song}, m_usedBytes + song.bytes);
    } else {
        loadUserSongs();
    }
    m_ui.notices.showSnackBar(m_ui.text("user_songs.uploaded"), Notices::Success);
}

Task<> UserSongs::deleteUserSong(Song song)
{
    const QString token = co_await sessionToAct(m_ui, m_sessionStore);
    if (token.isEmpty())
        co_return;
    const std::function<Task<ChangeResult>()> send = [this, token, song] { return erase(token, song); };
    m_ui.changes.run<ChangeResult>("songs/" + song.key(), send, [this, song](const ChangeResult &result) {
        const auto isIt = [&](const Song &each) { return each.id == song.id; };
        QList<Song> rest = m_songs;
        if (!result.isDone()) {
            tellFailure(m_ui, result, "user_songs.delete_failed");
            return;
        }
        // A load may have removed the song in the meantime. Its bytes are then already gone from
        // the total and mustn't be subtracted again.
        if (rest.removeIf(isIt) > 0)
            setSongs(rest, m_usedBytes - song.bytes);
        m_ui.notices.showSnackBar(m_ui.text("user_songs.deleted"), Notices::Success);
    });
}

Task<ChangeResult> UserSongs::erase(QString token, Song song)
{
    const QJsonObject question{{"session_token", token}, {"song_id", song.id}};
    Change change;
    change.tries = 3;
    change.send = [&] {
        return m_api.postJson(m_api.addresses().buildApiUrl("delete_user_song"), question, 10s, ServiceApi::once);
    };
    change.holds = [&]() -> Task<std::optional<bool>> {
        const auto isThere = co_await has(token, [&](const Song &each) { return each.id == song.id; });
        // The answer is turned round, because a song that is still there means that the deletion
        // hasn't taken effect. No answer stays no answer.
        co_return isThere ? std::optional(!*isThere) : std::nullopt;
    };
    co_return co_await makeChange(m_ui.clock, std::move(change));
}
