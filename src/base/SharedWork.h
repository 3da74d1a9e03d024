// Does work once for all flows that want it at the same time. When the last of them has ended, the work ends, too. The
// work must not throw: those who wait for it would wait for ever.
#pragma once

#include "Task.h"

#include <QHash>

template <typename T>
class SharedWork
{
public:
    // Work of the same `name` is the same work.
    Task<T> result(QString name, std::function<Task<T>()> work)
    {
        auto running = m_running.value(name).lock();
        if (!running) {
            m_running.removeIf(
                [](std::pair<const QString &, std::weak_ptr<Running> &> entry) { return entry.second.expired(); });
            running = std::make_shared<Running>();
            m_running.insert(name, running);
            running->flow.run([this, name, work, result = running->result]() -> Task<> {
                T value = co_await work();
                m_running.remove(name); // for a flow that asks from now on, the work is done again
                result.set(std::move(value));
            });
        }
        co_return co_await running->result;
    }

private:
    struct Running {
        Eventual<T> result;
        Scope flow;
    };
    QHash<QString, std::weak_ptr<Running>> m_running;
};
