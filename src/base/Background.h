// Work for another thread, in the middle of a flow.
#pragma once

#include "Task.h"

#include <QCoreApplication>
#include <QThreadPool>

#include <thread>

namespace flow {

// What it gives, or throws, goes back to the thread of the interface.
template <typename Work, typename T>
void finish(const Work &work, const Eventual<T> &result)
{
    std::function<void()> tell;
    try {
        tell = [result, value = work()] { result.set(value); };
    } catch (...) {
        tell = [result, error = std::current_exception()] { result.fail(error); };
    }
    QMetaObject::invokeMethod(QCoreApplication::instance(), tell, Qt::QueuedConnection);
}

} // namespace flow

// Does it on one of the threads and goes on here with its result. What the flow no longer waits for isn't begun.
template <typename Work>
auto inBackground(QThreadPool &threads, Work work) -> Task<decltype(work())>
{
    Eventual<decltype(work())> result;
    const auto waiting = std::make_shared<bool>(true);
    threads.start([work = std::move(work), result, isWanted = std::weak_ptr(waiting)] {
        if (!isWanted.expired())
            flow::finish(work, result);
    });
    co_return co_await result;
}

// The same for work that may never end. It has a thread of its own, which holds up nobody, not even the program's end.
template <typename Work>
auto onOwnThread(Work work) -> Task<decltype(work())>
{
    Eventual<decltype(work())> result;
    std::thread([work = std::move(work), result] { flow::finish(work, result); }).detach();
    co_return co_await result;
}
