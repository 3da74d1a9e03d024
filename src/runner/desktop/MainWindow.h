// The one window on a Linux desktop. The engine makes it; the host decides when it shows, comes to the front
// and closes.
#pragma once

#include "DesktopDecoration.h"
#include "SingleInstance.h"
#include "TerminationSignals.h"
#include "runner/EngineView.h"

#include <QObject>
#include <QSocketNotifier>

namespace runner {

class MainWindow : public QObject
{
public:
    MainWindow(std::unique_ptr<EngineView> view, SingleInstance &instance, const std::filesystem::path &runtimeFolder);
    ~MainWindow() override;

protected:
    bool eventFilter(QObject *watched, QEvent *event) override;

private:
    void takeSecondStart(SingleInstance &instance);
    void fitToScreen();

    std::unique_ptr<EngineView> m_view;
    QWindow *m_window;
    DesktopDecoration m_decoration;
    QSocketNotifier m_secondStarts;
    TerminationSignals m_termination{[this] { reportSessionEnd(*m_view); }};
    bool m_isFitted = false;
};

} // namespace runner
