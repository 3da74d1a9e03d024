/*
 * Keeps letters in m_letters from send() until they are replaced, too old or given up, and sends
 * each when it is due. Who still has to get a letter is held in isForAll and isFor: sendOut()
 * clears both, while a broken connection, a returning member or a failed attempt fills them again.
 * Only sendDue() starts a transmission: it takes the letter with the earliest dueAt(), or sets one
 * timer for it. The outcome arrives later in settle(), which looks the letter up by its number, as
 * the list may have changed by then.
 */
#include "Outbox.h"

#include "base/Identity.h"
#include "base/Json.h"
#include "room/RoomConnection.h"

#include <QLoggingCategory>
#include <QRandomGenerator>

using namespace std::chrono_literals;

namespace {
Q_LOGGING_CATEGORY(logRoom, "tavu.room")
}

// As a due time this stands for "no timer, wait for an event". As the beginning of a break it
// means that nothing was missed, as no sentAt is that late.
static constexpr Clock::Duration never = Clock::Duration::max();
static constexpr Clock::Duration returnLimit = 5min;
// The media server tells only so late that somebody has left.
static constexpr Clock::Duration newsOfLeaving = 4s;
// After a restart of the server many members return at once, so this waits a moment to serve them together.
static constexpr Clock::Duration untilOthersAreBack = 2s;
// Older programs take five texts in five seconds, and the same one only after three. This leaves the user room for new
// ones.
static constexpr Clock::Duration pace = 3200ms;
static constexpr Clock::Duration untilObeyed = 5s;
static constexpr Clock::Duration untilNextTry = 2s;

static std::exception_ptr notSent(Failure::Kind kind, const QString &why)
{
    return std::make_exception_ptr(FailureError({.kind = kind, .message = why}));
}

// Each exact list of receivers has an allowance of its own: kind "x" to a and b gives "x\na\nb",
// to everybody "x\n". The same members in another order would count as another list, so
// isTooMuch(), dueAt() and sendOut() must all build the key here.
static QString allowanceOf(const QString &kind, const QStringList &to)
{
    return kind + u'\n' + to.join(u'\n');
}

Outbox::Outbox(Clock &clock, RoomConnection &connection) : m_clock(clock), m_connection(connection), m_taken(clock)
{
    connect(&connection, &RoomConnection::becameKnown, this, &Outbox::sendDue);
    connect(&connection, &RoomConnection::stateChanged, this, &Outbox::onStateChanged);
    connect(&connection, &RoomConnection::participantLeft, this, &Outbox::onLeft);
    connect(&connection, &RoomConnection::participantJoined, this, [this](const MediaParticipant &member) {
        sendAgain(member.identity, m_gone.value(member.identity, never));
        m_gone.remove(member.identity);
    });
    // The break may have begun up to longestBreak before it shows. If he is renewed at 100 s,
    // whatever was sent since 55 s goes to him again.
    connect(&connection, &RoomConnection::participantRenewed, this,
            [this](const MediaParticipant &member) { sendAgain(member.identity, m_clock.elapsed() - longestBreak); });
}

bool Outbox::isTooMuch(const QString &kind, const QStringList &to, Limit limit) const
{
    return !m_taken.has(allowanceOf(kind, to), limit);
}

