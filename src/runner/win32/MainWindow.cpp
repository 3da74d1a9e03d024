#include "MainWindow.h"

#include "Text.h"
#include "runner/EngineLibrary.h"
#include "runner/Placement.h"

namespace runner {

bool MainWindow::onCreate()
{
    if (!Win32Window::onCreate())
        return false;
    auto data = dataFolder();
    const TavuHostTable *engine = loadEngine(data);
    if (!engine)
        return false;
    RECT area = clientArea();
    m_view = EngineView::create(*engine, {toUtf8(data.native()).value_or(""), m_arguments, windowHandle(),
                                          int(area.right - area.left), int(area.bottom - area.top)});
    if (!m_view)
        return false;
    attachContentView(static_cast<HWND>(m_view->nativeWindow()));

    m_decoration.emplace(windowHandle());
    m_view->serve(titleBarChannel, [this](auto &call) { return handleTitleBarCall(*m_decoration, call); });
    m_view->serve(taskbarBadgeChannel, [this](auto &call) { return handleTaskbarBadgeCall(*m_decoration, call); });
    m_view->drawFirstFrame([this] { show(); });
    return true;
}

void MainWindow::onDestroy()
{
    if (m_view)
        m_decoration->removeBadgeOverlay();
    m_view.reset();
}

LRESULT MainWindow::handleMessage(HWND window, UINT message, WPARAM wParam, LPARAM lParam)
{
    if (message == WM_COPYDATA) {
        auto record = reinterpret_cast<const COPYDATASTRUCT *>(lParam);
        if (record && record->dwData == deepLinkTag && record->lpData)
            return forwardDeepLink(*record);
    }
    if (intptr_t result = 0; m_view && m_view->windowMessage(window, message, wParam, lParam, &result))
        return result;
    if (message == WM_CLOSE) {
        // Only the application decides whether the window closes, and then it ends the process.
        if (m_view)
            reportCloseRequest(*m_view);
        return 0;
    }
    if (message == WM_GETMINMAXINFO) {
        unsigned dpi = GetDpiForWindow(window);
        reinterpret_cast<MINMAXINFO *>(lParam)->ptMinTrackSize = {scaled(leastWidth, dpi), scaled(leastHeight, dpi)};
        return 0;
    }
    if (message == WM_QUERYENDSESSION)
        return TRUE;
    if (message == WM_ENDSESSION) {
        if (wParam && m_view)
            endWithSession();
        return 0;
    }
    if (message == WM_FONTCHANGE && m_view)
        m_view->reloadFonts();
    return Win32Window::handleMessage(window, message, wParam, lParam);
}

// Windows ends the process as soon as this message is answered. So the answer waits a moment, in which the application
// leaves.
void MainWindow::endWithSession()
{
    constexpr DWORD patience = 4500; // Windows itself waits for five seconds
    reportSessionEnd(*m_view);
    const ULONGLONG end = GetTickCount64() + patience;
    for (ULONGLONG now = GetTickCount64(); now < end; now = GetTickCount64()) {
        MsgWaitForMultipleObjects(0, nullptr, FALSE, DWORD(end - now), QS_ALLINPUT);
        for (MSG message; PeekMessageW(&message, nullptr, 0, 0, PM_REMOVE);) {
            TranslateMessage(&message);
            DispatchMessageW(&message);
        }
    }
}

// Any program can send such a message, so the text is read only up to the end of the received bytes.
bool MainWindow::forwardDeepLink(const COPYDATASTRUCT &record)
{
    std::wstring_view data(static_cast<const wchar_t *>(record.lpData), record.cbData / sizeof(wchar_t));
    auto end = data.find(L'\0');
    if (record.cbData % sizeof(wchar_t) != 0 || end == data.npos)
        return false;
    auto link = toUtf8(data.substr(0, end));
    if (link)
        runner::forwardDeepLink(m_view.get(), *link);
    return link.has_value();
}

} // namespace runner
