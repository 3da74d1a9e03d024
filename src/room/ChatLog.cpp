#include "ChatLog.h"

#include "base/ChatText.h"

#include <QRandomGenerator>

const ChatMessage *ChatLog::find(qint64 id) const
{
    const auto place = m_places.constFind(id);
    return place == m_places.constEnd() ? nullptr : &m_messages[*place];
}

void ChatLog::addSystemChatMessage(const QString &text, const QString &type)
{
    append(newSystemMessage(text, type));
}

ChatMessage ChatLog::newSystemMessage(const QString &text, const QString &type)
{
    return {.id = newId(),
            .senderLabel = m_texts.text("error.system_sender"),
            .text = replaceEmoticonsWithEmoji(text),
            .timestampMs = m_clock.msSinceEpoch(),
            .systemMessageType = type};
}

// The id is the time in microseconds. The clock only tells milliseconds; the rest is random, so that two members who
// write in the same millisecond get different ids.
qint64 ChatLog::newId()
{
    m_latestId = std::max(m_latestId + 1, m_clock.msSinceEpoch() * 1000 + QRandomGenerator::global()->bounded(1000));
    while (isIdTaken(m_latestId))
        ++m_latestId;
    return m_latestId;
}

bool ChatLog::append(const ChatMessage &message, qint64 after)
{
    if (isIdTaken(message.id))
        return false;
    const qsizetype before = m_places.value(after, -1);
    const qsizetype place = before < 0 ? placeFor(message) : before + 1;
    m_messages.insert(place, message);
    findPlaces(place);
    Q_EMIT appended(message);
    dropOldest(message.isPrivate);
    return true;
}

// Whoever stays for days would fill his memory. Private messages, those to all and the program's own lines are counted
// apart, so that none of them costs the user the others. Voice notes are large, so they go before the lines around them.
void ChatLog::dropOldest(bool isPrivate)
{
    constexpr int most = 2000, atOnce = 200; // many at once, as this changes the places of all others
    constexpr qsizetype mostBytes = 20 << 20, bytesAtOnce = mostBytes / 10;
    for (const bool isWritten : {true, false}) {
        const auto isAlike = [&](const ChatMessage &message) {
            return message.isPrivate == isPrivate && message.systemMessageType.isEmpty() == isWritten;
        };
        int lines = 0;
        qsizetype bytes = 0;
        for (const ChatMessage &message : std::as_const(m_messages)) {
            lines += isAlike(message);
            bytes += isAlike(message) ? message.dataBytes : 0;
        }
        if (lines < most + atOnce && bytes < mostBytes + bytesAtOnce)
            continue;
        int linesLeft = lines < most + atOnce ? 0 : atOnce;
        qsizetype bytesLeft = bytes < mostBytes + bytesAtOnce ? 0 : bytesAtOnce;
        m_messages.removeIf([&](const ChatMessage &message) {
            const bool goes = isAlike(message) && (linesLeft > 0 || (bytesLeft > 0 && message.dataBytes > 0));
            linesLeft -= goes;
            bytesLeft -= goes ? message.dataBytes : 0;
            return goes;
        });
        m_places.clear();
        findPlaces(0);
        Q_EMIT thinnedOut();
    }
}

// An id contains the time of writing, so a delayed message can be put before later ones of the same sender. It can't be
// put far back, or somebody could write into old conversations.
qsizetype ChatLog::placeFor(const ChatMessage &message) const
{
    constexpr qint64 longestDelay = 300'000'000; // in microseconds, like the ids
    constexpr qsizetype farthest = 200;
    const qsizetype end = m_messages.size();
    qsizetype place = end;
    if (message.isLocal || message.senderIdentity.isEmpty())
        return end;
    const auto missed = message.isLate ? placeForMissed(message, std::max<qsizetype>(0, end - farthest)) : std::nullopt;
    if (missed)
        return *missed;
    for (qsizetype row = end - 1; row >= std::max<qsizetype>(0, end - farthest); --row) {
        const ChatMessage &other = m_messages[row];
        if (other.senderIdentity != message.senderIdentity || other.isPrivate != message.isPrivate)
            continue;
        if (other.id < message.id || other.id - message.id > longestDelay)
            break;
        place = row;
    }
    return place;
}

// What was said while the user's connection was broken comes from one sender after the other. Below the line that tells of
// the break it gets its order back. Empty when the message is of another time.
std::optional<qsizetype> ChatLog::placeForMissed(const ChatMessage &message, qsizetype from) const
{
    qsizetype place = m_messages.size();
    for (qsizetype row = place - 1; row >= from; --row) {
        const ChatMessage &other = m_messages[row];
        if (other.isPrivate != message.isPrivate || (other.isPrivate && other.peer() != message.peer()))
            continue;
        const bool isLater = other.timestampMs > message.timestampMs;
        if (other.systemMessageType == "gap")
            return isLater ? std::optional(place) : std::nullopt;
        if (isLater || !other.isLate)
            place = row;
    }
    return {};
}

void ChatLog::change(qint64 id, const std::function<void(ChatMessage &)> &edit)
{
    const auto place = m_places.constFind(id);
    if (place == m_places.constEnd())
        return;
    ChatMessage edited = m_messages[*place];
    edit(edited);
    if (edited == m_messages[*place])
        return;
    m_messages[*place] = edited;
    Q_EMIT changed(edited);
}

void ChatLog::remove(qint64 id)
{
    m_removed.insert(id);
    const auto place = m_places.constFind(id);
    if (place == m_places.constEnd())
        return;
    const qsizetype gap = *place;
    m_places.erase(place);
    const ChatMessage message = m_messages.takeAt(gap);
    findPlaces(gap);
    Q_EMIT removed(message);
    emptyQuotes();
}

// What was deleted must not be read in the answers any more.
void ChatLog::emptyQuotes()
{
    QList<qint64> answers;
    for (const ChatMessage &message : std::as_const(m_messages)) {
        if (m_removed.contains(message.quotedMessage.messageId))
            answers << message.id;
    }
    for (const qint64 answer : std::as_const(answers))
        change(answer, [](ChatMessage &message) { message.quotedMessage = {}; });
}

void ChatLog::removeAll(const std::function<bool(const ChatMessage &)> &isUnwanted)
{
    const auto removes = [&](const ChatMessage &message) {
        const bool isRemoved = isUnwanted(message);
        if (isRemoved)
            m_removed.insert(message.id);
        return isRemoved;
    };
    if (m_messages.removeIf(removes) == 0)
        return;
    m_places.clear();
    findPlaces(0);
    Q_EMIT thinnedOut();
    emptyQuotes();
}

void ChatLog::findPlaces(qsizetype from)
{
    for (qsizetype place = from; place < m_messages.size(); ++place)
        m_places.insert(m_messages[place].id, place);
}

void ChatLog::clearPublicChatMessages(Clock::Duration ago)
{
    const qint64 then = m_clock.msSinceEpoch() - ago.count();
    removeAll([&](const ChatMessage &message) {
        return !message.isPrivate && (ago.count() == 0 || message.timestampMs <= then);
    });
}
