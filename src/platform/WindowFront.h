#pragma once

class QWindow;

// The window that the view is in. The system may only mark it on the taskbar, when the user is busy elsewhere.
void bringToFront(QWindow &view);
