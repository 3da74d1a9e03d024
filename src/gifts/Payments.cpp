#include "Payments.h"

#include "base/Json.h"
#include "base/Signal.h"
#include "services/RefusalText.h"

#include <QScopeGuard>
#include <QUuid>

using namespace std::chrono_literals;

static constexpr auto patience = 10s; // how long each try waits for its answer
static constexpr int triesUntilTold = 3;

// Whether this answer settles the payment. When an earlier try may have gone through (`mayBeDone`), a refusal for too
// many requests or an ended session says nothing about that try, so it settles nothing.
static bool isDecided(const ApiReply &reply, bool mayBeDone)
{
    const ChangeResult::Kind result = resultOf(reply);
    if (result != ChangeResult::Refused)
        return result == ChangeResult::Done;
    if (reply.failure && reply.failure->status == 409)
        return false; // the service is still working on the same payment
    return !mayBeDone || !isTurnedAway(reply);
}

Payment Payments::make(const QString &address, QJsonObject order, qint64 account) const
{
    order["idempotency_key"] = QUuid::createUuid().toString(QUuid::WithoutBraces);
    return {.address = address,
            .order = order,
            .account = account,
            .madeAt = m_needs.clock.msSinceEpoch(),
            .askedAt = m_needs.clock.elapsed()};
}

Task<std::optional<ChangeResult>> Payments::pay(Payment payment, std::function<void()> onSilence)
{
    m_asked << payment.key();
    const auto asked = qScopeGuard([this, key = payment.key()] { m_asked.removeOne(key); });
    keep(payment); // stored before it is sent, as the program may be closed before the answer comes
    for (int attempt = 1;; ++attempt) {
        const auto account = co_await m_needs.sessionStore.loadSavedAccount();
        const QString token = co_await m_needs.sessionStore.readSessionToken();
        const bool isSignedIn = account && account->id == payment.account && !token.isEmpty();
        if (!isSignedIn && payment.mayBeDone)
            co_return std::nullopt;
        if (!isSignedIn) {
            end(payment); // it was never sent, and the user is told so
            const ApiReply signedOut{
                .json = {}, .failure = Failure{.kind = Failure::SessionEnded}, .isFromService = true};
            co_return ChangeResult{ChangeResult::Refused, signedOut};
        }
        // The computer may have slept since the last try, or somebody else was signed in.
        if (isTooOld(payment)) {
            end(payment);
            co_return ChangeResult();
        }
        QJsonObject order = payment.order;
        order["session_token"] = token;
        const ApiReply reply = co_await m_needs.api.postJson(payment.address, order, patience, ServiceApi::once);
        if (isDecided(reply, payment.mayBeDone)) {
            end(payment);
            co_return ChangeResult{resultOf(reply), reply};
        }
        if (isSessionOver(reply))
            co_return std::nullopt;
        payment.mayBeDone = true;
        if (attempt == triesUntilTold)
            onSilence();
        const Clock::Duration pause = attempt < triesUntilTold ? attempt * 1s : 15s;
        co_await within(m_needs.clock, pause, emitted(this, &Payments::hurried));
    }
}

void Payments::tell(const Payment &payment, const QString &title, const QString &text)
{
    m_waiting[payment.key()].restart(tellWhenFree(payment.askedAt, title, text));
}

Task<> Payments::tellWhenFree(Clock::Duration askedAt, QString title, QString text)
{
    // Whoever has done nothing since then waits for it: at once, or in the panel where he has asked for the payment.
    bool isExpected = m_needs.dialogs.isOpen() || m_needs.clock.elapsed() - askedAt < 1s;
    if (m_needs.dialogs.hasInputSince(askedAt) || m_needs.dialogs.hasToAnswer())
        isExpected = co_await m_needs.waitUntilFree("card-giftcard", title);
    m_telling.run(m_needs.explain(title, text, isExpected));
}

Task<QList<Payment>> Payments::unfinished()
{
    co_await awaitPreferences(m_needs.clock, m_needs.preferences);
    read();
    const auto account = co_await m_needs.sessionStore.loadSavedAccount();
    QList<Payment> payments = m_open;
    payments.removeIf(
        [&](const Payment &each) { return !account || each.account != account->id || m_asked.contains(each.key()); });
    co_return payments;
}

// The service remembers a payment's key only for some time. After that it would take a repetition for a new payment,
// and the user would pay twice.
bool Payments::isTooOld(const Payment &payment) const
{
    return std::abs(m_needs.clock.msSinceEpoch() - payment.madeAt) > std::chrono::milliseconds(12h).count();
}

void Payments::keep(const Payment &payment)
{
    read();
    forget(payment);
    m_open << payment;
    m_open.last().mayBeDone = true; // a later run that finds it doesn't know whether it went through
    write();
}

void Payments::end(const Payment &payment)
{
    forget(payment);
    m_waiting.erase(payment.key());
}

void Payments::forget(const Payment &payment)
{
    m_open.removeIf([&](const Payment &each) { return each.key() == payment.key(); });
    write();
}

void Payments::read()
{
    if (m_isRead || !m_needs.preferences.isAvailable())
        return;
    m_isRead = true;
    const QJsonArray stored = decodeJson(m_needs.preferences.text(m_storedAs).value_or(QString()).toUtf8()).toArray();
    for (const auto &entry : stored) {
        const QJsonObject each = entry.toObject();
        m_open << Payment{.address = each["address"].toString(),
                          .order = each["order"].toObject(),
                          .account = each["account"].toInteger(),
                          .madeAt = each["made_at"].toInteger(),
                          .mayBeDone = true};
    }
}

void Payments::write()
{
    if (!m_isRead)
        return;
    QJsonArray open;
    for (const Payment &each : m_open)
        open << QJsonObject{
            {"address", each.address}, {"order", each.order}, {"account", each.account}, {"made_at", each.madeAt}};
    if (open.isEmpty())
        m_needs.preferences.remove(m_storedAs);
    else
        m_needs.preferences.write(m_storedAs, QString::fromUtf8(encodeJson(open)));
}
