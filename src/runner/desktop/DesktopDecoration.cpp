/*
 * Passes the caption's colours to the window manager as X11 properties, and the badge to launchers
 * as a D-Bus signal. Neither way tells whether anybody listens. The GTK property can only choose
 * between dark and light, while KDE's names a file with the exact colours, which is written before
 * the property points to it.
 */
#include "DesktopDecoration.h"

#include <QDBusConnection>
#include <QDBusMessage>
#include <QGuiApplication>

#include <cstdlib>
#include <cstring>
#include <fstream>
#include <sstream>
#include <xcb/xcb.h>

namespace runner {
namespace {

std::string commaSeparated(Color color)
{
    std::ostringstream text;
    text << color.red << ',' << color.green << ',' << color.blue;
    return text.str();
}

// KDE's window manager takes the colours of a title bar from a colour scheme's file. It never reads the same file
// again, so each colour has its own.
std::string colorSchemeFile(const std::filesystem::path &folder, Color caption, Color text)
{
    std::string background = commaSeparated(caption);
    std::string foreground = commaSeparated(text);
    // The caption's colour alone names the file, as in "tavu-caption-255,0,0.colors", because
    // captionTextColor derives the text's colour from it.
    auto file = folder / ("tavu-caption-" + background + ".colors");
    std::ofstream(file) << "[General]\nName=Tavu\n\n[WM]\n"
                        << "activeBackground=" << background << "\nactiveForeground=" << foreground
                        << "\ninactiveBackground=" << background << "\ninactiveForeground=" << foreground << '\n';
    return file;
}

xcb_atom_t atom(xcb_connection_t *connection, const char *name)
{
    // With false, the server creates an atom that doesn't exist yet instead of returning none.
    auto cookie = xcb_intern_atom(connection, false, uint16_t(std::strlen(name)), name);
    auto reply = xcb_intern_atom_reply(connection, cookie, nullptr);
    xcb_atom_t found = reply ? reply->atom : xcb_atom_t(XCB_ATOM_NONE);
    // The reply belongs to the caller, and free accepts the null of a failed request.
    std::free(reply);
    return found;
}

// `type` is "STRING" or "UTF8_STRING", as the readers of each property accept only one of them. An empty value removes
// the property.
void setX11Property(QWindow *window, const char *name, const char *type, const std::string &value)
{
    auto x11 = qApp->nativeInterface<QNativeInterface::QX11Application>();
    // Null when Qt runs on another platform than X11, such as Wayland.
    if (!x11)
        return;
    xcb_connection_t *connection = x11->connection();
    auto id = xcb_window_t(window->winId());
    if (value.empty())
        xcb_delete_property(connection, id, atom(connection, name));
    else
        xcb_change_property(connection, XCB_PROP_MODE_REPLACE, id, atom(connection, name), atom(connection, type), 8,
                            uint32_t(value.size()), value.data());
    // xcb queues its requests, so without this the change could wait until something else flushes
    // the connection.
    xcb_flush(connection);
}

} // namespace

DesktopDecoration::DesktopDecoration(QWindow *window, std::filesystem::path folder)
    : m_window(window), m_folder(std::move(folder))
{}

void DesktopDecoration::setCaptionColors(Color caption, Color text)
{
    // captionTextColor gives pure black or pure white, so one component tells which. White text
    // means a dark caption.
    const bool isTextWhite = text.red > 0;
    setX11Property(m_window, "_GTK_THEME_VARIANT", "UTF8_STRING", isTextWhite ? "dark" : "light");
    if (!m_folder.empty())
        setX11Property(m_window, "_KDE_NET_WM_COLOR_SCHEME", "STRING", colorSchemeFile(m_folder, caption, text));
}

void DesktopDecoration::resetCaptionColors()
{
    setX11Property(m_window, "_GTK_THEME_VARIANT", "UTF8_STRING", {});
    setX11Property(m_window, "_KDE_NET_WM_COLOR_SCHEME", "STRING", {});
}

void DesktopDecoration::showBadge(int64_t count, bool requestAttention)
{
    m_badgeShown = true;
    updateLauncher(count, requestAttention);
    if (requestAttention)
        m_window->alert(0); // until the user brings the window to the front
}

void DesktopDecoration::removeBadgeOverlay()
{
    // MainWindow's destructor calls this in any case. Without the check, a signal would go out at
    // the end even if no badge was ever shown.
    if (m_badgeShown)
        updateLauncher(0, false);
    m_badgeShown = false;
}

void DesktopDecoration::updateLauncher(int64_t count, bool urgent)
{
    auto signal =
        QDBusMessage::createSignal(QStringLiteral("/com/canonical/unity/launcherentry/tavu"),
                                   QStringLiteral("com.canonical.Unity.LauncherEntry"), QStringLiteral("Update"));
    // Launchers match the entry by the desktop file's name, which MainWindow sets and which is
    // read anew for each update. A count of 0 makes count-visible false, which hides the number.
    signal << QStringLiteral("application://%1.desktop").arg(QGuiApplication::desktopFileName())
           << QVariantMap{{QStringLiteral("count"), qlonglong(count)},
                          {QStringLiteral("count-visible"), count > 0},
                          {QStringLiteral("urgent"), urgent}};
    QDBusConnection::sessionBus().send(signal);
}

} // namespace runner
