#include "Task.h"

#include <QDebug>

#include <algorithm>

namespace {

Task<> logged(Task<> task)
{
    try {
        co_await std::move(task);
    } catch (const std::exception &failure) {
        qWarning("A flow ended with a failure that nobody handled: %s", failure.what());
    } catch (...) {
        qWarning("A flow ended with a failure that nobody handled");
    }
}

} // namespace

void Scope::run(Task<> task)
{
    std::erase_if(m_flows, [](const auto &flow) { return flow->isOver(); });
    auto handle = logged(std::move(task)).release();
    const auto running = std::make_shared<flow::Running>();
    handle.promise().running = running.get();
    m_flows.push_back(running);
    running->start(handle);
}

void Scope::end()
{
    // The flows' locals may still use this Scope while they are destroyed.
    const auto flows = std::exchange(m_flows, {});
    for (const auto &flow : flows)
        flow->end();
}

bool Scope::isRunning() const
{
    return std::any_of(m_flows.begin(), m_flows.end(), [](const auto &flow) { return !flow->isOver(); });
}

Turns::Turn::~Turn()
{
    if (!m_state)
        return;
    if (m_state->queue.empty())
        m_state->taken = false;
    else
        m_state->queue.front()->set();
}

Task<Turns::Turn> Turns::next(std::shared_ptr<State> state)
{
    if (state->taken) {
        // This flow's place in the queue. It is given up when the flow's turn comes, or when the flow ends before that.
        struct Place {
            std::shared_ptr<State> state;
            Eventual<> called;
            explicit Place(std::shared_ptr<State> owner) : state(std::move(owner)) { state->queue.push_back(&called); }
            ~Place() { state->queue.remove(&called); }
            Q_DISABLE_COPY_MOVE(Place)
        };
        Place place(state);
        co_await place.called;
    }
    state->taken = true;
    co_return Turn(std::move(state));
}
