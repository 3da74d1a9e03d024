/*
 * Makes the gift parts for each room session and links them to the rest of the program. Once the
 * room is connected, a loop keeps catalog and wallet up to date, and a paid gift is handed to the
 * events of the present parts.
 */
#include "Gifts.h"

#include "ui/Pictures.h"

Gifts::Parts::Parts(const Ui &ui, Pictures &pictures, GiftCatalog &catalog, GiftWallet &wallet, RoomSession &session)
    : events(catalog, session), celebrations(ui, pictures.moving(), catalog, events, session)
{
    // With events as the context object, the connection ends when the parts are deleted.
    QObject::connect(&session.connection(), &RoomConnection::connected, &events,
                     [this, &clock = ui.clock, &wallet] { flows.run(keepUpToDate(clock, wallet)); });
    // An unknown balance is given as -1, which keeps it apart from a real 0.
    session.messages().setInquiry(
        Matter::Wallet, [&wallet](const RoomMessage &) { return wallet.refreshGiftWallet(); },
        [&wallet] { return wallet.sendBalance().value_or(-1); });
}

// Prices change, and gifts are switched on and off while the user is in a room, so the service
// is asked every 30 seconds.
Task<> Gifts::Parts::keepUpToDate(Clock &clock, GiftWallet &wallet)
{
    for (;;) {
        co_await wallet.refreshGiftCatalogAndWallet();
        // The pause starts after the answers, so a slow request delays the next one.
        co_await clock.sleep(std::chrono::seconds(30));
    }
}

Gifts::Gifts(const Ui &ui, Pictures &pictures, GiftCatalog &catalog, GiftWallet &wallet, GiftSending &sending,
             RoomController &room)
    : m_parts(
          room,
          [this, ui, &pictures, &catalog, &wallet](RoomSession &session) {
              auto parts = std::make_unique<Parts>(ui, pictures, catalog, wallet, session);
              parts->celebrations.setSuspended(m_isInBackground);
              return parts;
          },
          [this] { Q_EMIT roomChanged(); })
{
    constexpr int order = 13; // among the layers above the chat, which RoomScreen.qml lists
    ui.openers.offerLayer(order, QUrl("qrc:/qt/qml/Tavu/Gifts/GiftCelebrationOverlay.qml"));
    for (const char *kind : {"gift_sent", "gift_sent_small"})
        ui.openers.offerRow(kind, QUrl("qrc:/qt/qml/Tavu/Gifts/GiftSentRow.qml"));
    connect(&sending, &GiftSending::paid, this, [this](const GiftEvent &event) { m_parts->events.give(event); });
}

void Gifts::setInBackground(bool inBackground)
{
    // Remembered for parts that are made while the window is hidden.
    m_isInBackground = inBackground;
    m_parts->celebrations.setSuspended(inBackground);
}
