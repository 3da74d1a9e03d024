// Work for another thread, in the middle of a flow.
#pragma once

#include "Task.h"

#include <QCoreApplication>
#include <QThreadPool>

#include <thread>

namespace flow {

// Runs the work, and hands what it returns or throws to the interface's thread.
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

// Runs the work on one of the threads; the flow goes on here with its result. Work isn't begun when its flow has ended.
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

// The same for work that may never return. On its own thread it holds up nobody, not even the program's end.
template <typename Work>
auto onOwnThread(Work work) -> Task<decltype(work())>
{
    Eventual<decltype(work())> result;
    std::thread([work = std::move(work), result] { flow::finish(work, result); }).detach();
    co_return co_await result;
}
