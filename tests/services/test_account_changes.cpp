#include "services/AccountChanges.h"

#include <QTest>

class AccountChangesTest : public QObject
{
    Q_OBJECT

    using Answer = Eventual<int>;

    static Task<int> wait(Answer answer) { co_return co_await answer; }

    static std::function<Task<int>()> with(const Answer &answer)
    {
        return [answer] { return wait(answer); };
    }

private Q_SLOTS:
    // Who asked may be gone, and the answer finds its account and nobody else.
    void tellsItsOwnAccountOnly()
    {
        AccountChanges changes;
        changes.setAccount(7);
        QList<int> told;
        const auto tell = [&told](const int &result) { told << result; };
        const Answer first, second, third;
        {
            Scope view;
            view.run([&]() -> Task<> { co_await changes.run<int>("song", with(first), tell); });
        }
        changes.run<int>("song", with(second), tell);
        first.set(1);
        QCOMPARE(told, QList{1});
        changes.setAccount(8);
        second.set(2);
        changes.run<int>("song", with(third), tell);
        third.set(3);
        QCOMPARE(told, (QList{1, 3}));
    }

    void tellsViewsWhatIsStillBeingSent()
    {
        AccountChanges changes;
        const Answer first, second, other;
        changes.run<int>("song", with(first));
        changes.run<int>("song", with(second));
        changes.run<int>("photo", with(other));
        bool isSettled = false;
        Scope view;
        view.run([&]() -> Task<> {
            co_await changes.settled("song");
            isSettled = true;
        });
        first.set(1);
        QVERIFY(!isSettled);
        second.fail(std::make_exception_ptr(std::runtime_error("lost")));
        QVERIFY(isSettled);
        QVERIFY(!changes.isUnderWay("song"));
        QVERIFY(changes.isUnderWay("photo"));
    }
};

QTEST_GUILESS_MAIN(AccountChangesTest)
#include "test_account_changes.moc"
