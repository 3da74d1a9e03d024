// Counts what each does against a limit: no more than so many in any such span.
#pragma once

#include "base/Clock.h"

#include <QHash>

struct Limit {
    int count = 0;
    std::chrono::seconds span = {}; // two minutes at most
};

class Allowances
{
public:
    explicit Allowances(const Clock &clock) : m_clock(clock) {}

    // Whether `who` may do it once more.
    bool has(const QString &who, Limit limit) const;
    // The same; then it counts.
    bool take(const QString &who, Limit limit);

private:
    void forgetOld();

    const Clock &m_clock;
    QHash<QString, QList<Clock::Duration>> m_times;
    Clock::Duration m_forgotAt = {};
};
