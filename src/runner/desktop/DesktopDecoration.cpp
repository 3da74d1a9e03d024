#include "DesktopDecoration.h"

#include "X11Window.h"

#include <QDBusConnection>
#include <QDBusMessage>
#include <QGuiApplication>

#include <fstream>
#include <sstream>

namespace runner {
namespace {

std::string commaSeparated(Color color)
{
    std::ostringstream text;
    text << color.red << ',' << color.green << ',' << color.blue;
    return text.str();
}

// KDE's window manager takes the colours of one window's title bar from a colour scheme's file. It reads a
// file once, so each colour has its own.
std::string colorSchemeFile(const std::filesystem::path &folder, Color caption, Color text)
{
    std::string background = commaSeparated(caption);
    std::string foreground = commaSeparated(text);
    auto file = folder / ("tavu-caption-" + background + ".colors");
    std::ofstream(file) << "[General]\nName=Tavu\n\n[WM]\n"
                        << "activeBackground=" << background << "\nactiveForeground=" << foreground
                        << "\ninactiveBackground=" << background << "\ninactiveForeground=" << foreground
                        << '\n';
    return file;
}

} // namespace

DesktopDecoration::DesktopDecoration(QWindow *window, std::filesystem::path folder)
    : m_window(window), m_folder(std::move(folder))
{
}

void DesktopDecoration::setCaptionColors(Color caption, Color text)
{
    setX11Property(m_window, "_GTK_THEME_VARIANT", text.red ? "dark" : "light");
    if (!m_folder.empty())
        setX11Property(m_window, "_KDE_NET_WM_COLOR_SCHEME", colorSchemeFile(m_folder, caption, text));
}

void DesktopDecoration::resetCaptionColors()
{
    setX11Property(m_window, "_GTK_THEME_VARIANT", {});
    setX11Property(m_window, "_KDE_NET_WM_COLOR_SCHEME", {});
}

void DesktopDecoration::showBadge(int64_t count, bool requestAttention)
{
    m_badgeShown = true;
    updateLauncher(count, requestAttention);
    if (requestAttention)
        m_window->alert(0); // until the window comes to the front
}

void DesktopDecoration::removeBadgeOverlay()
{
    if (m_badgeShown)
        updateLauncher(0, false);
    m_badgeShown = false;
}

void DesktopDecoration::updateLauncher(int64_t count, bool urgent)
{
    auto signal = QDBusMessage::createSignal(QStringLiteral("/com/canonical/unity/launcherentry/tavu"),
                                             QStringLiteral("com.canonical.Unity.LauncherEntry"),
                                             QStringLiteral("Update"));
    signal << QStringLiteral("application://%1.desktop").arg(QGuiApplication::desktopFileName())
           << QVariantMap{{QStringLiteral("count"), qlonglong(count)},
                          {QStringLiteral("count-visible"), count > 0},
                          {QStringLiteral("urgent"), urgent}};
    QDBusConnection::sessionBus().send(signal);
}

} // namespace runner
