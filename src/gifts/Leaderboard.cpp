/*
 * Keeps one board of ranked givers per period and shows the chosen one in a sheet. Opening the
 * sheet or choosing a period leads through ask() to load(), which reuses a fresh reply or fetches
 * a new one, and rows() then turns the reply into what is displayed. A reply belongs to the
 * session token and the wallet state it was asked with, and a change of either makes it stale.
 * Leaving the room drops the replies, and a change of session closes the sheet.
 */
#include "Leaderboard.h"

#include "GiftNumbers.h"
#include "base/Enumerations.h"
#include "base/Identity.h"

#include <QScopeGuard>

using namespace std::chrono_literals;

Leaderboard::Leaderboard(const GiftNeeds &needs, GiftWallet &wallet, RoomController &room)
    : m_needs(needs), m_wallet(wallet), m_room(room)
{
    connect(&room, &RoomController::sessionChanged, this, [this] {
        m_dialog.end();
        setAsksForReceiver(false);
        if (m_room.session().isEmpty())
            forget(); // Agreed: whoever has left a room is shown newly loaded lists
        // isOn() depends on the room, so the offer made below may have opened or closed.
        m_needs.openers.update();
    });
    connect(&wallet, &GiftWallet::changed, this, [this] {
        // Counts the changes of the wallet, so that load() can tell whether a reply is from before
        // the latest one.
        ++m_walletState;
        if (!isOn())
            setAsksForReceiver(false);
    });
    needs.openers.offer("gift_leaderboard",
                        {.icon = "leaderboard",
                         .color = 0xF59E0B,
                         .text = "rooms.bottom.leaderboard",
                         .isOpen = [this](const QVariantMap &) { return isOn(); }},
                        [this](const QVariantMap &) { openGiftLeaderboard(); });
}

// Gifts may be switched off in the present room only; outside of rooms just the general switch counts.
bool Leaderboard::isOn() const
{
    return m_room.session().isEmpty() ? m_wallet.areGiftsEnabled()
                                      : m_wallet.areGiftsEnabledInRoom(m_room.roomNumber());
}

void Leaderboard::openGiftLeaderboard()
{
    if (m_dialog.isRunning())
        return;
    m_period = All;
    m_dialog.run(show());
}

Task<> Leaderboard::show()
{
    // Ends the requests of all periods however the sheet is closed. The replies stay, and can be
    // shown at once if it is soon opened again.
    const auto closed = qScopeGuard([this] {
        for (Board &board : m_boards)
            board.request.end();
    });
    loadGiftLeaderboard();
    co_await m_needs.dialogs.showAppDialog("GiftLeaderboardSheet");
}

void Leaderboard::forget()
{
    for (Board &board : m_boards) {
        // The request ends first; otherwise it could still fill the board that is being emptied.
        board.request.end();
        board.reply.reset();
    }
}

void Leaderboard::choose(Period period)
{
    if (period == m_period)
        return;
    // A request for the period that he leaves goes on and fills its own board.
    m_period = period;
    loadGiftLeaderboard();
    Q_EMIT changed();
}

void Leaderboard::ask(Age wanted)
{
    Board &board = m_boards[m_period];
    // Newest replaces a request that is under way, while Recent is content to wait for it.
    if (wanted == Newest || !board.request.isRunning())
        board.request.restart(load(board, memberName(m_period), wanted));
}

