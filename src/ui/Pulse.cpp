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
    constexpr Clock::Duration rise = 2200ms;
    Clock &clock = Pictures::present().clock();
    for (;;) {
        co_await seen(this);
        const Clock::Duration now = clock.elapsed();
        m_time = double(now.count());
        m_strength = std::abs(double((now % (2 * rise)).count()) / double(rise.count()) - 1);
        Q_EMIT stepped();
        co_await clock.sleep(Beat::next(now + 1ms, Beat::slow) - now);
    }
}
