/*
 * Pays for gifts and tells the user how each payment ended. sendGift() starts send(), which builds
 * the payment from the room's session; resume() rebuilds orders from unfinished payments. Both
 * lead to pay(), which hands a success to settle() and other results to explain(). Meanwhile the
 * order stands in m_onTheirWay, which keeps the same gift from being paid for twice at a time. The
 * flows belong to this object and not to the sheet, so a payment goes on after the sheet has
 * closed.
 */
#include "GiftSending.h"

#include "base/Identity.h"
#include "base/Json.h"
#include "base/Numbers.h"
#include "services/RefusalText.h"

namespace {

const QString recentKey = QStringLiteral("gift_recent_send_ids_v1");
constexpr qsizetype mostRecent = 8;

// People get a new identity with each stay in a room; their account stays the same.
QString accountOf(const QString &identity)
{
    // An identity without an account number stands for itself.
    const auto number = userIdFromIdentity(identity);
    return number ? QString::number(*number) : identity;
}

} // namespace

GiftSending::GiftSending(const GiftNeeds &needs, GiftWallet &wallet, RoomController &room)
    : m_needs(needs), m_wallet(wallet), m_room(room), m_payments(m_needs, "gifts_unanswered_v2")
{}

bool GiftSending::Order::operator==(const Order &other) const
{
    // The receiver's name and isUnclear are left out on purpose: lookups are made with an empty
    // name, and setUnclear() must find an order whatever its state. The payer counts, so another
    // account can send the same gift to the same person.
    return giftId == other.giftId && payer == other.payer &&
           accountOf(receiverIdentity) == accountOf(other.receiverIdentity);
}

bool GiftSending::isOnItsWay(qint64 giftId, const QString &receiverIdentity) const
{
    return m_onTheirWay.contains(Order{giftId, receiverIdentity, {}, m_needs.changes.account()});
}

bool GiftSending::isUnclear(qint64 giftId, const QString &receiverIdentity) const
{
    const auto found = std::ranges::find(m_onTheirWay, Order{giftId, receiverIdentity, {}, m_needs.changes.account()});
    return found != m_onTheirWay.end() && found->isUnclear;
}

void GiftSending::sendGift(qint64 giftId, const QString &receiverIdentity, const QString &receiverName)
{
    const Order order{giftId, receiverIdentity, receiverName, m_needs.changes.account()};
    if (!m_onTheirWay.contains(order))
        m_flows.run(send(order));
}

void GiftSending::setOnItsWay(const Order &order, bool isOnItsWay)
{
    if (isOnItsWay)
        m_onTheirWay << order;
    else
        m_onTheirWay.removeOne(order);
    Q_EMIT changed();
}

void GiftSending::setUnclear(const Order &order)
{
    const auto found = std::ranges::find(m_onTheirWay, order);
    if (found != m_onTheirWay.end())
        found->isUnclear = true;
    Q_EMIT changed();
}

Task<> GiftSending::send(Order order)
{
    // The session is read only before the co_await below, during which the user may leave the
    // room.
    const LocalUser &user = m_room.session().localUser();
    const qint64 roomNumber = user.join().roomNumber;
    if (user.isGuestAccount())
        co_return refuse(m_needs.text("gifts.guest_not_allowed"));
    if (!m_wallet.areGiftsEnabledInRoom(roomNumber))
        co_return refuse(m_needs.text(m_wallet.unavailableKey(roomNumber)));
    const QJsonObject body{{"room_number", roomNumber},
                           {"gift_id", order.giftId},
                           {"sender_google_id", user.localGoogleId()},
                           {"sender_display_name", user.displayName()},
                           {"sender_identity", user.localIdentity()},
                           {"receiver_identity", order.receiverIdentity},
                           {"receiver_display_name", order.receiverName}};
    // Depends on the present room, so the payment keeps it.
    const QString address = m_needs.api.addresses().buildApiUrl("gifts/send");
    Payment payment = m_payments.make(address, body, order.payer);
    payment.price = m_wallet.priceOf(order.giftId);
    // Entered before the first wait, so that a second sendGift() finds the order while the token
    // is still being read.
    setOnItsWay(order, true);
    payment.token = co_await m_needs.sessionStore.readSessionToken(); // he may have signed out when it is needed
    co_await pay(order, payment);
}

Task<> GiftSending::resume()
{
    const QList<Payment> payments = co_await m_payments.unfinished();
    for (const Payment &payment : payments) {
        // These keys are the ones send() writes into the body. They must stay the same in both
        // places, or a stored payment comes back without its gift or receiver.
        const Order order{payment.order["gift_id"].toInteger(), payment.order["receiver_identity"].toString(),
                          payment.order["receiver_display_name"].toString(), payment.account};
        setOnItsWay(order, true);
        m_flows.run(pay(order, payment));
    }
}

