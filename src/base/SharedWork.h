// Does work once for all flows that want it at the same time, and hands each its result or its failure. When the last of
// them has ended, the work ends, too.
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
        if (!running || running->result.isSet()) { // who asks after the result has come, has the work done again
            m_running.removeIf(
                [](std::pair<const QString &, std::weak_ptr<Running> &> entry) { return entry.second.expired(); });
            running = std::make_shared<Running>();
            m_running.insert(name, running);
            running->flow.run([work = std::move(work), result = running->result]() -> Task<> {
                try {
                    result.set(co_await work());
                } catch (...) {
                    result.fail(std::current_exception());
                }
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
