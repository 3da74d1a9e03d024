/*
 * Decides which notice is shown. When one ends, the next lasting one follows, else the latest
 * progress, else nothing. Timed notices come to end() by their timer, while progress has none.
 */
#include "Notices.h"

using namespace std::chrono_literals;

Clock::Duration Notices::readingTime(const QString &text)
{
    // Twenty characters give 2.6 seconds.
    return 1s + text.size() * 80ms;
}

void Notices::showSnackBar(const QString &text, Kind kind, Clock::Duration duration)
{
    // An interrupted lasting notice stays first in the list, since end() removes it only while
    // this is set.
    m_isLasting = false;
    show(text, kind, duration);
}

void Notices::showForSure(const QString &text, Kind kind)
{
    m_lasting << Lasting{text, kind};
    if (!m_isLasting)
        showNext();
}

void Notices::show(const QString &text, Kind kind, Clock::Duration duration)
{
    m_isBusy = false;
    m_text = text;
    m_kind = kind;
    m_isVisible = true;
    m_left = std::max(duration, readingTime(text));
    runDown();
    Q_EMIT changed();
    Q_EMIT shown();
}

void Notices::end()
{
    if (std::exchange(m_isLasting, false))
        m_lasting.removeFirst();
    showNext();
}

void Notices::showNext()
{
    m_isLasting = !m_lasting.isEmpty();
    if (m_isLasting)
        show(m_lasting.first().text, m_lasting.first().kind, std::chrono::seconds(8));
    else
        showProgress();
}

Notices::Progress::Progress(Notices &notices, const QString &text) : m_notices(notices), m_id(++notices.m_lastProgress)
{
    notices.m_progress[m_id] = text;
    notices.showProgress();
}

Notices::Progress::~Progress()
{
    m_notices.m_progress.erase(m_id);
    // If another notice covers the progress, it runs to its own end.
    if (m_notices.m_isVisible && m_notices.m_isBusy)
        m_notices.showNext();
}

void Notices::forgetFormerUser()
{
    // The lists must be empty before hide(), which would otherwise show the next lasting notice. A
    // Progress that still lives later erases an id that is gone, which does nothing.
    m_progress.clear();
    m_lasting.clear();
    m_isLasting = false;
    hide();
}

// Without anything under way no notice is left.
void Notices::showProgress()
{
    if (m_progress.empty())
        return hide();
    showSnackBar(std::prev(m_progress.end())->second);
    // showSnackBar() has just started a timer and cleared m_isBusy, so both are set after it.
    m_timer.reset(); // it stays until its end
    m_isBusy = true;
    Q_EMIT changed();
}

void Notices::hide()
{
    // Hiding a lasting notice counts as having read it, and the next one follows.
    if (!m_lasting.isEmpty())
        return end();
    m_timer.reset();
    if (std::exchange(m_isVisible, false))
        Q_EMIT changed();
}

void Notices::runDown()
{
    m_since = m_clock.elapsed();
    m_timer = m_isWindowActive ? m_clock.after(m_left, [this] { end(); }) : nullptr;
}

void Notices::setWindowActive(bool active)
{
    if (std::exchange(m_isWindowActive, active) == active || !m_isVisible || m_isBusy)
        return;
    // Put behind after 3 of 5 seconds, a notice has 2 left, and runDown() starts with these on
    // return.
    if (!active)
        m_left -= m_clock.elapsed() - m_since;
    runDown();
}
