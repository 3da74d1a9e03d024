// Time is a parameter: whatever waits or looks at the clock does so through this, and tests turn it by hand.
#pragma once

#include "Task.h"

#include <QDateTime>

#include <chrono>
#include <functional>
#include <memory>

class Clock
{
public:
    using Duration = std::chrono::milliseconds;

    // A running timer. Deleting the Alarm stops it. After a long time it may come early, by a twentieth of that, and
    // none runs longer than 24 days.
    class Alarm
    {
    public:
        virtual ~Alarm() = default;
    };
    using Timer = std::unique_ptr<Alarm>;

    Clock() = default;
    Q_DISABLE_COPY_MOVE(Clock)
    virtual ~Clock() = default;

    virtual qint64 msSinceEpoch() const = 0;
    QDateTime now() const { return QDateTime::fromMSecsSinceEpoch(msSinceEpoch()); }

    // For measuring: never jumps when the system's time is set.
    virtual Duration elapsed() const = 0;

    [[nodiscard]] virtual Timer after(Duration delay, std::function<void()> action) = 0;
    [[nodiscard]] virtual Timer every(Duration interval, std::function<void()> action) = 0;

    Task<> sleep(Duration delay);
};

class SystemClock : public Clock
{
public:
    qint64 msSinceEpoch() const override;
    Duration elapsed() const override;
    Timer after(Duration delay, std::function<void()> action) override;
    Timer every(Duration interval, std::function<void()> action) override;
};

namespace flow {
// Runs a task, and hands its result or its failure to `result`.
template <typename T>
Task<> pass(Task<T> task, Eventual<std::optional<T>> result)
{
    try {
        result.set(co_await std::move(task));
    } catch (...) {
        result.fail(std::current_exception());
    }
}

inline Task<bool> finished(Task<> task)
{
    co_await std::move(task);
    co_return true;
}

} // namespace flow

// Waits for a flow, but no longer than `limit`. Then the flow is ended, and there is no result.
template <typename T>
Task<std::optional<T>> within(Clock &clock, Clock::Duration limit, Task<T> task)
{
    Eventual<std::optional<T>> result;
    const auto timer = clock.after(limit, [result] { result.set(std::nullopt); });
    Scope scope;
    scope.run(flow::pass(std::move(task), result));
    co_return co_await result;
}

// The same, with `late` as the result when it took too long.
template <typename T>
Task<T> within(Clock &clock, Clock::Duration limit, Task<T> task, std::type_identity_t<T> late)
{
    auto result = co_await within(clock, limit, std::move(task));
    co_return result ? std::move(*result) : std::move(late);
}

// Whether a flow without a result was done in time.
inline Task<bool> within(Clock &clock, Clock::Duration limit, Task<> task)
{
    return within(clock, limit, flow::finished(std::move(task)), false);
}

// Waits for a flow, but no longer than `isMeant` holds. Then the flow is ended, and there is no result. That is for
// questions: what they are about can end while they are open, and his answer would mean something else then, or nothing.
template <typename T>
Task<std::optional<T>> during(Clock &clock, std::function<bool()> isMeant, Task<T> task)
{
    if (!isMeant())
        co_return std::nullopt;
    Eventual<std::optional<T>> result;
    Scope scope;
    scope.run(flow::pass(std::move(task), result));
    scope.run([](Clock &clock, std::function<bool()> isMeant, Eventual<std::optional<T>> result) -> Task<> {
        while (isMeant())
            co_await clock.sleep(std::chrono::milliseconds(500));
        result.set(std::nullopt);
    }(clock, isMeant, result));
    auto answer = co_await result;
    co_return isMeant() ? std::move(answer) : std::nullopt;
}

// Whether an event has come in time.
inline Task<bool> within(Clock &clock, Clock::Duration limit, Eventual<> event)
{
    return within(clock, limit, [](Eventual<> awaited) -> Task<> { co_await awaited; }(std::move(event)));
}
