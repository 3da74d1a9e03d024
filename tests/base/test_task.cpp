/*
 * Checks how tasks behave inside the Scope that runs them: their order, their failures, and what
 * happens to sleeping, queued, shared or background work when a scope ends. Most tests start a
 * task, move m_clock by hand and compare what the task has written into local variables. m_clock
 * is shared by all test functions, and several of them compare its number of timers with an exact
 * figure, so a test mustn't leave a timer behind.
 */
#include "base/Background.h"
#include "base/SharedWork.h"
#include "base/Signal.h"
#include "support/ManualClock.h"

#include <QSemaphore>
#include <QTest>
#include <QTimer>

using namespace std::chrono_literals;

class TaskTest : public QObject
{
    Q_OBJECT

private Q_SLOTS:
    void tellsStepsInOrder()
    {
        QStringList steps;
        Scope scope;
        // The lambda itself is handed over, not a task made from it: its captures live in the
        // lambda object, which has to last as long as the suspended coroutine uses them.
        scope.run([&]() -> Task<> {
            steps << "start";
            co_await m_clock.sleep(1s);
            steps << "later";
            try {
                co_await failing();
            } catch (const std::runtime_error &failure) {
                steps << failure.what();
            }
        });
        // The task runs at once up to its first sleep, before the clock has moved.
        QCOMPARE(steps, QStringList("start"));
        // One advance covers two sleeps in a row. The second begins only when the first ends after
        // 1 s, so the clock has to stop at that moment instead of jumping straight to 2 s.
        m_clock.advance(2s);
        QCOMPARE(steps, QStringList({"start", "later", "broken"}));
        QVERIFY(!scope.isRunning());
    }

    void waitsForMonths()
    {
        bool isOver = false;
        // In the 32 bits of Qt's timers, these milliseconds would be none.
        const auto timer = SystemClock().after(std::chrono::milliseconds(1LL << 32), [&] { isOver = true; });
        // A timer of 0 ms would fire in this pass through the event loop.
        QCoreApplication::processEvents();
        QVERIFY(!isOver);
    }

    void endsWithItsOwner()
    {
        struct Resource {
            int &alive;
            explicit Resource(int &count) : alive(count) { ++alive; }
            ~Resource() { --alive; }
        };
        int alive = 0;
        bool wentOn = false;
        {
            Scope scope;
            scope.run([&]() -> Task<> {
                const Resource outer(alive);
                // The inner coroutine captures nothing and gets what it needs as parameters, which
                // are kept in its own frame while it sleeps.
                co_await [](int &count, Clock &clock) -> Task<> {
                    const Resource inner(count);
                    co_await clock.sleep(1s);
                }(alive, m_clock);
                wentOn = true;
            });
            // Both tasks are suspended here, outer waiting for inner, and only the inner sleep has
            // a timer.
            QCOMPARE(alive, 2);
            QCOMPARE(m_clock.timers(), 1);
        }
        // The end of the scope destroyed both coroutine frames, and with them their locals, so
        // each Resource was given back although neither task ran to its end.
        QCOMPARE(alive, 0);
        QCOMPARE(m_clock.timers(), 0);
        m_clock.advance(2s);
        QVERIFY(!wentOn);
    }

    void mayEndItsOwnScope()
    {
        auto scope = std::make_unique<Scope>();
        int steps = 0;
        scope->run([&]() -> Task<> {
            co_await m_clock.sleep(1s);
            // The task destroys the scope that runs it. It may go on to its next suspension, so
            // the first increment still happens, but the sleep after it never returns.
            scope.reset();
            ++steps;
            co_await m_clock.sleep(1s);
            ++steps;
        });
        m_clock.advance(5s);
        QCOMPARE(steps, 1);
        QCOMPARE(m_clock.timers(), 0);
    }

    void keepsLimits()
    {
        QList<int> results;
        Scope scope;
        scope.run([&]() -> Task<> {
            // The three waits follow one another: 7 arrives after 0.5 s, the second is cut off 1 s
            // later at 1.5 s and gives the fallback -1, the third is cut off at 2.5 s.
            results << co_await within(m_clock, 1s, number(500ms), -1);
            results << co_await within(m_clock, 1s, number(5s), -1);
            // Work without a result needs no fallback: the answer says whether it was done in
            // time, and false is listed as 0.
            const bool done = co_await within(m_clock, 1s, m_clock.sleep(2s));
            results << done;
        });
        m_clock.advance(499ms);
        QVERIFY(results.isEmpty());
        m_clock.advance(1ms);
        QCOMPARE(results, QList<int>({7}));
        m_clock.advance(1s);
        QCOMPARE(results, QList<int>({7, -1}));
        m_clock.advance(1s);
        QCOMPARE(results, QList<int>({7, -1, 0}));
        // The sleeps of 5 s and 2 s were not over when their limits came; no timer is left of
        // them.
        QCOMPARE(m_clock.timers(), 0);
    }

