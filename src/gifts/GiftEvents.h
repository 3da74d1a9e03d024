// The gifts that people in the room send each other, the user's own among them. Each comes in here once, however often
// somebody sends word of it, and its names and size are looked up, not believed.
//
// From here it goes on to its celebration, which hands it back when it is over, or at once when there is none for it
// (the window is away, or too many of the same sender's gifts wait):
//
//     connect(&events, &GiftEvents::arrived, this, [this](const GiftEvent &event) { m_waiting << event; });
//     ...
//     m_events.writeRow(event); // each of them, in the end
//
// One of a stay: made with the session, and gone with it. What the gift looks like, GiftCatalog::findGiftById tells; the
// people's pictures are in session.participants().
#pragma once

#include "gifts/GiftCatalog.h"
#include "room/RoomSession.h"

class GiftEvents : public QObject
{
    Q_OBJECT

public:
    GiftEvents(Clock &clock, const GiftCatalog &catalog, RoomSession &session);

    // One that the user has paid. Everybody is told.
    void give(const GiftEvent &event);

    // The gift's row in the chat. It stays there, so it comes when the gift has been celebrated.
    void writeRow(const GiftEvent &event);

Q_SIGNALS:
    void arrived(const GiftEvent &event);

private:
    GiftEvent read(const RoomMessage &message) const;
    void take(GiftEvent event);
    Task<> tellRoom(GiftEvent event);

    Clock &m_clock;
    const GiftCatalog &m_catalog;
    RoomSession &m_session;
    QSet<std::pair<QString, qint64>> m_known; // by sender and transaction
    Turns m_telling;
    QList<Clock::Duration> m_toldAt; // lately
    Scope m_flows;
};
