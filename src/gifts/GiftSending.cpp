#include "GiftSending.h"

#include "base/Identity.h"
#include "base/Json.h"
#include "base/Numbers.h"

#include <QPointer>

namespace {

const QString recentKey = QStringLiteral("gift_recent_send_ids_v1");
constexpr qsizetype mostRecent = 8;

// Somebody has another identity in each stay, but one account.
QString accountOf(const QString &identity)
{
    const auto number = userIdFromIdentity(identity);
    return number ? QString::number(*number) : identity;
}

} // namespace

GiftSending::GiftSending(const GiftNeeds &needs, GiftWallet &wallet, RoomController &room)
    : m_needs(needs), m_wallet(wallet), m_room(room), m_keys(needs.preferences, "gift_unanswered_v1")
{
}

bool GiftSending::Order::operator==(const Order &other) const
{
    return giftId == other.giftId && accountOf(receiverIdentity) == accountOf(other.receiverIdentity);
}

bool GiftSending::isOnItsWay(qint64 giftId, const QString &receiverIdentity) const
{
    return m_onTheirWay.contains(Order{giftId, receiverIdentity});
}

void GiftSending::sendGift(qint64 giftId, const QString &receiverIdentity, const QString &receiverName)
{
    const Order order{giftId, receiverIdentity, receiverName};
    if (!m_onTheirWay.contains(order))
        m_flows.run(send(order));
}

Task<> GiftSending::send(Order order)
{
    m_onTheirWay << order;
    Q_EMIT changed();
    const Problem problem = co_await pay(order);
    m_onTheirWay.removeOne(order);
    Q_EMIT changed();
    co_await m_wallet.refreshGiftWallet();
    if (problem.text.isEmpty())
        co_return;
    const QVariantMap values{{"title", m_needs.text(problem.title)},
                             {"text", problem.text},
                             {"cancelText", ""},
                             {"confirmText", m_needs.text("gifts.ok")}};
    co_await m_needs.dialogs.confirm("ConfirmDialog", values);
}

Task<GiftSending::Problem> GiftSending::pay(Order order)
{
    const QPointer<RoomSession> session = &m_room.session();
    const LocalUser &user = session->localUser();
    const qint64 roomNumber = user.join().roomNumber;
    if (user.isGuestAccount())
        co_return problem("gifts.guest_not_allowed");
    if (!m_wallet.areGiftsEnabledInRoom(roomNumber))
        co_return problem(m_wallet.unavailableKey(roomNumber));

    const QString googleId = user.localGoogleId();
    GiftEvent event{.giftId = order.giftId,
                    .senderIdentity = user.localIdentity(),
                    .senderName = user.displayName(),
                    .receiverIdentity = order.receiverIdentity,
                    .receiverName = order.receiverName};
    const QString address = m_needs.api.addresses().buildApiUrl("gifts/send"); // that of this room
    const QString token = co_await m_needs.session.readSessionToken();
    if (token.isEmpty())
        co_return problem("rooms.session_expired");

    const QStringList parts{accountOf(event.senderIdentity), QString::number(order.giftId), accountOf(event.receiverIdentity)};
    const QString payment = parts.join(u' ');
    const QJsonObject body{{"room_number", roomNumber},
                           {"gift_id", order.giftId},
                           {"sender_google_id", googleId},
                           {"sender_display_name", event.senderName},
                           {"sender_identity", event.senderIdentity},
                           {"receiver_identity", event.receiverIdentity},
                           {"receiver_display_name", event.receiverName},
                           {"session_token", token},
                           {"idempotency_key", m_keys.keyOf(payment)}};
    const int asked = m_wallet.ask();
    const ApiReply reply = co_await m_needs.api.postJson(address, body);
    m_keys.take(payment, reply);
    if (!reply.isSuccess())
        co_return refusal(reply, order.receiverName);

    if (const auto balance = jsonInteger(reply.json["send_balance"]))
        m_wallet.take(*balance, asked);
    recordRecentGiftSend(order.giftId);
    event.transactionId = jsonInteger(reply.json["transaction_id"]).value_or(0);
    if (session == &m_room.session())
        Q_EMIT paid(event);
    co_return Problem();
}

GiftSending::Problem GiftSending::refusal(const ApiReply &reply, const QString &receiverName) const
{
    if (mentionsInvalidSession(reply))
        return problem("rooms.session_expired");
    const bool isBusy = reply.failure && reply.failure->kind == Failure::RateLimited;
    if (!isAnswer(reply) && !isBusy)
        return {.text = m_needs.text("gifts.send_unknown", {{"name", receiverName}}), .title = "gifts.send_unknown_title"};
    if (const QString reason = ownReason(reply); !reason.isEmpty())
        return {.text = reason};
    return problem("gifts.send_failed");
}

QList<qint64> GiftSending::recentGiftIds() const
{
    QList<qint64> ids;
    const QStringList stored = m_needs.preferences.texts(recentKey).value_or(QStringList());
    for (const QString &text : stored) {
        if (const qint64 id = readWholeNumber(text).value_or(0); id > 0)
            ids << id;
    }
    return ids.mid(0, mostRecent);
}

void GiftSending::recordRecentGiftSend(qint64 giftId)
{
    if (!m_needs.preferences.isAvailable())
        return;
    QStringList ids{QString::number(giftId)};
    const QList<qint64> before = recentGiftIds();
    for (const qint64 id : before) {
        if (id != giftId)
            ids << QString::number(id);
    }
    m_needs.preferences.write(recentKey, ids.mid(0, mostRecent));
}
