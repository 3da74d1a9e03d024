/*
 * Runs one endless loop per item: it waits until the item can be seen, sets time and strength from
 * the clock, then sleeps until a slow beat.
 */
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
    Clock::Duration begin = clock.elapsed();
    for (;;) {
        const Clock::Duration before = clock.elapsed();
        co_await seen(this);
        const Clock::Duration now = clock.elapsed();
        if (now - before > 1s)
            begin = now; // it comes into sight anew
        m_time = double(now.count());
        // With a rise of 2200 ms it is 1 at 0 ms, 0 at 2200 and 1 again at 4400.
        m_strength = std::abs(double((now % (2 * rise)).count()) / double(rise.count()) - 1);
        Q_EMIT stepped();
        const auto length = now - begin;
        // After 40 s in sight it rests 2 s, from 100 s on 5 s.
        const Clock::Duration rest = m_tires && length > 10s ? std::clamp<Clock::Duration>(length / 20, 1s, 5s) : 1ms;
        co_await clock.sleep(Beat::next(now + rest, Beat::slow) - now);
    }
}
