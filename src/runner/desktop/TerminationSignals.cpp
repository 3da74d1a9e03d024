#include "TerminationSignals.h"

#include <QCoreApplication>
#include <QEvent>

#include <csignal>
#include <fcntl.h>
#include <unistd.h>

namespace runner {

// Almost nothing is allowed in a signal's handler, so it only writes into this pipe, which the program reads.
static int signalPipe[2];

static int openSignalPipe()
{
    if (pipe2(signalPipe, O_CLOEXEC | O_NONBLOCK) != 0)
        return -1;
    for (int number : {SIGTERM, SIGINT, SIGHUP}) {
        struct sigaction action{};
        action.sa_handler = [](int) { (void)!write(signalPipe[1], "", 1); };
        action.sa_flags = SA_RESTART | int(SA_RESETHAND); // a second signal then ends a program that hangs
        sigaction(number, &action, nullptr);
    }
    return signalPipe[0];
}

TerminationSignals::TerminationSignals(std::function<void()> ending)
    : m_ending(std::move(ending)), m_arrived(openSignalPipe(), QSocketNotifier::Read)
{
    connect(&m_arrived, &QSocketNotifier::activated, this, [this] {
        m_arrived.setEnabled(false);
        m_ending();
    });
    QCoreApplication::instance()->installEventFilter(this);
}

// Qt sends Quit when the session ends. By itself it would try to close all windows, and stay open when one of them
// refuses.
bool TerminationSignals::eventFilter(QObject *watched, QEvent *event)
{
    if (event->type() != QEvent::Quit)
        return QObject::eventFilter(watched, event);
    m_ending();
    return true;
}

} // namespace runner
