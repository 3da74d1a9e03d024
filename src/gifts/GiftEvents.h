// The gifts that people in the room send each other, the user's own included. Several messages may report the same
// gift; it arrives here once. Its names and its size are looked up, not taken from the message.
//
// Each gift goes on to Celebrations, which gives it back through writeRow() when it has been shown, or at once when it
// isn't celebrated (the window is hidden, or too many gifts of the same sender wait):
//
//     connect(&events, &GiftEvents::arrived, this, [this](const GiftEvent &event) { m_waiting << event; });
//     ...
//     m_events.writeRow(event); // once for each gift
//
// It is made with the room's session and deleted with it. GiftCatalog::findGiftById tells what a gift looks like; the
// people's pictures are in session.participants().
#pragma once

#include "gifts/GiftCatalog.h"
#include "room/RoomSession.h"

class GiftEvents : public QObject
{
    Q_OBJECT

public:
    GiftEvents(const GiftCatalog &catalog, RoomSession &session);

    // Tells everybody in the room of a gift that the user has paid for.
    void give(const GiftEvent &event);

    // Adds the gift's row to the chat. To be called once the gift has been celebrated.
    void writeRow(const GiftEvent &event);

Q_SIGNALS:
    void arrived(const GiftEvent &event);

private:
    GiftEvent read(const RoomMessage &message) const;
    void take(GiftEvent event);
    void tellRoom(const GiftEvent &event);

    const GiftCatalog &m_catalog;
    RoomSession &m_session;
    QSet<std::pair<QString, qint64>> m_known; // sender and transaction of the gifts that have arrived
};