Eventual<> Outbox::send(const Letter &letter)
{
    const Lasting &lasting = letter.lasting;
    // Only a letter that lasts may wait for a connection, and only if there has been one before.
    // Any other fails at once below and never enters the list.
    const bool waits = lasting.time > 0s && lasting.waits && m_connection.wasConnected();
    if (!waits && !m_connection.isConnected()) {
        Eventual<> never;
        never.fail(notSent(Failure::RoomDisconnected, "there is no connection for " + letter.kind));
        qCInfo(logRoom, "A message (%s) isn't sent: there is no connection", qUtf8Printable(letter.kind));
        return never;
    }
    drop("a newer one takes its place", [&letter](const Kept &kept) {
        const QStringList &decided = kept.letter.decides;
        // The new letter must decide at least as much as the old one: {a, b} replaces {a}, but {a}
        // leaves {a, b} in place. The check for emptiness is needed because all_of is true for an
        // empty list, which would replace every letter that decides nothing.
        const bool isReplaced = !decided.isEmpty() && std::ranges::all_of(decided, [&](const QString &one) {
            return letter.decides.contains(one);
        });
        // What isn't repeated tells of the present. Only the latest is sent as soon as the others know the user.
        const bool isSame =
            kept.letter.lasting.time == 0s && kept.letter.message == letter.message && kept.letter.to == letter.to;
        return isReplaced || isSame;
    });
    // Random, so that the numbers don't begin anew when the user's program is started again.
    const qint64 number = 1 + qint64(QRandomGenerator::global()->generate64() >> 12);
    const Kept kept{.letter = letter, .number = number, .madeAt = m_clock.elapsed()};
    m_letters << kept;
    sendDue();
    // The others don't know the user yet, which takes a moment. That is no reason to let him wait.
    if (m_connection.isConnected() && !m_connection.media()->isKnown())
        kept.sent.set();
    return kept.sent;
}

void Outbox::onStateChanged()
{
    if (m_connection.isConnected())
        return sendDue();
    const bool isOver = m_connection.state() == RoomConnectionState::Disconnected;
    drop("the user has left the room", [isOver](const Kept &) { return isOver; });
    int again = 0;
    for (Kept &kept : m_letters) {
        // Letters sent before unsureSince() did arrive as far as is known and stay as they are.
        // Later ones become due at once, but go out only when the connection is back. One-time
        // letters are marked too, but not counted, as dropOutdated() removes them before the next
        // sending.
        if (kept.isOut && kept.sentAt >= m_connection.unsureSince()) {
            again += !kept.isForAll && kept.letter.lasting.time > 0s ? 1 : 0;
            kept.isForAll = true;
            kept.dueAt = {};
        }
    }
    if (again > 0)
        qCInfo(logRoom, "The connection is broken: what may have been lost is sent to all again (messages: %d)", again);
}

void Outbox::onLeft(const MediaParticipant &member)
{
    const auto now = m_clock.elapsed();
    m_numbering.remove(member.identity); // he may come back with another program
    // The stored time lies longestBreak before the leaving, so the limit is extended by the same
    // span. Somebody who left at 100 s is stored with 55 s and forgotten after 400 s, which is 5
    // minutes after he left.
    m_gone.removeIf([now](const auto &gone) { return now - *gone > returnLimit + longestBreak; });
    if (!member.hasHungUp) {
        // While the user himself was away, the other one may have been gone from the beginning.
        const auto goneAt = m_connection.isConnected() ? now : std::min(now, m_connection.unsureSince());
        m_gone.insert(member.identity, goneAt - longestBreak);
        return;
    }
    // His program may also have hung up to enter anew. Then it asks for what it has missed, even for an order to leave.
    drop("the member has left by himself", [&member](const Kept &kept) {
        return !kept.isOut && kept.letter.lasting.isUntilGone && kept.letter.message["target"] == member.identity;
    });
    // What was written to him alone may have reached nobody. It waits for his return.
    for (Kept &kept : m_letters) {
        // With a letter sent at 10 s, leaving at 13 s counts as missed, leaving at 15 s doesn't.
        // Taking him out of isFor in the other case also ends the repetition of an order to leave.
        const bool isMissed =
            kept.isOut && kept.letter.to.contains(member.identity) && now - kept.sentAt < newsOfLeaving;
        kept.isFor.removeAll(member.identity);
        if (isMissed)
            kept.isFor << member.identity;
    }
}

void Outbox::sendAgain(const QString &member, Clock::Duration missedSince)
{
    sendAgain(member, [missedSince](const Kept &kept) { return kept.isOut && kept.sentAt >= missedSince; });
}

