#include "Outbox.h"

using namespace std::chrono_literals;

static bool isWritten(const QJsonObject &message)
{
    return message["type"].toString() == "chat";
}

// Its row in the chat, by which the pieces of a voice note are named, too; 0 for receipts and the like.
static qint64 rowOf(const QJsonObject &message)
{
    return message[isWritten(message) ? "messageId" : "msgId"].toInteger();
}

Outbox::Outbox(const ChatNeeds &needs, RoomSession &session, FloodGuard &guard)
    : m_clock(needs.clock), m_session(session), m_guard(guard)
{
    const RoomConnection &connection = session.connection();
    connect(&connection, &RoomConnection::reconnected, this, &Outbox::findLost);
    connect(&connection, &RoomConnection::stateChanged, this, [this, &connection] {
        if (!connection.isConnected())
            m_repeating.end(); // findLost() begins anew
    });
}

Eventual<> Outbox::send(const QJsonObject &message, const QStringList &to)
{
    const qint64 now = m_clock.msSinceEpoch();
    if (m_session.connection().isConnected())
        m_latest.removeIf([now](const Sent &sent) { return now - sent.at > 60'000; });
    m_latest << Sent{message, to, now};
    return m_session.messages().send(message, to);
}

void Outbox::findLost()
{
    for (const Sent &sent : std::exchange(m_latest, {})) {
        if (sent.at > m_session.connection().unsureSince())
            m_lost << sent;
    }
    // Texts have to wait for each other, receipts and the like don't.
    std::stable_partition(m_lost.begin(), m_lost.end(), [](const Sent &sent) { return !isWritten(sent.message); });
    m_repeating.restart(repeatLost());
}

// Twice, as others may have been away, too, and come back later.
Task<> Outbox::repeatLost()
{
    co_await repeatEach();
    co_await m_clock.sleep(20s);
    co_await repeatEach();
    m_lost.clear();
}

Task<> Outbox::repeatEach()
{
    const QList<Sent> lost = m_lost;
    for (const Sent &sent : lost) {
        // What isn't in the chat was deleted, or the user knows that it didn't go.
        const auto isWanted = [&] {
            const qint64 row = rowOf(sent.message);
            return row == 0 || m_session.chatLog().find(row);
        };
        while (isWanted() && !isDue(sent.message))
            co_await m_clock.sleep(4s); // a second more than the guards want between two equal ones
        if (isWanted())
            m_session.messages().send(sent.message, sent.to);
    }
}

bool Outbox::isDue(const QJsonObject &message)
{
    if (!isWritten(message))
        return true;
    const QString text = message["text"].toString();
    return m_guard.passesChatFloodGuard(m_session.localUser().localIdentity(),
                                        text.isEmpty() ? message["imageUrl"].toString() : text, m_clock.msSinceEpoch());
}