Task<> Leaderboard::load(Board &board, QString period, Age wanted)
{
    const QString token = co_await m_needs.sessionStore.readSessionToken();
    const auto account = co_await m_needs.sessionStore.loadSavedAccount();
    m_viewerId = account ? account->id : 0;
    if (board.token != token)
        board.reply.reset(); // it tells another user's rank
    // Noted before the request: if the wallet changes while the answer is awaited, the reply is
    // stored with the older number and isn't fresh the next time.
    const int walletState = m_walletState;
    // A reply that is 44 seconds old still counts, one of 45 seconds doesn't.
    const bool isFresh =
        board.reply && m_needs.clock.elapsed() - board.loadedAt < 45s && board.walletState == walletState;
    if (isFresh && wanted == Recent) {
        // A forced reload may have failed and left its error beside a reply that is still fresh.
        // As that reply is shown now, the error goes.
        if (std::exchange(board.hasFailed, false))
            Q_EMIT changed();
        co_return;
    }

    const auto ended = qScopeGuard([&board] { board.isLoading = false; }); // also when the sheet closes before that
    board.isLoading = true;
    Q_EMIT changed();
    AddressPairs query{{"period", period}, {"limit", "20"}};
    if (!token.isEmpty())
        query.append({"session_token", token});
    const ApiReply reply =
        co_await m_needs.api.getJson(withQuery(m_needs.api.addresses().fixedApiUrl("gifts/leaderboard"), query));
    // Cleared here too, because the guard runs only after the signal at the end, and listeners
    // would still see the board loading.
    board.isLoading = false;
    board.hasFailed = !reply.isSuccess();
    try {
        if (reply.isSuccess()) {
            // If reading throws, the lines after it are skipped, so an earlier reply stays
            // together with its own token and time.
            board.reply = readLeaderboardReply(reply.json);
            board.token = token;
            board.loadedAt = m_needs.clock.elapsed();
            board.walletState = walletState;
        }
    } catch (const FailureError &) {
        board.hasFailed = true;
    }
    Q_EMIT changed();
}

QString Leaderboard::errorText() const
{
    return board().hasFailed ? m_needs.text("gifts.leaderboard.load_failed") : QString();
}

QVariantList Leaderboard::rows() const
{
    QVariantList rows;
    if (!board().reply)
        return rows;
    const QList<LeaderboardEntry> entries = rankedEntries(board().reply->entries);
    // Starts at 1, so that rowOf() doesn't divide by zero when nobody has any credits.
    qint64 mostCredits = 1;
    for (const LeaderboardEntry &entry : entries)
        mostCredits = std::max(mostCredits, entry.totalCredits);
    for (const LeaderboardEntry &entry : entries)
        rows << QVariant::fromValue(rowOf(entry, mostCredits));
    return rows;
}

RankedGiver Leaderboard::rowOf(const LeaderboardEntry &entry, qint64 mostCredits) const
{
    const QString &levelName =
        m_needs.texts.locale() == "ar" && !entry.levelNameAr.isEmpty() ? entry.levelNameAr : entry.levelNameEn;
    // The share is the length of the row relative to the largest amount. With 2000 as the most,
    // 500 gives 0.25, while 20 would give 0.01 and is raised to 0.08 to stay visible. An id of 0
    // is never the user's own, although m_viewerId is 0 without an account.
    RankedGiver row{.rank = int(std::min<qint64>(entry.rank, INT_MAX)),
                    .isOwn = entry.userId > 0 && entry.userId == m_viewerId,
                    .hasProfile = entry.hasProfile,
                    .identity = identityOf(entry.userId),
                    .name = entry.displayName,
                    .level = levelName,
                    .credits = formatGroupedNumber(entry.totalCredits) + " C", // coins
                    .picture = entry.avatarKey,
                    .share = std::clamp(double(entry.totalCredits) / double(mostCredits), 0.08, 1.0),
                    .colors = rankColors(entry.rank)};
    // Without a name in either language the number of the level is shown.
    if (row.level.isEmpty())
        row.level = m_needs.text("gifts.leaderboard.level_short", {{"level", QString::number(entry.giftLevel)}});
    const ParticipantView *present = m_room.session().participants().find(row.identity);
    // The picture from the room only fills a gap; one that came with the reply is kept.
    if (row.picture.isEmpty() && present)
        row.picture = present->avatarUrl;
    return row;
}

