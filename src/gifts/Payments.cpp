#include "Payments.h"

#include "base/Signal.h"
#include "services/RefusalText.h"

#include <QLoggingCategory>
#include <QScopeGuard>
#include <QUuid>

using namespace std::chrono_literals;

Q_LOGGING_CATEGORY(logPayments, "tavu.payments")

namespace {

constexpr auto patience = 30s; // for an answer; a slow service may carry out later what is given up here
constexpr auto silence = 20s; // until the user is told
// So long after its request was given up, a payment that the ledger doesn't show wasn't made.
constexpr auto slowestEntry = 15s;
constexpr auto longestWish = 30s; // later the user may not want it any more
constexpr auto longestSearch = 12h; // while the ledger can't be read

// The service itself didn't want it. After a lost answer that proves nothing, but it is the reason when the ledger
// doesn't show the payment either.
bool hasRefused(const ApiReply &reply)
{
    return reply.isFromService && (reply.failure || reply.json["success"] == QJsonValue(false));
}

// The ledger's entry as the service would have answered.
ChangeResult doneAs(const LedgerEntry &entry)
{
    QJsonObject reply{{"success", true}};
    if (const qint64 net = entry.creditsReceived.value_or(std::abs(entry.netAmount)); net > 0)
        reply.insert("net", net);
    if (entry.pointsReceived > 0)
        reply.insert("points_added", entry.pointsReceived);
    return {ChangeResult::Done, {.json = reply, .isFromService = true}};
}

// Tells the log what was decided about a payment. Names, and sentences of the service, stay out of it.
void note(const Payment &payment, const QString &what)
{
    const QJsonObject &order = payment.order;
    const QString about =
        payment.isGift()
            ? QString("gift %1 for %2 coins").arg(order["gift_id"].toInteger()).arg(payment.price)
            : QString("redemption of %1 into %2").arg(order["amount"].toInteger()).arg(order["type"].toString());
    qCInfo(logPayments).noquote() << "Payment" << payment.id.left(8) << '(' + about + "):" << what;
}

QString describe(PaymentLedger::Finding::Answer answer)
{
    switch (answer) {
    case PaymentLedger::Finding::Shown:
        return "the ledger shows it, so it was paid";
    case PaymentLedger::Finding::Missing:
        return "the ledger doesn't show it, so it wasn't paid";
    case PaymentLedger::Finding::Unreadable:
        return "the ledger can't be read, so nobody knows yet whether it was paid";
    case PaymentLedger::Finding::SessionOver:
        return "the session is over, so the ledger is asked once the user has signed in";
    }
    return {};
}

} // namespace

Payment Payments::make(const QString &address, const QJsonObject &order, qint64 account) const
{
    Payment payment{.id = QUuid::createUuid().toString(QUuid::WithoutBraces),
                    .address = address,
                    .order = order,
                    .account = account,
                    .madeAt = m_needs.clock.msSinceEpoch(),
                    .askedAt = m_needs.clock.elapsed()};
    if (payment.isGift())
        payment.order["idempotency_key"] = payment.id;
    return payment;
}

Task<std::optional<ChangeResult>> Payments::pay(Payment payment, std::function<void()> onSilence)
{
    m_underWay << payment.id;
    const auto over = qScopeGuard([this, id = payment.id] { m_underWay.removeOne(id); });
    const auto silent = m_needs.clock.after(silence, std::move(onSilence));
    payment.token = co_await tokenFor(payment);
    if (!payment.mayBeDone && payment.token.isEmpty()) {
        note(payment, "not sent, as nobody is signed in");
        co_return ChangeResult{ChangeResult::Refused, withoutSession()};
    }
    const bool isNew = !payment.mayBeDone;
    if (isNew) {
        payment = co_await m_ledger.noteNewest(payment);
        co_await m_open.keep(payment);
    }
    for (ChangeResult latest;;) {
        if (isNew) {
            latest = co_await send(payment);
            if (latest.isDone() || (latest.kind == ChangeResult::Refused && !payment.mayBeDone))
                co_return end(payment, latest);
            payment.mayBeDone = true;
        }
        const PaymentLedger::Finding found = co_await askLedger(payment);
        if (found.answer == PaymentLedger::Finding::SessionOver)
            co_return std::nullopt;
        if (found.answer == PaymentLedger::Finding::Shown)
            co_return end(payment, doneAs(found.entry));
        if (found.answer == PaymentLedger::Finding::Unreadable)
            co_return end(payment, ChangeResult());
        if (hasRefused(latest.reply))
            co_return end(payment, {ChangeResult::Refused, latest.reply});
        if (!isNew || !mayBeSentAgain(payment))
            co_return end(payment, {ChangeResult::NotDone, latest.reply});
    }
}

