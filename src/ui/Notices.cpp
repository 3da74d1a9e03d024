#include "Notices.h"

void Notices::showSnackBar(const QString &text, Kind kind, Clock::Duration duration)
{
    m_isBusy = false;
    m_text = text;
    m_kind = kind;
    m_isVisible = true;
    m_left = duration;
    runDown();
    Q_EMIT changed();
    Q_EMIT shown();
}

void Notices::showProgress(const QString &text)
{
    showSnackBar(text, Plain, std::chrono::seconds(30));
    m_isBusy = true;
    Q_EMIT changed();
}

void Notices::hide()
{
    m_timer.reset();
    if (std::exchange(m_isVisible, false))
        Q_EMIT changed();
}

void Notices::runDown()
{
    m_since = m_clock.elapsed();
    m_timer = m_isWindowActive ? m_clock.after(m_left, [this] { hide(); }) : nullptr;
}

void Notices::setWindowActive(bool active)
{
    if (std::exchange(m_isWindowActive, active) == active || !m_isVisible)
        return;
    if (!active)
        m_left -= m_clock.elapsed() - m_since;
    runDown();
}
