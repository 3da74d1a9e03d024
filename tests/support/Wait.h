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
    const QDeadlineTimer limit(10'000);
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

inline void wait(Eventual<> result)
{
    wait([](Eventual<> awaited) -> Task<> { co_await awaited; }(std::move(result)));
}