bool Outbox::sendAgain(const QString &member, const std::function<bool(const QJsonObject &)> &isMissed)
{
    return sendAgain(member, [&isMissed](const Kept &kept) { return isMissed(kept.letter.message); });
}

bool Outbox::sendAgain(const QString &member, const std::function<bool(const Kept &)> &isMissed)
{
    dropOutdated();
    bool isKept = false;
    int again = 0;
    for (Kept &kept : m_letters) {
        const QStringList &to = kept.letter.to;
        if (!isMissed(kept) || (!to.isEmpty() && !to.contains(member)))
            continue;
        isKept = true;
        // Only the first member who returns starts the wait. Those who follow within it join the
        // same copy and don't put it off further.
        if (kept.isFor.isEmpty())
            kept.dueAt = m_clock.elapsed() + untilOthersAreBack;
        if (!kept.isFor.contains(member)) {
            kept.isFor << member;
            ++again;
        }
    }
    if (again > 0)
        qCInfo(logRoom, "A member is back: what he may have missed is sent to him again (messages: %d)", again);
    sendDue();
    return isKept;
}

void Outbox::dropOutdated()
{
    const auto now = m_clock.elapsed();
    drop("it comes too late", [now](const Kept &kept) {
        const Clock::Duration time = kept.letter.lasting.time;
        // A lasting letter goes when its time is over, sent or not. One without a time goes as
        // soon as it is out, however long it had to wait for that.
        return time > 0s ? now - kept.madeAt > time : kept.isOut;
    });
}

void Outbox::drop(const char *reason, const std::function<bool(const Kept &)> &isUnwanted)
{
    // The results fail only after removeIf has finished, so nothing that reacts to a failure can
    // change m_letters in the middle of it. Letters that are out and not due for all again leave
    // silently, as settle() holds their result itself.
    QList<Eventual<>> unsent;
    m_letters.removeIf([&](const Kept &kept) {
        const bool is = isUnwanted(kept);
        if (is && (!kept.isOut || kept.isForAll)) {
            if (kept.letter.lasting.time > 0s) // others tell of the present, and follow each other
                tell((kept.isOut ? "isn't sent again: " : "isn't sent: ") + QByteArray(reason), kept);
            unsent << kept.sent; // has no effect on those that were sent before
        }
        return is;
    });
    for (const Eventual<> &one : unsent)
        one.fail(notSent(Failure::RoomDisconnected, "it is out of date"));
}

void Outbox::tell(const QByteArray &fate, const Kept &kept) const
{
    const auto age = std::chrono::round<std::chrono::seconds>(m_clock.elapsed() - kept.madeAt);
    qCInfo(logRoom, "A message (%s, %d s old) %s", qUtf8Printable(kept.letter.kind), int(age.count()), fate.data());
}

bool Outbox::isForOlder(const Kept &kept) const
{
    const QStringList &to = kept.receivers();
    return std::ranges::any_of(m_connection.others(), [&](const MediaParticipant *other) {
        const QString &identity = other->identity;
        return (to.isEmpty() || to.contains(identity)) && !numbers(identity) && !isHiddenParticipant(identity);
    });
}

Clock::Duration Outbox::dueAt(const Kept &kept) const
{
    const auto isHere = [this](const QString &member) { return m_connection.find(member); };
    // A letter that nobody needs at present also ends here, as none_of is true for an empty isFor.
    // It stays in the list in case somebody returns.
    if (!kept.isForAll && std::ranges::none_of(kept.isFor, isHere))
        return never;
    const Letter &letter = kept.letter;
    const auto allowedAt = m_taken.hasAt(allowanceOf(letter.kind, kept.receivers()), letter.limit);
    const bool isPaced = kept.isOut && letter.lasting.isPaced && isForOlder(kept);
    // The latest of the conditions counts: with 10 s for the letter, 12 s for the allowance and 11
    // s for the pace, it is due at 12 s.
    return std::max({kept.dueAt, allowedAt, isPaced ? m_nextPacedAt : 0s});
}

