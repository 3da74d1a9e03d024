#include "Deliveries.h"

#include "base/ChatText.h"

using namespace std::chrono_literals;

// By then it is known whether the receiver's connection was broken; and the user's own, which takes 20 seconds more.
static constexpr Clock::Duration untilSure = Outbox::longestBreak + 20s;
// By then somebody who is back has learnt whether he was muted meanwhile.
static constexpr Clock::Duration untilMutesAreKnown = 15s;

// The number of the message's row in the chat; the pieces of a voice note carry it, too.
static qint64 rowOf(const QJsonObject &message)
{
    return message[message["type"] == "chat" ? "messageId" : "msgId"].toInteger();
}

// When the message's row has disappeared from the chat, somebody has deleted it, or the user has been told that it
// wasn't sent.
static bool isMissed(const ChatLog &log, const QJsonObject &message)
{
    const qint64 id = rowOf(message);
    const ChatMessage *row = log.find(id);
    return id == 0 || (row && !row->hasArrived);
}

// The command to clear the chat has no row. Older programs that have obeyed it already would lose what was written since,
// so then its text is left out for them.
static bool isWantedAgain(const ChatLog &log, QJsonObject &message)
{
    if (!message[clearsChat].toBool())
        return isMissed(log, message);
    const bool hasNewer = std::ranges::any_of(log.chatMessages(), [](const ChatMessage &line) {
        return !line.isPrivate && line.systemMessageType.isEmpty();
    });
    if (hasNewer)
        message["text"] = "";
    return true;
}

Deliveries::Deliveries(const ChatNeeds &needs, RoomSession &session)
    : m_clock(needs.clock), m_texts(needs.texts), m_session(session)
{
    const ChatLog &log = session.chatLog();
    Outbox &outbox = session.messages().outbox();
    outbox.setCheck("chat", [&log](QJsonObject &message) { return isWantedAgain(log, message); });
    for (const char *piece : {"voice_chunk", "voice_complete"})
        outbox.setCheck(piece, [&log](QJsonObject &message) { return isMissed(log, message); });

    connect(&session.chatLog(), &ChatLog::appended, this, &Deliveries::begin);
    for (const char *receipt : {"delivery_receipt", "read_receipt"})
        session.messages().on(receipt, [this](const RoomMessage &message) { end(message); });

    const RoomConnection &connection = session.connection();
    connect(&connection, &RoomConnection::participantLeft, this,
            [this](const MediaParticipant &peer) { tellLost(peer.identity); });
    for (const auto back : {&RoomConnection::participantJoined, &RoomConnection::participantRenewed})
        connect(&connection, back, this, [this](const MediaParticipant &peer) { sendAgain(peer.identity); });
    connect(&connection, &RoomConnection::reconnected, this, [this] {
        // The outbox sends the messages again, so the wait for their arrival begins anew.
        for (Open &open : m_open)
            open.since = m_clock.elapsed();
        m_backAt = m_clock.elapsed();
        tellDropped();
    });
    connect(&session.mutes(), &Mutes::ownChanged, this, &Deliveries::tellDropped);
}

void Deliveries::confirm(const QString &sender, qint64 message)
{
    if (!sender.isEmpty() && message > 0)
        m_session.messages().send(
            {{"type", "delivery_receipt"}, {"messageId", message}, {"ts", m_clock.msSinceEpoch()}}, {sender});
}

void Deliveries::begin(const ChatMessage &row)
{
    if (!row.isLocal || !row.isPrivate || row.hasArrived || !row.systemMessageType.isEmpty())
        return;
    m_open.insert(row.id, {row.recipientIdentity, m_clock.elapsed()});
    if (!m_assuming.isRunning())
        m_assuming.run(assumeArrival());
}

void Deliveries::end(const RoomMessage &receipt)
{
    const qint64 id = receipt.content.integer("messageId");
    const auto open = m_open.constFind(id);
    if (open == m_open.constEnd() || open->peer != receipt.sender)
        return;
    m_open.erase(open);
    if (receipt.type == "delivery_receipt")
        m_confirming.insert(receipt.sender);
    m_session.chatLog().change(id, [](ChatMessage &row) { row.hasArrived = true; });
}

void Deliveries::tellLost(const QString &peer)
{
    for (const auto &[id, open] : m_open.asKeyValueRange()) {
        if (open.peer == peer)
            m_session.chatLog().change(id, [](ChatMessage &row) { row.isLost = true; });
    }
}

// The outbox has sent again what he wrote before his connection was known to be broken. But the others' programs drop it,
// as they know of his mute.
void Deliveries::tellDropped()
{
    const auto now = m_clock.elapsed();
    if (!m_session.mutes().localChatMuted() || !m_backAt || now - *m_backAt > untilMutesAreKnown)
        return;
    m_backAt.reset();
    const qint64 since = m_clock.msSinceEpoch() - (now - m_session.connection().unsureSince()).count();
    ChatLog &log = m_session.chatLog();
    const bool isDoubtful = std::ranges::any_of(log.chatMessages(), [since](const ChatMessage &row) {
        return row.isLocal && row.systemMessageType.isEmpty() && !row.hasArrived && row.timestampMs >= since;
    });
    if (isDoubtful)
        log.addSystemChatMessage(m_texts.text("chat.perhaps_dropped"), "system");
}

// The outbox keeps messages for a few minutes only. Older ones stay marked as lost: by now the user may
// want to say something else.
void Deliveries::sendAgain(const QString &peer)
{
    Outbox &outbox = m_session.messages().outbox();
    m_open.removeIf([&](const auto &open) {
        const auto is = [id = open.key()](const QJsonObject &message) { return rowOf(message) == id; };
        return open->peer == peer && !outbox.sendAgain(peer, is);
    });
    for (auto open = m_open.begin(); open != m_open.end(); ++open) {
        if (open->peer != peer)
            continue;
        open->since = m_clock.elapsed();
        m_session.chatLog().change(open.key(), [](ChatMessage &row) { row.isLost = false; });
    }
}

Task<> Deliveries::assumeArrival()
{
    while (!m_open.isEmpty()) {
        co_await m_clock.sleep(5s);
        const auto open = m_open;
        for (const auto &[id, one] : open.asKeyValueRange()) {
            const bool isSure = m_session.connection().isConnected() && m_session.connection().find(one.peer) &&
                                m_clock.elapsed() - one.since > untilSure &&
                                !m_session.participants().rejectsPrivate(one.peer);
            if (!isSure || m_confirming.contains(one.peer) || m_session.messages().outbox().numbers(one.peer))
                continue;
            m_open.remove(id);
            m_session.chatLog().change(id, [](ChatMessage &row) { row.hasArrived = true; });
        }
    }
}
