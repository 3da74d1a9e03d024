#include "WindowFront.h"

#include <QWindow>

#ifdef Q_OS_WIN

#define WIN32_LEAN_AND_MEAN
#include <windows.h>

void bringToFront(QWindow &view)
{
    const HWND window = GetAncestor(reinterpret_cast<HWND>(view.winId()), GA_ROOT);
    if (IsIconic(window))
        ShowWindow(window, SW_RESTORE);
    SetForegroundWindow(window);
}

#else

void bringToFront(QWindow &view)
{
    view.setWindowStates(view.windowStates() & ~Qt::WindowMinimized);
    view.raise();
    view.requestActivate();
}

#endif
