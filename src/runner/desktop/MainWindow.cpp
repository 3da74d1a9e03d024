#include "MainWindow.h"

#include "platform/WindowFront.h"
#include "runner/Placement.h"

#include <QCloseEvent>
#include <QGuiApplication>
#include <QIcon>
#include <QScreen>

namespace runner {

MainWindow::MainWindow(std::unique_ptr<EngineView> view, SingleInstance &instance,
                       const std::filesystem::path &runtimeFolder)
    : m_view(std::move(view)), m_window(static_cast<QWindow *>(m_view->nativeWindow())),
      m_decoration(m_window, runtimeFolder), m_secondStarts(instance.socket(), QSocketNotifier::Read)
{
    const QSize size(windowWidth, windowHeight);
    const QSize room = m_window->screen()->availableSize();
    const bool fits = size == size.boundedTo(room);
    m_window->setMinimumSize(QSize(leastWidth, leastHeight).boundedTo(room));
    m_window->resize(size.boundedTo(room));
    m_window->setIcon(QIcon(QStringLiteral(":/runner/tavu.ico")));
    m_window->installEventFilter(this);

    // Launchers find the program by the name of its desktop file.
    QGuiApplication::setDesktopFileName(QStringLiteral("tavu_app"));

    // The program ends with this window and no other.
    QGuiApplication::setQuitOnLastWindowClosed(false);
    connect(m_window, &QObject::destroyed, this, [] { QGuiApplication::exit(0); });
    connect(&m_secondStarts, &QSocketNotifier::activated, this, [&] { takeSecondStart(instance); });

    m_view->serve(titleBarChannel, [this](auto &call) { return handleTitleBarCall(m_decoration, call); });
    m_view->serve(taskbarBadgeChannel, [this](auto &call) { return handleTaskbarBadgeCall(m_decoration, call); });
    m_view->drawFirstFrame([this, fits] { fits ? m_window->show() : m_window->showMaximized(); });
}

MainWindow::~MainWindow()
{
    m_decoration.removeBadgeOverlay();
    m_view.reset(); // before the other members, as the application may still call this window
}

bool MainWindow::eventFilter(QObject *watched, QEvent *event)
{
    if (!m_isFitted && m_window->isVisible())
        fitToScreen();
    if (event->type() != QEvent::Close)
        return QObject::eventFilter(watched, event);
    // Only the application decides whether the window closes, and then it ends the process.
    event->ignore();
    reportCloseRequest(*m_view);
    return true;
}

void MainWindow::takeSecondStart(SingleInstance &instance)
{
    auto start = instance.receive();
    if (!start)
        return;
    if (!start->link.empty())
        forwardDeepLink(m_view.get(), start->link);
    if (!start->activationToken.empty())
        qputenv("XDG_ACTIVATION_TOKEN", QByteArray::fromStdString(start->activationToken));
    if (m_window->isVisible())
        bringToFront(*m_window);
}

// The width of the window's frame is known only after the window manager has drawn it.
void MainWindow::fitToScreen()
{
    if (m_window->frameMargins().isNull() || m_window->windowStates() != Qt::WindowNoState)
        return;
    m_isFitted = true;
    const QRect room = m_window->screen()->availableGeometry();
    const QRect frame = m_window->frameGeometry();
    const QSize excess = (frame.size() - room.size()).expandedTo({0, 0});
    if (!excess.isNull())
        m_window->resize(m_window->size() - excess);
    if (!room.contains(frame))
        m_window->setFramePosition(
            {std::clamp(frame.left(), room.left(), std::max(room.left(), room.right() + 1 - frame.width())),
             std::clamp(frame.top(), room.top(), std::max(room.top(), room.bottom() + 1 - frame.height()))});
}

} // namespace runner