// Only what the service can recognise, and only as long as the user waits for it.
bool Payments::mayBeSentAgain(const Payment &payment) const
{
    return payment.isGift() && m_needs.clock.msSinceEpoch() - payment.madeAt < Clock::Duration(longestWish).count();
}

// The user may have signed in anew since he asked. When he has signed out, the session in which he did is still good.
Task<QString> Payments::tokenFor(Payment payment)
{
    const auto account = co_await m_needs.sessionStore.loadSavedAccount();
    const QString token = co_await m_needs.sessionStore.readSessionToken();
    const bool isHis = account && account->id == payment.account && !token.isEmpty();
    co_return isHis ? token : payment.token;
}

Task<ChangeResult> Payments::send(Payment payment)
{
    payment.order["session_token"] = co_await tokenFor(payment);
    note(payment, payment.mayBeDone ? "sent again" : "sent");
    const ApiReply reply = co_await m_needs.api.postJson(payment.address, payment.order, patience, ServiceApi::once);
    const ChangeResult result{resultOf(reply), reply};
    note(payment, describe(result));
    co_return result;
}

// Looks until the payment is there, or can't come any more.
Task<PaymentLedger::Finding> Payments::askLedger(Payment payment)
{
    const Clock::Duration givenUpAt = m_needs.clock.elapsed();
    std::optional<PaymentLedger::Finding::Answer> noted;
    for (Clock::Duration pause = 5s;; pause = std::min<Clock::Duration>(2 * pause, 15s)) {
        const Clock::Duration lookedAt = m_needs.clock.elapsed();
        payment.token = co_await tokenFor(payment);
        PaymentLedger::Finding found{PaymentLedger::Finding::SessionOver};
        if (!payment.token.isEmpty())
            found = co_await m_ledger.find(payment);
        const bool isOpen =
            found.answer == PaymentLedger::Finding::Unreadable
                ? m_needs.clock.msSinceEpoch() - payment.madeAt < Clock::Duration(longestSearch).count()
                : found.answer == PaymentLedger::Finding::Missing && lookedAt - givenUpAt < slowestEntry;
        const bool isNews = !isOpen || found.answer == PaymentLedger::Finding::Unreadable;
        if (isNews && std::exchange(noted, found.answer) != found.answer)
            note(payment, describe(found.answer));
        if (!isOpen)
            co_return found;
        co_await within(m_needs.clock, pause, emitted(this, &Payments::hurried));
    }
}

std::optional<ChangeResult> Payments::end(const Payment &payment, const ChangeResult &result)
{
    if (!isOfUser(payment))
        return std::nullopt;
    m_news.takeBack(payment);
    m_open.settle(payment, result.isDone());
    return result;
}

void Payments::tell(const Payment &payment, const QString &title, const QString &text)
{
    if (isOfUser(payment))
        m_news.tell(payment, title, text);
}

Task<QList<Payment>> Payments::unfinished()
{
    QList<Payment> payments = co_await m_open.all();
    payments.removeIf([this](const Payment &each) { return !isOfUser(each) || m_underWay.contains(each.id); });
    co_return payments;
}
