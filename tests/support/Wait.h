// Waiting in a test for what takes its time.
#pragma once

#include "base/Task.h"

#include <QDeadlineTimer>
#include <QFile>
#include <QTest>

#include <stdexcept>

inline constexpr int patience = 120'000; // ms; on a busy machine much can take long

// On an idle machine, what hasn't come after half a minute never comes. So only the time counts in which its processors
// had nothing to do, up to the limit above.
class Deadline
{
public:
    bool hasExpired() const { return m_last.hasExpired() || idleSeconds() - m_begin > 30; }

private:
    // Of the average processor, since the machine's start
    static double idleSeconds()
    {
        QFile file("/proc/uptime"); // it tells the machine's age, and the sum of what its processors were idle
        file.open(QFile::ReadOnly);
        return file.readAll().split(' ').value(1).toDouble() / QThread::idealThreadCount();
    }

    const QDeadlineTimer m_last{patience};
    const double m_begin = idleSeconds();
};

// Runs the event loop until this is so. Returns false if it never is.
template <typename Condition>
bool comes(Condition condition)
{
    const Deadline limit;
    while (!condition()) {
        if (limit.hasExpired())
            return false;
        QTest::qWait(10);
    }
    return true;
}

// Qt's own limit is five seconds.
#undef QTRY_VERIFY
#define QTRY_VERIFY(condition) \
    do { \
        comes([&] { return bool(condition); }); \
        QVERIFY(condition); \
    } while (false)
#undef QTRY_COMPARE
#define QTRY_COMPARE(actual, expected) \
    do { \
        comes([&] { return (actual) == (expected); }); \
        QCOMPARE(actual, expected); \
    } while (false)

// Runs the event loop until the flow is done, for flows that talk to a real peer.
template <typename T>
T wait(Task<T> task)
{
    std::optional<T> result;
    std::exception_ptr error;
    Scope scope;
    scope.run([&]() -> Task<> {
        try {
            result = co_await std::move(task);
        } catch (...) {
            error = std::current_exception();
        }
    });
    const Deadline limit;
    while (!result && !error) {
        if (limit.hasExpired())
            throw std::runtime_error("the flow did not end");
        QCoreApplication::processEvents(QEventLoop::WaitForMoreEvents, 50);
    }
    if (error)
        std::rethrow_exception(error);
    return std::move(*result);
}

inline void wait(Task<> task)
{
    wait([](Task<> inner) -> Task<bool> {
        co_await std::move(inner);
        co_return true;
    }(std::move(task)));
}

template <typename T>
T wait(Eventual<T> result)
{
    return wait([](Eventual<T> awaited) -> Task<T> { co_return co_await awaited; }(std::move(result)));
}

inline void wait(Eventual<> result)
{
    wait([](Eventual<> awaited) -> Task<> { co_await awaited; }(std::move(result)));
}
