/*
 * Asks Windows by a thread state, and other desktops over D-Bus, to keep the screen lit.
 */
#include "ScreenAwake.h"

#include <QtGlobal>

#ifdef Q_OS_WIN

#include <windows.h>

void setKeepScreenAwake(bool on)
{
    // The state belongs to the calling thread, so the same thread has to switch it off again.
    SetThreadExecutionState(on ? ES_CONTINUOUS | ES_DISPLAY_REQUIRED | ES_SYSTEM_REQUIRED : ES_CONTINUOUS);
}

#else

#include <QDBusConnection>
#include <QDBusMessage>

// The desktop forgets this wish when the connection ends over which it was told.
void setKeepScreenAwake(bool on)
{
    const QString connection = "screen-awake";
    // Closing first takes back an earlier wish, so two calls with true leave only one.
    QDBusConnection::disconnectFromBus(connection);
    if (!on)
        return;
    const QString service = "org.freedesktop.ScreenSaver";
    auto wish = QDBusMessage::createMethodCall(service, "/org/freedesktop/ScreenSaver", service, "Inhibit");
    wish << "Tavu" << "In a room";
    QDBusConnection::connectToBus(QDBusConnection::SessionBus, connection).send(wish);
}

#endif
