/*
 * Keeps two lists of the room's songs: m_songs as the tab shows them, and m_stored as the service
 * last had them, to which a failed order falls back. A change consists of a request and a look at
 * the service that tells whether the change has taken effect. It runs among the account's changes,
 * under one matter for uploads and another for the switch, deletions and orders. Because it can
 * outlast this object, the functions handed over hold copies and never `this`. A failed switch,
 * deletion or order loads the list again.
 */
#include "RoomSongs.h"

#include "base/Json.h"

#include <QFileInfo>

static constexpr qint64 largestSong = 15'728'640; // in bytes: 15 MB

// Uploads have their own matter, so isUploading() stays false during other changes, and load()
// doesn't wait for an upload.
static constexpr const char *upload = "songs/upload", *list = "songs/list"; // for ModerationCalls::matter()

using Check = std::function<bool(const QList<Song> &)>;

// Asks the service for its present list.
static Task<std::optional<bool>> look(ModerationCalls calls, Check isSo)
{
    const auto read = [isSo](const QJsonObject &reply) {
        const QJsonValue songs = reply["songs"];
        return isListOrAbsent(songs) ? std::optional(isSo(jsonList(songs, readSong))) : std::nullopt;
    };
    co_return co_await calls.look("get_room_songs", read);
}

RoomSongs::RoomSongs(const Ui &ui, PanelActions &actions, Floor &floor, FilePicker &files)
    : m_ui(ui), m_actions(actions), m_floor(floor), m_files(files)
{
    connect(&ui.changes, &AccountChanges::changed, this, [this](const QString &matter) {
        if (matter != m_actions.calls().matter(upload))
            return;
        // While m_adding runs, chooseSong() is still waiting for the result and updates the list
        // itself.
        if (!isUploading() && !m_adding.isRunning())
            loadSongs(); // it was begun before he left the room
        Q_EMIT changed();
    });
}

bool RoomSongs::isUploading() const
{
    return m_ui.changes.isUnderWay(m_actions.calls().matter(upload));
}

// Belongs to the user's account.
Eventual<ChangeResult> RoomSongs::send(const char *what, const Change &change, const Telling &tell) const
{
    const auto make = [ui = Ui(m_ui), change] { return makeChange(ui.clock, change); };
    return m_ui.changes.run<ChangeResult>(m_actions.calls().matter(what), make,
                                          [ui = Ui(m_ui), tell](const ChangeResult &result) { tell(ui, result); });
}

// For changes that the tab itself shows when they are done
RoomSongs::Telling RoomSongs::onlyUnseen(const char *refused) const
{
    // The pointer becomes null when the tab is destroyed, even if that happens after the change
    // was begun. A failure is told either way, a success only when no tab is left to show it.
    return [refused, view = m_view](const Ui &ui, const ChangeResult &result) {
        if (!result.isDone())
            Outcome::of(ui, result, {}, ui.text(refused)).tell(ui);
        else if (!view)
            ui.tellDone();
    };
}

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
    // Without this wait the reply could show the list from before a change that is still under
    // way.
    co_await m_ui.changes.settled(m_actions.calls().matter(list));
    const ApiReply reply = co_await m_actions.calls().post("get_room_songs");
    const QJsonValue songs = reply.json["songs"];
    if (reply.isSuccess() && isListOrAbsent(songs)) {
        m_isKnown = true;
        // Anything but a JSON true, a missing value included, counts as switched off.
        applyRoomMusicEnabled(reply.json["music_enabled"] == QJsonValue(true));
        m_maxSongs = int(jsonInteger(reply.json["max_songs"]).value_or(20));
        m_songs = m_stored = jsonList(songs, readSong);
    } else {
        // The songs and m_isKnown stay as they were, so a list loaded earlier remains in view
        // beside the error.
        m_errorText = refusalText(m_ui.texts, reply, m_ui.text("admin.load_failed"));
    }
    Q_EMIT changed();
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
    // A second switch is ignored, not queued, while the first is still waiting for its result.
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
    const ModerationCalls calls = m_actions.calls().lasting();
    // The request names the wanted state instead of merely flipping it, so a second try asks for
    // the same thing.
    change.send = [calls, isEnabled] { return calls.postOnce("toggle_room_music", {{"enabled", isEnabled}}); };
    change.holds = [calls, isEnabled] {
        return calls.look("get_room_songs", [isEnabled](const QJsonObject &reply) {
            return std::optional(reply["music_enabled"].toBool() == isEnabled);
        });
    };
    const ChangeResult result = co_await send(list, change, onlyUnseen("admin.settings_save_failed"));
    if (result.isDone())
        co_return;
    applyRoomMusicEnabled(!isEnabled);
    loadSongs(); // somebody else may have switched it
}

// Adding

