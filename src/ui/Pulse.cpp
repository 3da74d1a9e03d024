#include "Pulse.h"

#include "Beat.h"
#include "Pictures.h"
#include "Sight.h"

using namespace std::chrono_literals;

void Pulse::componentComplete()
{
    QQuickItem::componentComplete();
    reportNewMovement();
    m_flow.run(swell());
}

Task<> Pulse::swell()
{
    const Clock::Duration rise{m_rise};
    Clock &clock = Pictures::present().clock();
    std::optional<Clock::Duration> begin;
    for (;;) {
        co_await seen(this);
        const Clock::Duration now = clock.elapsed();
        begin = begin.value_or(now);
        m_time = double(now.count());
        m_strength = std::abs(double((now % (2 * rise)).count()) / double(rise.count()) - 1);
        Q_EMIT stepped();
        const bool isTired = m_tires && now - *begin > 10s;
        co_await clock.sleep(Beat::next(now + (isTired ? 1s : 1ms), Beat::slow) - now);
    }
}
