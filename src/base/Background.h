// Work for another thread, in the middle of a flow.
#pragma once

#include "Task.h"

#include <QCoreApplication>
#include <QThreadPool>

// Does it on one of the threads and goes on here with its result. What the flow no longer waits for isn't begun.
template <typename Work>
auto inBackground(QThreadPool &threads, Work work) -> Task<decltype(work())>
{
    Eventual<decltype(work())> result;
    const auto waiting = std::make_shared<bool>(true);
    threads.start([work = std::move(work), result, isWanted = std::weak_ptr(waiting)] {
        if (!isWanted.expired())
            QMetaObject::invokeMethod(
                QCoreApplication::instance(), [result, value = work()] { result.set(value); }, Qt::QueuedConnection);
    });
    co_return co_await result;
}
