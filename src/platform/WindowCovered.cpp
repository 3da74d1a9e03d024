/*
 * Tells whether a window is fully hidden, from the visibility events of the X server. The first
 * question about a window subscribes to its events and answers false; from then on a filter in
 * Qt's event loop keeps the last known state in a table, which later questions read. Elsewhere
 * than on X11 the answer is always false.
 */
#include "WindowCovered.h"

#include <QWindow>

#ifdef Q_OS_LINUX

#include <QAbstractNativeEventFilter>
#include <QGuiApplication>
#include <QHash>

#include <cstdlib>
#include <memory>
#include <xcb/xcb.h>

namespace {

// The toolkit doesn't ask the X server for these events, so we do.
class Visibility : public QAbstractNativeEventFilter
{
public:
    explicit Visibility(xcb_connection_t *connection) : m_connection(connection)
    {
        qGuiApp->installNativeEventFilter(this);
    }

    bool isCovered(xcb_window_t window)
    {
        // The entry also marks the window as watched, so the server is asked once here and again
        // only when the window is mapped.
        if (!m_isCovered.contains(window)) {
            m_isCovered.insert(window, false);
            ask(window);
        }
        return m_isCovered.value(window);
    }

    bool nativeEventFilter(const QByteArray &, void *message, qintptr *) override
    {
        // The highest bit of an event's type only tells that another program sent the event.
        const auto *event = static_cast<xcb_generic_event_t *>(message);
        // The toolkit may have chosen its events anew before it showed the window, and forgotten ours.
        if ((event->response_type & 0x7f) == XCB_MAP_NOTIFY) {
            const xcb_window_t window = reinterpret_cast<const xcb_map_notify_event_t *>(event)->window;
            if (m_isCovered.contains(window))
                ask(window);
        }
        if ((event->response_type & 0x7f) == XCB_VISIBILITY_NOTIFY) {
            const auto *change = reinterpret_cast<const xcb_visibility_notify_event_t *>(event);
            // A partly hidden window counts as not covered.
            m_isCovered.insert(change->window, change->state == XCB_VISIBILITY_FULLY_OBSCURED);
        }
        // False lets Qt handle the event as well.
        return false;
    }

private:
    void ask(xcb_window_t window)
    {
        // Setting an event mask replaces this client's whole mask on the window. So the present
        // one is read first and extended, or Qt would lose its own events. Waiting for the reply
        // costs a round trip.
        const auto asked = xcb_get_window_attributes(m_connection, window);
        const std::unique_ptr<xcb_get_window_attributes_reply_t, decltype(&std::free)> present(
            xcb_get_window_attributes_reply(m_connection, asked, nullptr), std::free);
        // There is no reply when the window is already gone.
        if (!present)
            return;
        const uint32_t events = present->your_event_mask | XCB_EVENT_MASK_VISIBILITY_CHANGE;
        xcb_change_window_attributes(m_connection, window, XCB_CW_EVENT_MASK, &events);
        xcb_flush(m_connection);
    }

    xcb_connection_t *const m_connection;
    QHash<xcb_window_t, bool> m_isCovered;
};

} // namespace

bool isCovered(const QWindow &window)
{
    // Without a handle there is no native window yet, and winId() would create one.
    if (QGuiApplication::platformName() != "xcb" || !window.handle())
        return false;
    static Visibility visibility(qGuiApp->nativeInterface<QNativeInterface::QX11Application>()->connection());
    return visibility.isCovered(xcb_window_t(window.winId()));
}

#else

bool isCovered(const QWindow &)
{
    return false;
}

#endif