Task<> GiftSending::pay(Order order, Payment payment)
{
    // Drawn before the payment and handed to the wallet with the balance from the reply, so that
    // this balance is dated by the asking and not by the answer.
    const int asked = m_wallet.nextRequest();
    // True once the user no longer waits for the result, which then has to say for whom the gift was.
    bool isEarlier = payment.mayBeDone;
    if (isEarlier)
        setUnclear(order);
    // Only the first silence is told. For a payment that may already be done, isEarlier is true
    // from the start, and nothing is told here.
    const auto onSilence = [&] {
        if (std::exchange(isEarlier, true))
            return;
        setUnclear(order);
        tellUnknown(payment, m_needs.text("gifts.send_unknown", {{"name", order.receiverName}}));
        // The payment may have gone through, so the balance that is shown may be wrong.
        m_flows.run(m_wallet.refreshGiftWallet());
    };
    const std::optional<ChangeResult> result = co_await m_payments.pay(payment, onSilence);
    setOnItsWay(order, false);
    // Without a result the user is told only if he still waits; after a silence he already knows
    // that the outcome is unknown.
    if (!result && !isEarlier)
        tellUnknown(payment, m_needs.text("rooms.session_expired"));
    if (!result)
        co_return;
    if (result->isDone())
        settle(order, payment, result->reply, isEarlier, asked);
    else
        explain(order, payment, *result, isEarlier);
    // Also after a refusal, as the balance shown may be what misled the user.
    co_await m_wallet.refreshGiftWallet();
}

void GiftSending::settle(const Order &order, const Payment &payment, const ApiReply &reply, bool isEarlier, int asked)
{
    // Taken at once from the reply, so that the new balance doesn't have to wait for the refresh
    // at the end of pay().
    if (const auto balance = jsonInteger(reply.json["send_balance"]))
        m_wallet.take(*balance, asked);
    recordRecentGiftSend(order.giftId);
    const qint64 roomNumber = payment.order["room_number"].toInteger();
    // The gift is announced only in the room in which it was paid for. If the user has moved from
    // room 5 to room 8, he gets a notice, and room 8 hears nothing.
    const bool isInRoom = m_room.isInRoom() && m_room.roomNumber() == roomNumber;
    if (isEarlier || !isInRoom)
        m_needs.notices.showForSure(m_needs.text("gifts.earlier_sent", {{"name", order.receiverName}}));
    if (isInRoom) {
        Q_EMIT paid({.transactionId = jsonInteger(reply.json["transaction_id"]).value_or(0),
                     .giftId = order.giftId,
                     .senderIdentity = m_room.session().localUser().localIdentity(),
                     .senderName = payment.order["sender_display_name"].toString(),
                     .receiverIdentity = order.receiverIdentity,
                     .receiverName = order.receiverName});
    }
}

void GiftSending::explain(const Order &order, const Payment &payment, const ChangeResult &result, bool isEarlier)
{
    // A late refusal gets no general reason, since the notice of tellUnsent() already says that
    // the gift wasn't sent.
    const QString failed = isEarlier ? QString() : m_needs.text("gifts.send_failed");
    const QString reason = refusalText(m_needs.texts, result, failed);
    // Comes before the refusals, because a payment with an unknown outcome must not be reported as
    // unsent.
    if (result.kind == ChangeResult::Unknown)
        return tellUnknown(payment, reason);
    if (!isEarlier)
        return m_payments.tell(payment, m_needs.text("gifts.error_title"), reason);
    tellUnsent(order.receiverName, reason);
}

void GiftSending::tellUnsent(const QString &receiverName, const QString &reason) const
{
    const QString whole = m_needs.text("gifts.earlier_refused", {{"name", receiverName}, {"reason", reason}});
    // The reason may be empty, as it is in a late refusal without one, and would leave a blank at
    // the end of the text.
    m_needs.notices.showForSure(whole.trimmed());
}

void GiftSending::refuse(const QString &text)
{
    m_flows.run(m_needs.explain(m_needs.text("gifts.error_title"), text));
}

void GiftSending::tellUnclear(const QString &receiverName)
{
    const QString text = m_needs.text("gifts.send_unknown", {{"name", receiverName}});
    m_flows.run(m_needs.explain(m_needs.text("gifts.send_unknown_title"), text));
}

void GiftSending::tellUnknown(const Payment &payment, const QString &text)
{
    m_payments.tell(payment, m_needs.text("gifts.send_unknown_title"), text);
}

QList<qint64> GiftSending::recentGiftIds() const
{
    QList<qint64> ids;
    const QStringList stored = m_needs.preferences.texts(recentKey).value_or(QStringList());
    for (const QString &text : stored) {
        // Stored texts that aren't positive whole numbers are dropped here, and so disappear from
        // the list at the next write.
        if (const qint64 id = readWholeNumber(text).value_or(0); id > 0)
            ids << id;
    }
    return ids.mid(0, mostRecent);
}

void GiftSending::recordRecentGiftSend(qint64 giftId)
{
    if (!m_needs.preferences.isAvailable())
        return; // else the list would begin anew with this gift
    // The newest gift comes first and isn't repeated: 5, 3, 9 becomes 3, 5, 9 after sending 3.
    // When eight others are stored, the last one falls out.
    QStringList ids{QString::number(giftId)};
    const QList<qint64> before = recentGiftIds();
    for (const qint64 id : before) {
        if (id != giftId)
            ids << QString::number(id);
    }
    m_needs.preferences.write(recentKey, ids.mid(0, mostRecent));
}