void RoomSongs::addRoomSong()
{
    if (m_songs.size() >= m_maxSongs)
        m_ui.refuse("admin.songs.max_reached", {{"max", m_maxSongs}});
    else if (!m_adding.isRunning() && !isUploading())
        m_adding.run(chooseSong());
}

Task<> RoomSongs::chooseSong()
{
    const FileWish wish = songWish(m_ui.text("admin.songs.add_song"));
    // An empty path or title means that he gave up, and nothing is sent.
    const QString path = co_await m_files.pickFile(wish);
    if (path.isEmpty())
        co_return;
    if (QFileInfo(path).size() > largestSong) {
        Outcome::failed(m_ui.text("admin.songs.file_too_large")).tell(m_ui);
        co_return;
    }
    const QString title = co_await askSongTitle(m_ui, "admin.songs.", path);
    // The session is tested here because it may have ended while the questions were open.
    if (title.isEmpty() || !m_actions.calls().hasSession())
        co_return;
    const ModerationCalls calls = m_actions.calls().lasting();
    const FileUpload form = songForm(calls.addresses().buildApiUrl("upload_room_song"), path, title);
    Change change;
    change.send = [calls, form] { return calls.postFile(form); };
    // The title alone proves nothing, as an older song may have the same one. The upload has
    // arrived when a song with this title has an id that wasn't stored before. Example: songs 1
    // and 2 were stored, and 2 has this title; if the service now has 1, 2 and 3, and 3 has it
    // too, the answer is yes, but with 1 and 2 alone it is no.
    change.holds = [calls, before = m_stored, title] {
        return look(calls, [before, title](const QList<Song> &now) {
            return std::any_of(now.begin(), now.end(), [&](const Song &song) {
                const auto isIt = [&](const Song &known) { return known.id == song.id; };
                return song.title == title && std::none_of(before.begin(), before.end(), isIt);
            });
        });
    };
    const Telling tell = [](const Ui &ui, const ChangeResult &result) {
        const QString failed = ui.text("admin.songs.upload_failed");
        // Agreed: a success without the song counts as a failure.
        const bool isMissing = result.reply.isSuccess() && !result.reply.json["song"].isObject();
        (isMissing ? Outcome::failed(failed) : Outcome::of(ui, result, ui.text("admin.songs.uploaded"), failed))
            .tell(ui);
    };
    const ChangeResult result = co_await send(upload, change, tell);
    const QJsonValue song = result.reply.json["song"];
    // A change can be done without a song in the reply, when the look has found it after the
    // request failed; then the list is loaded. After a refusal, or a success without a song, the
    // list stays as it is.
    if (result.isDone() && song.isObject()) {
        const Song added = readSong(song.toObject());
        // Both lists get the song, or a failed order would drop it when it falls back to m_stored.
        m_stored << added;
        edit(m_songs + QList{added});
    } else if (result.kind != ChangeResult::Refused && !result.reply.isSuccess()) {
        loadSongs(); // the list shows whether the song has arrived
    }
}

// Deleting

void RoomSongs::deleteRoomSong(const Song &song)
{
    m_deleting.run(askAndDelete(song));
}

// The song is taken by value, because a reference could dangle while the coroutine waits.
Task<> RoomSongs::askAndDelete(Song song)
{
    const bool isSure = co_await askToDelete(m_ui, "admin.songs.", song);
    if (!isSure)
        co_return;
    const auto isIt = [id = song.id](const Song &each) { return each.id == id; };
    Change change;
    change.tries = 2;
    // A refusal may just mean that the song is already gone, and its absence is what was wanted.
    change.looksWhenRefused = true;
    const ModerationCalls calls = m_actions.calls().lasting();
    change.send = [calls, song] { return calls.postOnce("delete_room_song", {{"song_id", song.id}}); };
    change.holds = [calls, isIt] {
        return look(calls, [isIt](const QList<Song> &now) { return std::none_of(now.begin(), now.end(), isIt); });
    };
    const Telling tell = [](const Ui &ui, const ChangeResult &result) {
        Outcome::of(ui, result, ui.text("admin.songs.deleted"), ui.text("admin.songs.delete_failed")).tell(ui);
    };
    const ChangeResult result = co_await send(list, change, tell);
    if (!result.isDone()) {
        loadSongs();
        co_return;
    }
    // The song is removed from the lists as they are now, since they may have changed while the
    // service was answering.
    m_stored.removeIf(isIt);
    QList<Song> rest = m_songs;
    rest.removeIf(isIt);
    edit(rest);
}

// Sorting

void RoomSongs::reorderRoomSongs(int song, int before)
{
    // `before` counts the rows with the song still in its place. Taking the song out moves the
    // rows below it up by one: song 1 put before row 4 ends at 3, while song 3 put before row 1
    // ends at 1. For song 1, both 1 and 2 mean that it stays.
    const int to = song < before ? before - 1 : before;
    if (song < 0 || song >= m_songs.size() || to < 0 || to >= m_songs.size() || to == song)
        return;
    QList<Song> songs = m_songs;
    songs.move(song, to);
    edit(songs);
    // Has to come before tellOrder(), so that orders still waiting for their turn find themselves
    // outdated.
    ++*m_orders;
    m_ordering.restart(tellOrder());
}

