#include "Notices.h"

void Notices::showSnackBar(const QString &text, const QColor &color, Clock::Duration duration)
{
    m_isBusy = false;
    m_text = text;
    m_color = color.isValid() ? color : Qt::transparent;
    m_timer = m_clock.after(duration, [this] { hide(); });
    Q_EMIT changed();
    Q_EMIT shown();
}

void Notices::showProgress(const QString &text)
{
    showSnackBar(text, {}, std::chrono::seconds(30));
    m_isBusy = true;
    Q_EMIT changed();
}

void Notices::hide()
{
    if (!m_timer)
        return;
    m_timer.reset();
    Q_EMIT changed();
}
