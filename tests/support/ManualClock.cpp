/*
 * Keeps time as a number that moves only in advance(), which runs due actions on the caller's
 * stack. Timers are shared entries in one list, and each caller holds a Handle whose destruction
 * takes its entry out.
 */
#include "ManualClock.h"

#include <algorithm>

class ManualClock::Handle : public Clock::Alarm
{
public:
    Handle(std::weak_ptr<Entries> entries, std::shared_ptr<Entry> entry)
        : m_entries(std::move(entries)), m_entry(std::move(entry))
    {}
    ~Handle() override
    {
        if (const auto entries = m_entries.lock())
            entries->remove(m_entry);
    }

private:
    // Weak, so that a timer may outlive the clock: there is then no list to remove from.
    std::weak_ptr<Entries> m_entries;
    std::shared_ptr<Entry> m_entry;
};

Clock::Timer ManualClock::add(Entry entry)
{
    m_entries->push_back(std::make_shared<Entry>(std::move(entry)));
    return std::make_unique<Handle>(m_entries, m_entries->back());
}

Clock::Timer ManualClock::after(Duration delay, std::function<void()> action)
{
    return add({m_elapsed + std::max(delay, Duration(0)), Duration(0), std::move(action)});
}

Clock::Timer ManualClock::every(Duration interval, std::function<void()> action)
{
    // An interval of 0 would mark the entry as one that runs once.
    return add({m_elapsed + interval, std::max(interval, Duration(1)), std::move(action)});
}

void ManualClock::advance(Duration by)
{
    const Duration end = m_elapsed + by;
    for (;;) {
        // Searched anew each round, because actions may start or drop timers. Of equal times, the
        // one started first wins.
        const auto next = std::min_element(m_entries->begin(), m_entries->end(),
                                           [](const auto &a, const auto &b) { return a->due < b->due; });
        if (next == m_entries->end() || (*next)->due > end)
            break;
        // Keeps the entry alive while its action runs, even if that action drops its own timer.
        const auto entry = *next;
        m_elapsed = std::max(m_elapsed, entry->due);
        // Settled before the action runs. With every(10), advance(25) runs it at 10 and 20 and
        // leaves 30 as due.
        if (entry->interval > Duration(0))
            entry->due += entry->interval;
        else
            m_entries->erase(next);
        entry->action();
    }
    m_elapsed = end;
}
