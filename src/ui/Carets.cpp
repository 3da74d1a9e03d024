#include "Carets.h"

#include <QEvent>
#include <QGuiApplication>
#include <QStyleHints>
#include <QWindow>

Carets::Carets(Clock &clock, QWindow &window) : m_clock(clock), m_beat(QGuiApplication::styleHints()->cursorFlashTime())
{
    window.installEventFilter(this);
}

bool Carets::eventFilter(QObject *window, QEvent *event)
{
    if (event->type() == QEvent::KeyPress || event->type() == QEvent::MouseButtonPress ||
        event->type() == QEvent::FocusIn) {
        QGuiApplication::styleHints()->setCursorFlashTime(m_beat);
        m_rest = m_clock.after(std::chrono::seconds(10), [] { QGuiApplication::styleHints()->setCursorFlashTime(0); });
    }
    return QObject::eventFilter(window, event);
}
