#include "Outbox.h"

#include "base/ChatText.h"

using namespace std::chrono_literals;

static constexpr Clock::Duration keptFor = 5min; // for members who return after a break
// After a longer break the server reports that he has left, and then that he has joined.
static constexpr Clock::Duration longestBreak = 45s;

static bool isWritten(const QJsonObject &message)
{
    return message["type"].toString() == "chat";
}

// The number of the message's row in the chat; the pieces of a voice note carry it, too. 0 for messages
// without a row, such as receipts.
static qint64 rowOf(const QJsonObject &message)
{
    return message[isWritten(message) ? "messageId" : "msgId"].toInteger();
}

// Tells whether two messages are the same.
static QString markOf(const QJsonObject &message)
{
    const QString text = message["text"].toString();
    return text.isEmpty() ? message["imageUrl"].toString() : text;
}

Outbox::Outbox(const ChatNeeds &needs, RoomSession &session)
    : m_clock(needs.clock), m_session(session), m_pace(needs.clock)
{
    const RoomConnection &connection = session.connection();
    connect(&connection, &RoomConnection::reconnected, this, &Outbox::findLost);
    connect(&connection, &RoomConnection::stateChanged, this, [this, &connection] {
        if (!connection.isConnected())
            m_repeating.end(); // findLost() begins again after the reconnection
    });
    connect(&connection, &RoomConnection::participantJoined, this, [this, &connection](const MediaParticipant &member) {
        if (connection.isReturning(member.identity))
            sendAgain(member.identity,
                      [since = connection.unsureSince()](const Sent &sent) { return sent.at >= since; });
    });
    connect(&connection, &RoomConnection::participantRenewed, this, [this](const MediaParticipant &member) {
        const auto since = m_clock.elapsed() - longestBreak;
        sendAgain(member.identity, [since](const Sent &sent) { return sent.at >= since; });
    });
}

Eventual<> Outbox::send(const QJsonObject &message, const QStringList &to)
{
    const auto now = m_clock.elapsed();
    m_latest.removeIf([now](const Sent &sent) { return now - sent.at > keptFor; });
    m_latest << Sent{message, to, now};
    return m_session.messages().send(message, to);
}

void Outbox::findLost()
{
    for (Sent &sent : m_latest)
        sent.isLost |= sent.at >= m_session.connection().unsureSince();
    m_repeating.restart(repeatLost(0s));
}

bool Outbox::sendAgain(const QString &member, qint64 message)
{
    const auto is = [message](const Sent &sent) { return rowOf(sent.message) == message; };
    sendAgain(member, is);
    return std::ranges::any_of(m_latest, is);
}

void Outbox::sendAgain(const QString &member, const std::function<bool(const Sent &)> &isLost)
{
    for (Sent &sent : m_latest) {
        if (isLost(sent) && (sent.to.isEmpty() || sent.to.contains(member)) && !sent.lostFor.contains(member))
            sent.lostFor << member;
    }
    // After a restart of the server many members return at once, so this waits a moment to serve them together.
    if (m_session.connection().isConnected() && !m_repeating.isRunning())
        m_repeating.run(repeatLost(2s));
}

// Receipts and the like go first, as they needn't wait for each other. Texts have to keep a distance.
QList<Outbox::Sent>::iterator Outbox::nextLost()
{
    const auto next =
        std::ranges::find_if(m_latest, [](const Sent &sent) { return sent.isWaiting() && !isWritten(sent.message); });
    return next == m_latest.end() ? std::ranges::find_if(m_latest, &Sent::isWaiting) : next;
}

Task<> Outbox::repeatLost(Clock::Duration pause)
{
    QString lastMark;
    bool hasPaused = pause == 0s;
    for (auto next = nextLost(); next != m_latest.end(); next = nextLost()) {
        const Sent sent = *next;
        const QString mark = markOf(sent.message);
        const bool isWanted = !isDeleted(sent.message);
        if (isWanted && isWritten(sent.message) && !std::exchange(hasPaused, false)) {
            // Older programs drop the same text when it comes twice within three seconds.
            co_await m_clock.sleep(mark == lastMark ? 4s : pause);
            hasPaused = true;
            continue; // meanwhile something else may have become the next, or this one was deleted
        }
        next->isLost = false;
        next->lostFor.clear();
        if (!isWanted)
            continue;
        next->at = m_clock.elapsed(); // this copy may get lost, too
        m_session.messages().send(sent.message, sent.isLost ? sent.to : sent.lostFor);
        if (isWritten(sent.message)) {
            lastMark = mark;
            pause = 2500ms;
        }
    }
}

// When the message's row has disappeared from the chat, somebody has deleted it, or the user has been told that it
// wasn't sent. The command to clear the chat has no row. It is out of date as soon as somebody has written again: who
// has obeyed it already would lose the new messages.
bool Outbox::isDeleted(const QJsonObject &message) const
{
    if (isClearAllMarker(message["text"].toString())) {
        return std::ranges::any_of(m_session.chatLog().chatMessages(), [](const ChatMessage &line) {
            return !line.isPrivate && line.systemMessageType.isEmpty();
        });
    }
    const qint64 row = rowOf(message);
    return row != 0 && !m_session.chatLog().find(row);
}