static Task<ChangeResult> sendOrder(Ui ui, ModerationCalls calls, QList<Song> songs)
{
    QJsonArray ids;
    for (const Song &song : std::as_const(songs))
        ids << song.id;
    Change change;
    change.tries = 2;
    change.send = [calls, ids] { return calls.postOnce("reorder_room_songs", {{"song_ids", ids}}); };
    change.holds = [calls, ids] {
        return look(calls, [ids](const QList<Song> &now) {
            // Lists of different lengths aren't equal, so a song added or deleted by somebody else
            // makes this false.
            return std::equal(now.begin(), now.end(), ids.begin(), ids.end(),
                              [](const Song &song, const QJsonValue &id) { return song.id == id; });
        });
    };
    co_return co_await makeChange(ui.clock, change);
}

namespace {

struct SongOrder {
    bool isOutdated = false; // the user has made another one since
    ChangeResult result = {};
    QList<Song> songs = {}; // as the service was told them
};

} // namespace

// The service refuses an order whose songs aren't exactly those that it has. When somebody else has added or deleted
// songs, the user's order is applied to the present ones and sent again.
static Task<SongOrder> mergeAndSendOrder(Ui ui, ModerationCalls calls, QList<Song> songs)
{
    SongOrder order;
    order.songs = songs;
    order.result = co_await sendOrder(ui, calls, songs);
    if (order.result.kind != ChangeResult::Refused)
        co_return order;
    const ApiReply reply = co_await calls.post("get_room_songs");
    QList<Song> now = jsonList(reply.json["songs"], readSong);
    // A song that isn't found gets the place songs.size(), behind the others. Example: the user
    // has 3, 1, 2 and the service 1, 2, 4, 3; the places are 1, 2, 3, 0, which sorts to 3, 1, 2,
    // 4. The stable sort keeps several new songs in the service's order.
    const auto place = [&songs](const Song &song) {
        const auto isIt = [&](const Song &each) { return each.id == song.id; };
        // Songs that the user doesn't have yet come last.
        return std::find_if(songs.cbegin(), songs.cend(), isIt) - songs.cbegin();
    };
    std::stable_sort(now.begin(), now.end(),
                     [&](const Song &one, const Song &other) { return place(one) < place(other); });
    const auto isKnown = [&](const Song &song) { return place(song) < songs.size(); };
    // If the service has the same songs as the user, the refusal had another cause, and the order
    // isn't sent again.
    const bool isSameList = now.size() == songs.size() && std::all_of(now.begin(), now.end(), isKnown);
    if (reply.isSuccess() && isListOrAbsent(reply.json["songs"]) && !isSameList) {
        order.songs = now;
        order.result = co_await sendOrder(ui, calls, now);
    }
    co_return order;
}

// Each order names all songs, so only the latest has to be sent, after those that are on their way.
static Task<SongOrder> inTurn(Ui ui, ModerationCalls calls, QList<Song> songs, Turns turns, std::shared_ptr<int> orders)
{
    // Noted before the wait and compared after it. Example: orders 2, 3 and 4 are made while 1 is
    // being sent; when their turns come the counter is at 4, so 2 and 3 give up and 4 is sent. The
    // counter is shared because RoomSongs may be gone by then.
    const int number = *orders;
    // Not read again, but it must live until the order has been sent, as it holds back the next
    // one.
    const auto turn = co_await turns.next();
    if (number != *orders)
        co_return SongOrder{.isOutdated = true};
    co_return co_await mergeAndSendOrder(ui, calls, songs);
}

Task<> RoomSongs::tellOrder()
{
    const auto send = [ui = Ui(m_ui), calls = m_actions.calls().lasting(), songs = m_songs, turns = m_turns,
                       orders = m_orders] { return inTurn(ui, calls, songs, turns, orders); };
    const auto tell = [ui = Ui(m_ui), tell = onlyUnseen("admin.settings_save_failed")](const SongOrder &order) {
        // An outdated order has no result of its own to tell.
        if (!order.isOutdated)
            tell(ui, order.result);
    };
    const SongOrder order = co_await m_ui.changes.run<SongOrder>(m_actions.calls().matter(list), send, tell);
    if (order.isOutdated)
        co_return;
    if (order.result.isDone()) {
        // After a merge these can differ from what the user arranged, so the tab takes them over
        // too.
        m_stored = order.songs;
        edit(m_stored);
        co_return;
    }
    // Shows the last list known from the service until the load brings the present one.
    edit(m_stored);
    loadSongs();
}
