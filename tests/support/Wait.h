// Waiting in a test for what takes its time. On a busy machine that can be long.
#pragma once

#include "base/Task.h"

#include <QDeadlineTimer>
#include <QTest>

#include <stdexcept>

inline constexpr int patience = 120'000; // ms; only what never comes waits so long

// Qt's own limit is five seconds.
#undef QTRY_VERIFY
#define QTRY_VERIFY(condition) QTRY_VERIFY_WITH_TIMEOUT(condition, patience)
#undef QTRY_COMPARE
#define QTRY_COMPARE(actual, expected) QTRY_COMPARE_WITH_TIMEOUT(actual, expected, patience)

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
    const QDeadlineTimer limit(patience);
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
