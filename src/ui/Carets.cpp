#include "Carets.h"

#include <QEvent>
#include <QGuiApplication>
#include <QStyleHints>
#include <QWindow>

// The filter that was installed last is asked first. So Pointer must exist already: it withholds some presses.
Carets::Carets(Clock &clock, const QWindow &window)
    : m_clock(clock), m_window(window), m_beat(QGuiApplication::styleHints()->cursorFlashTime())
{
    qGuiApp->installEventFilter(this);
}

bool Carets::eventFilter(QObject *object, QEvent *event)
{
    if (object == &m_window && (event->type() == QEvent::KeyPress || event->type() == QEvent::MouseButtonPress ||
                                event->type() == QEvent::FocusIn)) {
        QGuiApplication::styleHints()->setCursorFlashTime(m_beat);
        m_rest = m_clock.after(std::chrono::seconds(10), [this] {
            QGuiApplication::styleHints()->setCursorFlashTime(0);
            Q_EMIT rested();
        });
    }
    return QObject::eventFilter(object, event);
}
