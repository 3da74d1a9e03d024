#include "Outbox.h"

using namespace std::chrono_literals;

static bool isWritten(const QJsonObject &message)
{
    return message["type"].toString() == "chat";
}

Outbox::Outbox(const ChatNeeds &needs, RoomSession &session, FloodGuard &guard)
    : m_clock(needs.clock), m_session(session), m_guard(guard)
{
    connect(&session.connection(), &RoomConnection::reconnected, this, &Outbox::findLost);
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
        if (sent.at <= m_session.connection().unsureSince())
            continue;
        if (isWritten(sent.message))
            m_lost << sent;
        else
            send(sent.message, sent.to);
    }
    m_repeating.restart(repeatLost());
}

// When the connection breaks once more, findLost() goes on with the rest.
Task<> Outbox::repeatLost()
{
    while (!m_lost.isEmpty() && m_session.connection().isConnected()) {
        const QJsonObject message = m_lost.constFirst().message;
        // What isn't in the chat was deleted, or the user knows that it didn't go.
        const bool isWanted = m_session.chatLog().find(message["messageId"].toInteger());
        if (isWanted && !isDue(message)) {
            co_await m_clock.sleep(4s); // a second more than the guards want between two equal ones
            continue;
        }
        const Sent next = m_lost.takeFirst();
        if (isWanted)
            send(next.message, next.to);
    }
}

bool Outbox::isDue(const QJsonObject &message)
{
    const QString text = message["text"].toString();
    return m_guard.passesChatFloodGuard(m_session.localUser().localIdentity(),
                                        text.isEmpty() ? message["imageUrl"].toString() : text, m_clock.msSinceEpoch());
}
