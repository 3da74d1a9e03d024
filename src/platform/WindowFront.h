#pragma once

class QWindow;

// Brings the view's window to the front. While the user works elsewhere, the system may only mark it on the taskbar.
void bringToFront(QWindow &view);
