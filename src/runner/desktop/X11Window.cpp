/*
 * Sets window properties and asks for activation over the X11 connection that Qt already holds.
 * Without such a connection both functions return at once. Names become atoms through a round trip
 * to the server, and the final flush sends requests that would otherwise wait in xcb's buffer.
 */
#include "X11Window.h"

#include <QGuiApplication>

#include <cstdlib>
#include <cstring>
#include <xcb/xcb.h>

namespace runner {
namespace {

xcb_connection_t *x11Connection()
{
    auto x11 = qApp->nativeInterface<QNativeInterface::QX11Application>();
    return x11 ? x11->connection() : nullptr;
}

xcb_atom_t atom(xcb_connection_t *connection, const char *name)
{
    auto cookie = xcb_intern_atom(connection, false, uint16_t(std::strlen(name)), name);
    auto reply = xcb_intern_atom_reply(connection, cookie, nullptr);
    xcb_atom_t found = reply ? reply->atom : xcb_atom_t(XCB_ATOM_NONE);
    // xcb allocates the reply with malloc and leaves it to the caller. Freeing null is allowed.
    std::free(reply);
    return found;
}

} // namespace

void setX11Property(QWindow *window, const char *name, const std::string &value)
{
    auto connection = x11Connection();
    if (!connection)
        return;
    auto id = xcb_window_t(window->winId());
    if (value.empty())
        xcb_delete_property(connection, id, atom(connection, name));
    else
        xcb_change_property(connection, XCB_PROP_MODE_REPLACE, id, atom(connection, name),
                            atom(connection, "UTF8_STRING"), 8, uint32_t(value.size()), value.data());
    xcb_flush(connection);
}

void activateX11Window(QWindow *window)
{
    auto connection = x11Connection();
    if (!connection)
        return;
    // In a _NET_ACTIVE_WINDOW message, 2 marks a direct action of the user, where 1 would mean an
    // ordinary application's request.
    constexpr uint32_t fromUser = 2;
    xcb_client_message_event_t message{};
    message.response_type = XCB_CLIENT_MESSAGE;
    message.format = 32;
    message.window = xcb_window_t(window->winId());
    message.type = atom(connection, "_NET_ACTIVE_WINDOW");
    message.data.data32[0] = fromUser;
    auto root = xcb_setup_roots_iterator(xcb_get_setup(connection)).data->root;
    // The message names our window but goes to the root window, where the window manager listens
    // with these masks.
    xcb_send_event(connection, false, root,
                   XCB_EVENT_MASK_SUBSTRUCTURE_NOTIFY | XCB_EVENT_MASK_SUBSTRUCTURE_REDIRECT,
                   reinterpret_cast<const char *>(&message));
    xcb_flush(connection);
}

} // namespace runner
