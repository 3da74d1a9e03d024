// What Qt doesn't say to an X11 window manager. Does nothing on other desktops.
#pragma once

#include <QWindow>

#include <string>

namespace runner {

// Removes the property where the value is empty.
void setX11Property(QWindow *window, const char *name, const std::string &value);

// Window managers only flash the button of a window that raises itself; this is the user's own wish.
void activateX11Window(QWindow *window);

} // namespace runner
