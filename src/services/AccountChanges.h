// What the signed-in user has asked the service to change, from the click to the answer. It belongs to his account, not
// to the panel or the room in which he asked: it goes on without them, and its result finds him wherever he is. When
// somebody else is signed in by then, nobody is told.
//
//     const auto send = [api = &m_api, order]() -> Task<ChangeResult> { ... makeChange(...) ... };
//     m_ui.changes.run<ChangeResult>("photo comments/17", send, [ui = &m_ui](const ChangeResult &result) { ... });
//
// `send` must hold nothing that ends with the view or the stay; it keeps copies, or a QPointer where it may also do
// something for them. It must also hold the session's token, as the user may have signed out before it needs that. Who
// waits for the answer with co_await may end earlier; the change doesn't.
//
// A view that opens asks whether something is still being sent about what it shows, and loads that afterwards:
//
//     co_await m_ui.changes.settled("photo comments/17");
#pragma once

#include "base/Task.h"

#include <QHash>
#include <QObject>
#include <QScopeGuard>

class AccountChanges : public QObject
{
    Q_OBJECT

public:
    using QObject::QObject;

    // `matter` says what is changed, by words and numbers that tell it from everything else. It can have parts: whoever
    // asks about "room 7" below means "room 7/songs", too. `tell` is called with the result while the same account is
    // signed in.
    template <typename Result>
    Eventual<Result> run(const QString &matter, std::function<Task<Result>()> send,
                         std::function<void(const Result &)> tell = {})
    {
        const Eventual<Result> answer;
        m_flows.run(carryOut(matter, std::move(send), std::move(tell), answer));
        return answer;
    }

    // For the present account
    bool isUnderWay(const QString &matter) const;
    Task<> settled(QString matter); // ends when nothing is under way about the matter
    Task<> allSettled();

    // Whose changes begin from now on; 0 while nobody is signed in.
    void setAccount(qint64 account) { m_account = account; }
    qint64 account() const { return m_account; }

Q_SIGNALS:
    void changed(const QString &matter); // something about it is sent now, or has its answer

private:
    using Key = std::pair<qint64, QString>; // whose, and what

    void begin(const Key &key);
    void end(const Key &key);

    template <typename Result>
    Task<> carryOut(QString matter, std::function<Task<Result>()> send, std::function<void(const Result &)> tell,
                    Eventual<Result> answer)
    {
        const qint64 account = m_account;
        std::optional<Result> result;
        try {
            begin({account, matter});
            const auto sending = qScopeGuard([&] { end({account, matter}); });
            result = co_await send();
        } catch (...) {
            answer.fail(std::current_exception());
        }
        if (!result)
            co_return;
        if (tell && account == m_account)
            tell(*result);
        answer.set(*result);
    }

    qint64 m_account = 0;
    QHash<Key, int> m_underWay; // how many changes of each matter
    Scope m_flows;
};
