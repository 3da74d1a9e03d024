/*
 * Tests how PagedList asks for pages one by one: what it does after a failure, when it stops, and
 * which answer counts if two are under way. The list is given a function that fetches a page, and
 * here that function serves numbers from memory and waits on a ManualClock. Nothing arrives until
 * a test advances this clock, so loading can be caught half-way.
 */
#include "base/PagedList.h"
#include "support/ManualClock.h"

#include <QSet>
#include <QTest>

using namespace std::chrono_literals;

// The entries are numbers here. Each page takes a second to arrive.
class PagedListTest : public QObject
{
    Q_OBJECT

private:
    struct Numbers {
        ManualClock clock;
        QList<QList<int>> service; // the pages that the service has
        bool saysThereIsMore = false;
        bool isDown = false;
        QList<int> asked;
        QSet<int> entries;
        // Declared last, as its function uses the members above through this; the object must
        // therefore stay where it was made.
        PagedList pages{[this](int number) { return takePage(number); }};

        Task<PagedList::Page> takePage(int number)
        {
            asked << number;
            // The page is taken before the wait, so a later change of service doesn't alter an
            // answer under way. Beyond the end the last page comes again, which brings no new
            // entries.
            const QList<int> page = service.value(number - 1, service.last());
            co_await clock.sleep(1s);
            if (isDown)
                throw FailureError({.kind = Failure::Offline});
            if (number == 1)
                entries.clear();
            const qsizetype before = entries.size();
            entries.unite(QSet<int>(page.begin(), page.end()));
            co_return PagedList::Page{.newEntries = entries.size() - before,
                                      .hasMore = saysThereIsMore || number < service.size(),
                                      .total = 5};
        }
    };

private Q_SLOTS:
    void goesOnWhereItStopped()
    {
        Numbers list;
        list.service = {{1, 2}, {3, 4}, {5}};
        list.pages.loadMore();
        QVERIFY(list.pages.isLoading());
        list.pages.loadMore(); // nothing happens, as the page is already being loaded
        list.clock.advance(1s);
        QCOMPARE(list.pages.total(), 5);
        list.isDown = true;
        list.pages.loadMore();
        list.clock.advance(1s);
        QVERIFY(list.pages.hasFailed() && list.pages.hasMore());
        QCOMPARE(list.entries.size(), 2);
        list.isDown = false;
        // The first two rounds fetch page 2 again and page 3; the last two ask nothing, as
        // hasMore() is false by then.
        for (int i = 0; i < 4; ++i) {
            list.pages.loadMore();
            QVERIFY(!list.pages.hasFailed());
            list.clock.advance(1s);
        }
        QCOMPARE(list.asked, QList<int>({1, 2, 2, 3}));
        QCOMPARE(list.entries.size(), 5);
        QVERIFY(!list.pages.hasMore());
    }

    void endsWhereAPageBringsNothingNew()
    {
        Numbers list;
        list.service = {{1, 2}, {3, 4}};
        list.saysThereIsMore = true;
        for (int i = 0; i < 9; ++i) {
            list.pages.loadMore();
            list.clock.advance(1s);
        }
        // Page 3 repeats 3 and 4 and brings nothing new, which ends the list although the service
        // says there is more.
        QCOMPARE(list.asked, QList<int>({1, 2, 3}));
        list.pages.reload(); // there may be more now
        list.clock.advance(1s);
        QVERIFY(list.pages.hasMore());
    }

    void takesNoOlderAnswerAfterANewerQuestion()
    {
        Numbers list;
        list.service = {{1, 2}, {3, 4}};
        list.pages.reload();
        list.clock.advance(1s);
        list.pages.loadMore();
        list.clock.advance(500ms);
        list.service = {{7}};
        bool isSettled = false;
        Scope waiting;
        waiting.run([&]() -> Task<> {
            co_await list.pages.settled();
            isSettled = true;
        });
        list.pages.reload();
        // Page 2 was asked for 1100 ms ago and its second is over, but the reload is only 600 ms
        // old, so settled() must still wait.
        list.clock.advance(600ms);
        QVERIFY(!isSettled);
        list.clock.advance(1s);
        QVERIFY(isSettled);
        QCOMPARE(list.entries, QSet<int>({7}));
        QCOMPARE(list.pages.page(), 1);
    }
};

QTEST_GUILESS_MAIN(PagedListTest)
#include "test_paged_list.moc"
