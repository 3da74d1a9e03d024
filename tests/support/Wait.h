// Running flows from a test.
#pragma once

#include "base/Task.h"

#include <QCoreApplication>
#include <QDeadlineTimer>

#include <stdexcept>

// Runs the event loop until the flow is done, for flows that talk to a real peer. Ten seconds are a failure.
template <typename T>
T wait(Task<T> task)
{
    Eventual<T> result;
    Scope scope;
    scope.run([&]() -> Task<> {
        try {
            result.set(co_await std::move(task));
        } catch (...) {
            result.fail(std::current_exception());
        }
    });
    const QDeadlineTimer limit(10'000);
    while (!result.isSet()) {
        if (limit.hasExpired())
            throw std::runtime_error("the flow did not end");
        QCoreApplication::processEvents(QEventLoop::WaitForMoreEvents, 50);
    }
    T value{};
    scope.run([&]() -> Task<> { value = co_await result; });
    return value;
}

inline void wait(Task<> task)
{
    wait([](Task<> inner) -> Task<bool> {
        co_await std::move(inner);
        co_return true;
    }(std::move(task)));
}
