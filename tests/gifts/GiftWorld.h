// A room with gifts. The test plays the service.
#pragma once

#include "GiftParts.h"
#include "support/Places.h"
#include "support/RoomWorld.h"

#include <QUrlQuery>

inline const QString ali = "user_2_77";
inline const QString omar = "user_3_77";
inline const QString guest = "user_4_77";

// The gifts' numbers. The rose and the heart are small and cost 10 and 30 coins, the crown is large and costs 1000, and
// the lantern, for 500, has both sizes.
constexpr int rose = 1, crown = 2, lantern = 3, heart = 4;

// What the service does with a payment.
struct PaymentAnswer {
    std::optional<HttpReply> reply = {}; // status 0: none comes
    bool isPaid = true;

    static PaymentAnswer refused(const QJsonObject &reply, int status = 200)
    {
        return {ScriptedHttp::json(reply, status), false};
    }
};
const PaymentAnswer paidAndLost{HttpReply{.status = 0}};
const PaymentAnswer lost{HttpReply{.status = 0}, false};

struct GiftWorld : RoomWorld, GiftParts {
    // In a room, the program asks for the gifts anew every half minute.
    explicit GiftWorld(qint64 balance = 2000) : GiftParts(static_cast<RoomWorld &>(*this))
    {
        const auto gift = [](int id, const char *ar, const char *en, int price, const char *size) {
            return QJsonObject{
                {"id", id}, {"name_ar", ar}, {"name_en", en}, {"price_credits", price}, {"animation_size", size}};
        };
        replies["catalog"] = {
            {"success", true},
            {"gifts",
             QJsonArray{gift(rose, "وردة", "Rose", 10, "small"), gift(crown, "تاج", "Crown", 1000, "large"),
                        gift(lantern, "فانوس", "Lantern", 500, "both"), gift(heart, "قلب", "Heart", 30, "small")}}};
        setBalance(balance);
        replies["send"] = {{"success", true}, {"send_balance", 1990}, {"transaction_id", 501}};
        enter({{.identity = ali, .name = "Ali"},
               {.identity = omar, .name = "Omar"},
               {.identity = guest, .name = "Guest", .metadata = R"({"is_guest": true})"}});
        forget();
        gifts.wentToBackground(); // so that gifts come into the chat at once
        http.answer = [this, usual = http.answer](const HttpRequest &request) {
            const QString call = request.address.path().section(u'/', -1);
            if (call == "ledger" && !replies.contains(call))
                return readLedger(QUrlQuery(request.address).queryItemValue("category"));
            const bool isPayment = call == "send" || call == "redeem";
            const PaymentAnswer answer = !isPayment || answers.isEmpty() ? PaymentAnswer{}
                                         : answers.size() > 1            ? answers.takeFirst()
                                                                         : answers.first();
            if (isPayment && answer.isPaid) {
                ledger.prepend(entryOf(decodeJson(request.body).toObject()));
                replies["send"]["transaction_id"] = 500 + ledger.size();
            }
            if (!answer.reply)
                return usual(request);
            return answer.reply->status == 0 ? ScriptedHttp::fail(Failure::TimedOut) : *answer.reply;
        };
    }

    // The service's answers to payments, one for each try; the last one is repeated. While the list is empty, payments
    // succeed. The service knows no keys: whatever it carries out is paid.
    QList<PaymentAnswer> answers;

    QJsonArray ledger; // the newest entry first
    bool isLedgerAway = false;
    QString nameInLedger = "%1"; // what it makes of the receiver's name in the room; it may also leave it out

    HttpReply readLedger(const QString &category) const
    {
        if (isLedgerAway)
            return {.status = 502, .body = "<html>"};
        QJsonArray entries;
        for (const auto &entry : ledger) {
            if ((entry.toObject()["type"] == "gift_send") == (category == "gift_send"))
                entries << entry;
        }
        return ScriptedHttp::json({{"success", true}, {"entries", entries}, {"total", entries.size()}});
    }

    QJsonObject entryOf(const QJsonObject &order) const
    {
        const QString time = QDateTime::fromMSecsSinceEpoch(clock.msSinceEpoch(), Qt::UTC).toString(Qt::ISODate);
        QJsonObject entry{{"id", 900 + ledger.size()}, {"created_at", time}};
        const qint64 gift = order["gift_id"].toInteger();
        if (gift > 0) {
            entry["type"] = "gift_send";
            entry["amount"] = -wallet.priceOf(gift);
            if (!nameInLedger.isEmpty())
                entry["receiver_display_name"] = nameInLedger.arg(order["receiver_display_name"].toString());
        } else {
            entry["type"] = order["type"] == "points" ? "redeem_app" : "redeem_gift";
            entry["credits_converted"] = order["amount"];
        }
        return entry;
    }

    void setBalance(qint64 balance) { replies["wallet"] = {{"success", true}, {"send_balance", balance}}; }

    void forget()
    {
        calls.clear();
        http.requests.clear();
        media().sent.clear();
    }

    // The bodies of all requests for a payment, the oldest first.
    QList<QJsonObject> orders(const QString &call = "send") const
    {
        QList<QJsonObject> bodies;
        for (const HttpRequest &request : http.requests) {
            if (request.address.path().endsWith("/gifts/" + call))
                bodies << decodeJson(request.body).toObject();
        }
        return bodies;
    }
    QStringList keys(const QString &call = "send") const // the payments' keys, each once
    {
        QStringList keys;
        for (const QJsonObject &order : orders(call))
            keys << order["idempotency_key"].toString();
        keys.removeDuplicates();
        return keys;
    }

    QStringList rows() const { return GiftParts::rows(room); }
};
