/*
 * Restores a minimised window and asks for the focus. Windows does this by direct calls; elsewhere
 * Qt's own means come first, and on X11 a message to the window manager follows.
 */
#include "WindowFront.h"

#include <QWindow>

#ifdef Q_OS_WIN

#define WIN32_LEAN_AND_MEAN
#include <windows.h>

void bringToFront(QWindow &view)
{
    // The view may be embedded in another window, and only the outermost one can be restored and
    // activated.
    const HWND window = GetAncestor(reinterpret_cast<HWND>(view.winId()), GA_ROOT);
    // Only when minimised, as restoring would also shrink a maximised window.
    if (IsIconic(window))
        ShowWindow(window, SW_RESTORE);
    SetForegroundWindow(window);
}

#else

#include <QGuiApplication>

#include <cstdlib>
#include <memory>
#include <string_view>
#include <xcb/xcb.h>

// A window on another workspace isn't mapped, and Qt only waits until it is. The window manager can bring it to the
// front.
static void askWindowManager(const QWindow &view)
{
    // Null when Qt doesn't run on X11, for example on Wayland; then Qt's own request has to do.
    const auto x11 = qGuiApp->nativeInterface<QNativeInterface::QX11Application>();
    if (!x11)
        return;
    xcb_connection_t *connection = x11->connection();
    constexpr std::string_view name = "_NET_ACTIVE_WINDOW";
    const auto asked = xcb_intern_atom(connection, false, name.size(), name.data());
    const std::unique_ptr<xcb_intern_atom_reply_t, decltype(&std::free)> atom(
        xcb_intern_atom_reply(connection, asked, nullptr), std::free);
    if (!atom)
        return;
    constexpr uint32_t fromApplication = 1;
    // Zeroed, so the fields that aren't set below, such as the time of the request, are sent as 0.
    xcb_client_message_event_t message{};
    message.response_type = XCB_CLIENT_MESSAGE;
    message.format = 32;
    message.window = xcb_window_t(view.winId());
    message.type = atom->atom;
    message.data.data32[0] = fromApplication;
    const xcb_window_t root = xcb_setup_roots_iterator(xcb_get_setup(connection)).data->root;
    // The message goes to the root window with these masks because the window manager listens
    // there; the view's window is only named in it.
    xcb_send_event(connection, false, root, XCB_EVENT_MASK_SUBSTRUCTURE_NOTIFY | XCB_EVENT_MASK_SUBSTRUCTURE_REDIRECT,
                   reinterpret_cast<const char *>(&message));
    xcb_flush(connection);
}

void bringToFront(QWindow &view)
{
    // Only the minimised bit is cleared, so a maximised window stays maximised.
    view.setWindowStates(view.windowStates() & ~Qt::WindowMinimized);
    view.raise();
    view.requestActivate();
    askWindowManager(view);
}

#endif
