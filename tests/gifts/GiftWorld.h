// A room with gifts. The test plays the service.
#pragma once

#include "GiftParts.h"
#include "support/Places.h"
#include "support/RoomWorld.h"

inline const QString ali = "user_2_77";
inline const QString omar = "user_3_77";
inline const QString guest = "user_4_77";

// The gifts' numbers. The rose and the heart are small and cost 10 and 30 coins, the crown is large and costs 1000, and
// the lantern, for 500, has both sizes.
constexpr int rose = 1, crown = 2, lantern = 3, heart = 4;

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
            if ((call != "send" && call != "redeem") || answers.isEmpty())
                return usual(request);
            const HttpReply answer = answers.size() > 1 ? answers.takeFirst() : answers.first();
            return answer.status == 0 ? ScriptedHttp::fail(Failure::TimedOut) : answer;
        };
    }

    // The service's answers to payments, one for each try; the last one is repeated. Status 0 means that no answer
    // comes. While the list is empty, payments succeed.
    QList<HttpReply> answers;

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
