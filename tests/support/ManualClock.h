// A clock that stands still until the test turns it.
#pragma once

#include "base/Clock.h"

#include <list>

class ManualClock : public Clock
{
public:
    explicit ManualClock(qint64 startMs = 1'760'000'000'000) : m_start(startMs) {}

    qint64 msSinceEpoch() const override { return m_start + m_elapsed.count(); }
    Duration elapsed() const override { return m_elapsed; }
    Timer after(Duration delay, std::function<void()> action) override;
    Timer every(Duration interval, std::function<void()> action) override;

    // Runs everything that falls due on the way, each at its own time. That includes timers that are started meanwhile.
    void advance(Duration by);

    int timers() const { return int(m_entries->size()); }

private:
    struct Entry {
        Duration due;
        Duration interval; // 0: once
        std::function<void()> action;
    };
    using Entries = std::list<std::shared_ptr<Entry>>;
    class Handle;

    Timer add(Entry entry);

    qint64 m_start;
    Duration m_elapsed{0};
    std::shared_ptr<Entries> m_entries = std::make_shared<Entries>();
};
