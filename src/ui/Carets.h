// Carets blink while somebody writes, and stand still ten seconds after his last key or click: each blink draws the
// window anew, all night long.
#pragma once

#include "base/Clock.h"

#include <QObject>

class QWindow;

class Carets : public QObject
{
    Q_OBJECT

public:
    Carets(Clock &clock, const QWindow &window);

Q_SIGNALS:
    void rested(); // the user has paused: a good moment to tidy up

protected:
    bool eventFilter(QObject *object, QEvent *event) override;

private:
    Clock &m_clock;
    const QWindow &m_window;
    const int m_beat; // the system's, 0 where carets never blink
    Clock::Timer m_rest;
};
