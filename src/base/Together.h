// Runs flows side by side, and is done when the last one is. A flow that fails stops no other, and nobody is told.
#pragma once

#include "Task.h"

namespace flow {

inline Task<> counted(Task<> task, int &open, Eventual<> allDone)
{
    try {
        co_await std::move(task);
    } catch (const std::exception &) {
    }
    if (--open == 0)
        allDone.set();
}

} // namespace flow

inline Task<> together(std::vector<Task<>> tasks)
{
    Eventual<> allDone;
    int open = int(tasks.size());
    Scope scope;
    for (Task<> &task : tasks)
        scope.run(flow::counted(std::move(task), open, allDone));
    if (open > 0)
        co_await allDone;
}

template <typename... Tasks>
Task<> together(Task<> first, Tasks... others)
{
    std::vector<Task<>> tasks;
    tasks.push_back(std::move(first));
    (tasks.push_back(std::move(others)), ...);
    return together(std::move(tasks));
}
