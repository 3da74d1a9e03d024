// Notices that the program has to end: the user's session is closed, or somebody sends SIGTERM, SIGINT or SIGHUP.
#pragma once

#include <QObject>
#include <QSocketNotifier>

#include <functional>

namespace runner {

class TerminationSignals : public QObject
{
public:
    explicit TerminationSignals(std::function<void()> ending);

protected:
    bool eventFilter(QObject *watched, QEvent *event) override;

private:
    const std::function<void()> m_ending;
    QSocketNotifier m_arrived;
};

} // namespace runner
