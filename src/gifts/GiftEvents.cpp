/*
 * Turns reports of gifts into arrived() signals and, later, into rows of the chat. A report from
 * the room passes through read() and take(); a gift the user has paid for enters through give(),
 * which tells the room and then uses the same take(). There m_known lets a numbered transaction
 * through once, however many messages name it.
 */
#include "GiftEvents.h"

GiftEvents::GiftEvents(const GiftCatalog &catalog, RoomSession &session) : m_catalog(catalog), m_session(session)
{
    session.messages().on("gift_sent", [this](const RoomMessage &message) { take(read(message)); });
}

// A member can only report gifts of his own. The names are looked up among the room's people: taken from the message,
// they would let him write anything over everybody's screen.
GiftEvent GiftEvents::read(const RoomMessage &message) const
{
    const ParticipantNames &names = m_session.names();
    const JsonRecord &content = message.content;
    const QString receiver = content.text("receiver_identity");
    GiftEvent event{.transactionId = content.integer("transaction_id"),
                    .giftId = content.integer("gift_id"),
                    .isLarge = isLargeGiftSize(content.text("animation_size")),
                    .senderIdentity = message.sender,
                    .receiverIdentity = receiver};
    event.senderName = names.participantDisplayLabel(message.sender);
    // Without an identity there is nobody to look up, so the name in the message goes through
    // labelForParticipantName() instead.
    event.receiverName = receiver.isEmpty() ? names.labelForParticipantName(content.text("receiver_name"))
                                            : names.participantDisplayLabel(receiver);
    return event;
}

void GiftEvents::take(GiftEvent event)
{
    if (event.giftId <= 0)
        return;
    // A gift without a positive transaction number can't be recognised again, so each report of it
    // arrives. The key holds the sender, too: number 7 from two senders makes two gifts.
    if (event.transactionId > 0) {
        const std::pair key{event.senderIdentity, event.transactionId};
        if (m_known.contains(key))
            return;
        m_known.insert(key);
    }
    // The catalog's size wins; the one in the message counts only for a gift that the catalog
    // doesn't have.
    if (const auto gift = m_catalog.findGiftById(event.giftId))
        event.isLarge = gift->isLarge();
    Q_EMIT arrived(event);
}

void GiftEvents::give(const GiftEvent &event)
{
    tellRoom(event);
    take(event);
}

void GiftEvents::tellRoom(const GiftEvent &event)
{
    const auto gift = m_catalog.findGiftById(event.giftId);
    QJsonObject message{{"type", "gift_sent"},
                        {"gift_id", event.giftId},
                        {"sender_name", event.senderName},
                        {"receiver_name", event.receiverName},
                        {"sender_identity", event.senderIdentity},
                        {"receiver_identity", event.receiverIdentity},
                        {"amount_credits", gift ? gift->price : 0},
                        {"animation_size", gift ? gift->animationSize : "small"}};
    // Left out rather than sent as 0: take() regards only positive numbers as transactions.
    if (event.transactionId > 0)
        message.insert("transaction_id", event.transactionId);
    if (gift)
        message.insert("gift_name", gift->nameAr);
    m_session.messages().send(message);
}

void GiftEvents::writeRow(const GiftEvent &event)
{
    // The row is written even when the catalog doesn't have the gift, so that the chat still tells
    // who gave to whom.
    const GiftCatalogItem gift = m_catalog.findGiftById(event.giftId).value_or(GiftCatalogItem());
    ChatMessage row = m_session.chatLog().newSystemMessage({}, event.isLarge ? "gift_sent" : "gift_sent_small");
    row.senderLabel = event.senderName;
    row.text = event.receiverName;
    // The preview may be a large animation, which a small gift must not show.
    const bool hasOwn = event.isLarge || !gift.smallAnimation.isEmpty();
    row.data = QVariantMap{{"address", hasOwn ? gift.preview() : gift.thumbnail}, {"still", gift.thumbnail}};
    m_session.chatLog().append(row);
}
