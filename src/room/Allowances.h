// Counts what each member does against a limit: at most `count` times within any period of `span`.
#pragma once

#include "base/Clock.h"

#include <QHash>

struct Limit {
    int count = 0;
    std::chrono::seconds span = {}; // at most two minutes, as older entries are forgotten
};

class Allowances
{
public:
    explicit Allowances(const Clock &clock) : m_clock(clock) {}

    // Whether `who` may do it once more. The same `who` must always come with the same limit.
    bool has(const QString &who, Limit limit) const { return hasAt(who, limit) <= m_clock.elapsed(); }
    // From when on he may, by Clock::elapsed()
    Clock::Duration hasAt(const QString &who, Limit limit) const;
    // The same, and counts it if so.
    bool take(const QString &who, Limit limit);

private:
    void forgetOld();

    const Clock &m_clock;
    QHash<QString, QList<Clock::Duration>> m_times;
    Clock::Duration m_forgotAt = {};
};