    void newerEndsOlder()
    {
        QString shown;
        Scope search;
        const auto find = [&](QString text) -> Task<> {
            co_await m_clock.sleep(500ms);
            shown += text;
        };
        search.restart(find("a"));
        m_clock.advance(300ms);
        // "a" would have been added at 500 ms. The restart at 300 ms ends it, so only "b" arrives,
        // at 800 ms.
        search.restart(find("b"));
        m_clock.advance(1s);
        QCOMPARE(shown, "b");
    }

    void takesTurns()
    {
        Turns turns;
        QString order;
        const auto work = [&](QString name) -> Task<> {
            // The turn is held by this local until the coroutine ends. It needs a name: a
            // temporary would be gone before the work starts.
            const auto turn = co_await turns.next();
            order += name;
            co_await m_clock.sleep(1s);
            order += name.toUpper();
        };
        Scope scope;
        scope.run(work("a"));
        Scope leaver;
        leaver.run(work("b"));
        scope.run(work("c"));
        leaver.end(); // gives its place up
        // "a" works during the first second and "c" during the next. "b" was between them in the
        // queue, and its leaving must not block "c".
        m_clock.advance(5s);
        QCOMPARE(order, "aAcC");
        scope.run(work("d"));
        // Nobody holds the turn any more, so "d" gets it without the clock moving.
        QCOMPARE(order, "aAcCd");
    }

    void sharesWorkAndItsFailure()
    {
        SharedWork<int> shared;
        int begun = 0;
        bool fails = false;
        QStringList results;
        const std::function work = [&]() -> Task<int> {
            ++begun;
            co_await m_clock.sleep(1s);
            if (fails)
                throw std::runtime_error("broken");
            co_return 7;
        };
        const auto ask = [&]() -> Task<> {
            try {
                const int result = co_await shared.result("a", work);
                results << QString::number(result);
            } catch (const std::runtime_error &failure) {
                results << failure.what();
            }
        };
        Scope first, second;
        // In each round two scopes ask for the same key while the work is under way. The first
        // round gives 7 to both, the second gives both the exception.
        for (const bool failing : {false, true}) {
            fails = failing;
            first.run(ask());
            second.run(ask());
            m_clock.advance(1s);
        }
        QCOMPARE(results, QStringList({"7", "7", "broken", "broken"}));
        // Four questions led to two runs: those who ask together share one, and a finished result
        // isn't kept for the next round.
        QCOMPARE(begun, 2);

        first.run(ask());
        first.end(); // nobody wants the result any more
        // With its only waiter gone, the work is ended too, and its sleep with it.
        QCOMPARE(m_clock.timers(), 0);
    }

    void awaitsSignals()
    {
        QTimer timer;
        int seen = 0;
        Scope scope;
        scope.run([&]() -> Task<> {
            co_await emitted(&timer, &QTimer::timeout);
            ++seen;
        });
        // The timer fires again and again, but the task waits for a single signal, so it counts
        // once.
        timer.start(1);
        QTRY_COMPARE(seen, 1);
    }

    void beginsNoWorkThatNobodyWaitsFor()
    {
        QThreadPool threads;
        // With a single thread, the second job can't begin before the first is done, and that one
        // is held up by the semaphore until the test opens it.
        threads.setMaxThreadCount(1);
        QSemaphore open;
        std::atomic<int> done = 0;
        // acquire() returns nothing, so the comma makes the new count the result of the job.
        const auto work = [&] { return open.acquire(), ++done; };
        int seen = 0;
        Scope first, second;
        first.run([&]() -> Task<> { seen = co_await inBackground(threads, work); });
        second.run([&]() -> Task<> { co_await inBackground(threads, work); });
        second.end();
        // Two permits, though one job is expected: if the second job did begin, it would finish
        // and be counted instead of hanging in waitForDone().
        open.release(2);
        QTRY_COMPARE(seen, 1);
        // Without this wait, a second job could still be about to run when done is compared.
        threads.waitForDone();
        QCOMPARE(done, 1);
    }

private:
    Task<int> number(Clock::Duration delay)
    {
        co_await m_clock.sleep(delay);
        co_return 7;
    }

    Task<> failing()
    {
        co_await m_clock.sleep(1s);
        // Thrown after a suspension, so the exception has to reach the caller through its co_await
        // and not through the call.
        throw std::runtime_error("broken");
    }

    ManualClock m_clock;
};

QTEST_GUILESS_MAIN(TaskTest)
#include "test_task.moc"
