/*
 * Runs actions on QTimers and lets a flow sleep on one. SystemClock hands out a QtAlarm as an
 * owned Timer, so the action can run only while the caller keeps that object. Dates come from the
 * system's time, measured spans from the steady clock, which never runs backwards.
 */
#include "Clock.h"

#include <QTimer>

using namespace std::chrono_literals;

namespace {

class QtAlarm : public Clock::Alarm
{
public:
    QtAlarm(Clock::Duration delay, bool once, std::function<void()> action) : m_timer(new QTimer)
    {
        m_timer->setTimerType(delay < std::chrono::seconds(2) ? Qt::PreciseTimer : Qt::CoarseTimer);
        m_timer->setSingleShot(once);
        // The action is copied first, as it may delete this object.
        QObject::connect(m_timer, &QTimer::timeout, m_timer, [action = std::move(action)] {
            const auto running = action;
            running();
        });
        // A QTimer counts up to 24 days. With a longer time it would overflow and fire at once.
        m_timer->start(std::clamp<Clock::Duration>(delay, 0ms, std::chrono::hours(24 * 24)));
    }
    ~QtAlarm() override
    {
        // The action may delete this alarm while its QTimer is still emitting, so the timer is
        // silenced now and freed later by the event loop.
        m_timer->stop();
        m_timer->disconnect();
        m_timer->deleteLater();
    }

private:
    QTimer *m_timer;
};

} // namespace

Task<> Clock::sleep(Duration delay)
{
    Eventual<> over;
    // Held in a local until the wait is over: dropping the Timer would stop it, and the flow would
    // never wake.
    const auto timer = after(delay, [over] { over.set(); });
    co_await over;
}

qint64 SystemClock::msSinceEpoch() const
{
    return QDateTime::currentMSecsSinceEpoch();
}

Clock::Duration SystemClock::elapsed() const
{
    return std::chrono::duration_cast<Duration>(std::chrono::steady_clock::now().time_since_epoch());
}

Clock::Timer SystemClock::after(Duration delay, std::function<void()> action)
{
    return std::make_unique<QtAlarm>(delay, true, std::move(action));
}

Clock::Timer SystemClock::every(Duration interval, std::function<void()> action)
{
    return std::make_unique<QtAlarm>(interval, false, std::move(action));
}