// Returns somebody's identity. If he is in the room, it is the one that he has there, as it may differ from the usual
// one. For anybody else the usual one is enough, since only the service is asked about him.
QString Leaderboard::identityOf(qint64 userId) const
{
    if (userId < 1)
        return {};
    const Participants &people = m_room.session().participants();
    // The people are searched one by one, since the user id has to be read out of each identity.
    for (int row = 0; row < people.rowCount(); ++row) {
        const QString identity =
            people.data(people.index(row), Participants::Participant).value<ParticipantView>().identity;
        if (userIdFromIdentity(identity) == userId)
            return identity;
    }
    return userIdentity(userId, m_room.session().isEmpty() ? 0 : m_room.roomNumber());
}

bool Leaderboard::isViewerRanked() const
{
    const auto &reply = board().reply;
    return reply && reply->viewer && reply->viewer->isRanked && reply->viewer->userId > 0;
}

// The cases go from the least known to the most: no viewer in the reply gives no text, then come
// unranked, top ten, a rank alone, and a rank with the previous one.
QString Leaderboard::viewerText() const
{
    const auto &reply = board().reply;
    if (!reply || !reply->viewer)
        return {};
    const LeaderboardViewer &viewer = *reply->viewer;
    if (!isViewerRanked())
        return m_needs.text("gifts.leaderboard.viewer_unranked");
    QVariantMap values{{"rank", QString::number(viewer.rank)}};
    if (viewer.isInTopTen)
        return m_needs.text("gifts.leaderboard.viewer_top_ten", values);
    if (!viewer.previousRank)
        return m_needs.text("gifts.leaderboard.viewer_rank", values);
    values["prev"] = QString::number(*viewer.previousRank);
    return m_needs.text("gifts.leaderboard.viewer_near", values);
}

// menuOf() and open() both describe the person with this map, so a door is opened for the same
// person it was offered for.
static QVariantMap whoIs(const RankedGiver &row)
{
    return {{"identity", row.identity}, {"name", row.name}, {"hasProfile", row.hasProfile}};
}

QVariantList Leaderboard::menuOf(const RankedGiver &row) const
{
    const QVariantMap who = whoIs(row);
    QVariantList entries;
    const auto add = [&](const QString &door, const char *key, const char *icon, QRgb color) {
        // An entry appears only if the row has an identity and the door is on offer for this
        // person. Its id is the door that open() takes.
        if (!row.identity.isEmpty() && m_needs.openers.offers(door, who))
            entries << QVariantMap{
                {"id", door}, {"text", m_needs.text(key)}, {"icon", icon}, {"iconColor", QColor(color)}};
    };
    if (row.hasProfile)
        add("profile", "gifts.leaderboard.visit_profile", "person", 0x64B5F6);
    add("member_showcase", "gifts.leaderboard.visit_showcase", "redeem", 0xF06292);
    return entries;
}

void Leaderboard::open(const QString &door, const RankedGiver &row) const
{
    m_needs.openers.open(door, whoIs(row));
}

// Closes the sheet first, then tells the first obstacle that applies: no room, gifts switched off,
// or a guest account. Only without any of them is the user asked for a receiver.
void Leaderboard::sendGift()
{
    m_dialog.end();
    const auto tell = [this](const QString &key) { m_needs.tell(key, {}, 4s); };
    if (m_room.session().isEmpty())
        tell("gifts.leaderboard.cta_join_room");
    else if (!isOn())
        tell(m_wallet.unavailableKey(m_room.roomNumber()));
    else if (m_room.session().localUser().isGuestAccount())
        tell("gifts.guest_not_allowed");
    else
        setAsksForReceiver(true);
}

// Also called with false when the session changes or gifts are switched off, which withdraws a
// question that is still open.
void Leaderboard::setAsksForReceiver(bool asks)
{
    m_asksForReceiver = asks;
    Q_EMIT asksForReceiverChanged();
}