void Outbox::sendDue()
{
    m_next.reset();
    dropOutdated();
    while (m_connection.isConnected() && m_connection.media()->isKnown() && !m_letters.isEmpty()) {
        // Among equal due times min_element takes the first, so the oldest letter goes first. The
        // loop ends because sendOut() always moves its letter's due time to later or to `never`.
        const auto next = std::ranges::min_element(m_letters, {}, [this](const Kept &kept) { return dueAt(kept); });
        const auto due = dueAt(*next), now = m_clock.elapsed();
        if (due > now) {
            if (due != never)
                m_next = m_clock.after(due - now, [this] { sendDue(); });
            return;
        }
        sendOut(*next);
    }
}

void Outbox::sendOut(Kept &kept)
{
    const Letter letter = kept.letter;
    // This must be a copy, taken before the flags change: receivers() refers to isFor, which is
    // cleared below.
    const QStringList to = kept.receivers();
    const auto now = m_clock.elapsed();
    const bool isCopy = std::exchange(kept.isOut, true);
    kept.isForAll = false;
    kept.isFor.clear();
    kept.sentAt = now;
    const QString target = letter.message["target"].toString();
    // The first order goes to all its receivers, the repetitions to the target alone, every 5
    // seconds while he is here. If he is away but may return, the order waits for him.
    if (letter.lasting.isUntilGone && (m_connection.find(target) || m_gone.contains(target))) {
        kept.isFor = {target};
        kept.dueAt = now + untilObeyed;
    }

    QJsonObject message = letter.message;
    message.insert("number", kept.number);
    if (now > kept.madeAt)
        message.insert("age", qint64((now - kept.madeAt).count()));
    const Check isNeeded = m_checks.value(letter.kind);
    // The letter already counts as sent here, so sendDue() doesn't pick it again at once, and a
    // copy that nobody needs uses up neither allowance nor pace.
    if (isCopy && isNeeded && !isNeeded(message))
        return;
    if (isCopy && letter.lasting.isPaced)
        m_nextPacedAt = now + pace;
    m_taken.take(allowanceOf(letter.kind, to), letter.limit);
    const qint64 number = kept.number;
    const Eventual<> sent = kept.sent;
    Eventual<> result;
    for (const QString &topic : letter.topics)
        result = m_connection.send(encodeJson(message), topic, to, letter.delivery);
    m_sending.run(settle(number, result, sent)); // from here on `kept` may be gone
}

// Takes everything by value, as the coroutine may outlive the call and the Kept it belongs to.
Task<> Outbox::settle(qint64 number, Eventual<> result, Eventual<> sent)
{
    std::exception_ptr error;
    try {
        co_await result;
    } catch (const FailureError &) {
        error = std::current_exception();
    }
    if (!error)
        co_return sent.set();
    const auto kept = std::ranges::find(m_letters, number, &Kept::number);
    // If the sender was already told of success, a failure can't be reported any more, so even a
    // letter that doesn't wait is tried again. Otherwise such a letter fails, and its sender
    // learns of it. Tries end when dropOutdated() finds the letter too old.
    const bool isTriedAgain =
        kept != m_letters.end() && kept->letter.lasting.time > 0s && (kept->letter.lasting.waits || sent.isSet());
    if (kept != m_letters.end())
        tell(isTriedAgain ? "couldn't be sent, and is tried again" : "couldn't be sent, and is given up", *kept);
    if (!isTriedAgain) {
        m_letters.removeIf([number](const Kept &one) { return one.number == number; });
        co_return sent.fail(error);
    }
    kept->isForAll = true;
    kept->dueAt = m_clock.elapsed() + untilNextTry;
    sendDue();
}
