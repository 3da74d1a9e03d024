#include "Gifts.h"

#include "base/Identity.h"
#include "base/Json.h"

Gifts::Parts::Parts(Clock &clock, GiftCatalog &catalog, GiftWallet &wallet, RoomSession &session)
    : events(clock, catalog, session)
{
    QObject::connect(&events, &GiftEvents::arrived, &events, &GiftEvents::writeRow);
    QObject::connect(&session.connection(), &RoomConnection::connected, &events,
                     [&] { flows.run(keepUpToDate(clock, wallet)); });
    session.messages().on("gift_balance_updated", [this, &wallet, &session](const RoomMessage &message) {
        const qint64 userId = message.content.integer("user_id");
        const qint64 ownId = userIdFromIdentity(session.localUser().localIdentity()).value_or(0);
        if (session.localUser().isGuestAccount() || (userId > 0 && ownId > 0 && userId != ownId))
            return;
        const QJsonValue balance = message.content.value("send_balance");
        if (balance.isDouble())
            wallet.setSendBalance(jsonInteger(balance).value_or(0));
        else
            flows.run(wallet.refreshGiftWallet());
    });
}

// While the user is in a room: prices change, and gifts are switched off and on.
Task<> Gifts::Parts::keepUpToDate(Clock &clock, GiftWallet &wallet)
{
    for (;;) {
        co_await wallet.refreshGiftCatalogAndWallet();
        co_await clock.sleep(std::chrono::seconds(30));
    }
}

Gifts::Gifts(const Ui &ui, GiftCatalog &catalog, GiftWallet &wallet, GiftSending &sending, RoomController &room)
    : m_parts(room, [&clock = ui.clock, &catalog, &wallet](RoomSession &session) { return std::make_unique<Parts>(clock, catalog, wallet, session); },
              [this] { Q_EMIT roomChanged(); })
{
    for (const char *kind : {"gift_sent", "gift_sent_small"})
        ui.openers.offerRow(kind, QUrl("qrc:/qt/qml/Tavu/Gifts/GiftSentRow.qml"));
    connect(&sending, &GiftSending::paid, this, [this](const GiftEvent &event) { m_parts->events.give(event); });
}
