/*
 * Ties a top-level Win32 window to a C++ object. create() passes `this` along, windowProc() stores
 * it with the window at WM_NCCREATE, and later messages go to the virtual handleMessage(). An
 * attached content view follows the window's size and takes over its keyboard focus.
 */
#include "Win32Window.h"

#include "runner/Placement.h"

#include <dwmapi.h>
#include <shellscalingapi.h>

namespace runner {
namespace {

constexpr int iconResource = 101;
constexpr DWORD darkMode = 20; // DWMWA_USE_IMMERSIVE_DARK_MODE, which older headers lack

// Counts objects, not open windows. Like the flag below it has no lock, so windows have to be made
// and destroyed on one thread.
int liveWindows = 0;
bool classRegistered = false;

void registerWindowClass(WNDPROC procedure)
{
    if (classRegistered)
        return;
    HINSTANCE program = GetModuleHandleW(nullptr);
    WNDCLASSW description{};
    description.lpszClassName = Win32Window::className;
    description.style = CS_HREDRAW | CS_VREDRAW;
    description.hCursor = LoadCursorW(nullptr, IDC_ARROW);
    description.hIcon = LoadIconW(program, MAKEINTRESOURCEW(iconResource));
    description.hInstance = program;
    description.lpfnWndProc = procedure;
    RegisterClassW(&description);
    classRegistered = true;
}

unsigned dpiOf(HMONITOR monitor)
{
    // 96 means a scale of 100 % and remains if the call fails.
    UINT horizontal = 96, vertical = 96;
    GetDpiForMonitor(monitor, MDT_EFFECTIVE_DPI, &horizontal, &vertical);
    return horizontal;
}

// Older systems don't scale the title bar by themselves.
void scaleTitleBar(HWND window)
{
    HMODULE user32 = LoadLibraryW(L"User32.dll");
    if (!user32)
        return;
    // Looked up at run time, because a direct import would keep the program from starting on
    // systems without this function.
    auto function = reinterpret_cast<void *>(GetProcAddress(user32, "EnableNonClientDpiScaling"));
    if (function)
        reinterpret_cast<BOOL(WINAPI *)(HWND)>(function)(window);
    FreeLibrary(user32);
}

void updateTitleBarTheme(HWND window)
{
    DWORD light = 1;
    DWORD size = sizeof light;
    auto key = L"Software\\Microsoft\\Windows\\CurrentVersion\\Themes\\Personalize";
    if (RegGetValueW(HKEY_CURRENT_USER, key, L"AppsUseLightTheme", RRF_RT_REG_DWORD, nullptr, &light, &size) != 0)
        return;
    // Zero stands for dark applications. If the value can't be read, the title bar keeps its look.
    BOOL dark = light == 0;
    DwmSetWindowAttribute(window, darkMode, &dark, sizeof dark);
}

} // namespace

Win32Window::Win32Window()
{
    ++liveWindows;
}

Win32Window::~Win32Window()
{
    // Counted down first, so that destroy() can see whether this was the last object. A virtual
    // call from a destructor doesn't reach subclasses, so their onDestroy() runs only if the
    // window goes earlier.
    --liveWindows;
    destroy();
}

bool Win32Window::create(const std::wstring &title, POINT origin, SIZE size)
{
    // Allows a second create(). It also means that onDestroy() runs before the first onCreate(),
    // so overrides must cope with having nothing to release.
    destroy();
    registerWindowClass(windowProc);

    HMONITOR monitor = MonitorFromPoint(origin, MONITOR_DEFAULTTONEAREST);
    unsigned dpi = dpiOf(monitor);
    MONITORINFO screen{};
    screen.cbSize = sizeof screen;
    GetMonitorInfoW(monitor, &screen);
    const RECT &free = screen.rcWork;
    // fitted() takes a start and a length: a work area from 1920 to 3840 is passed as {1920,
    // 1920}.
    Span across = fitted({scaled(origin.x, dpi), scaled(size.cx, dpi)}, {free.left, free.right - free.left});
    Span down = fitted({scaled(origin.y, dpi), scaled(size.cy, dpi)}, {free.top, free.bottom - free.top});
    // WM_NCCREATE arrives during this call, so `m_window` is already set when it returns. The
    // window stays hidden until show().
    HWND window = CreateWindowExW(0, className, title.c_str(), WS_OVERLAPPEDWINDOW, across.start, down.start,
                                  across.length, down.length, nullptr, nullptr, GetModuleHandleW(nullptr), this);
    if (!window)
        return false;
    updateTitleBarTheme(window);
    return onCreate();
}

void Win32Window::show()
{
    ShowWindow(m_window, SW_SHOWNORMAL);
}

void Win32Window::destroy()
{
    // Runs first, while the window still exists. DestroyWindow() then sends WM_DESTROY, whose
    // handler calls destroy() again, so onDestroy() must bear being called twice.
    onDestroy();
    m_content = nullptr;
    if (m_window)
        DestroyWindow(m_window);
    m_window = nullptr;
    if (liveWindows == 0 && classRegistered) {
        UnregisterClassW(className, GetModuleHandleW(nullptr));
        classRegistered = false;
    }
}

void Win32Window::attachContentView(HWND child)
{
    m_content = child;
    SetParent(child, m_window);
    RECT area = clientArea();
    MoveWindow(child, area.left, area.top, area.right - area.left, area.bottom - area.top, TRUE);
    SetFocus(child);
}

RECT Win32Window::clientArea() const
{
    RECT area{};
    GetClientRect(m_window, &area);
    return area;
}

LRESULT CALLBACK Win32Window::windowProc(HWND window, UINT message, WPARAM wParam, LPARAM lParam)
{
    // A few messages arrive even before WM_NCCREATE. No object is stored yet, so they get the
    // default handling.
    if (message == WM_NCCREATE) {
        auto self = static_cast<Win32Window *>(reinterpret_cast<CREATESTRUCTW *>(lParam)->lpCreateParams);
        SetWindowLongPtrW(window, GWLP_USERDATA, reinterpret_cast<LONG_PTR>(self));
        scaleTitleBar(window);
        self->m_window = window;
    } else if (auto self = reinterpret_cast<Win32Window *>(GetWindowLongPtrW(window, GWLP_USERDATA))) {
        return self->handleMessage(window, message, wParam, lParam);
    }
    return DefWindowProcW(window, message, wParam, lParam);
}

LRESULT Win32Window::handleMessage(HWND window, UINT message, WPARAM wParam, LPARAM lParam)
{
    switch (message) {
    case WM_DESTROY:
        // Cleared before destroy(), which would otherwise call DestroyWindow() on a window that is
        // already going.
        m_window = nullptr;
        destroy();
        if (m_quitWhenDestroyed)
            PostQuitMessage(0);
        return 0;
    case WM_DPICHANGED: {
        auto suggested = reinterpret_cast<const RECT *>(lParam);
        // Windows suggests a rectangle that suits the new DPI.
        SetWindowPos(window, nullptr, suggested->left, suggested->top, suggested->right - suggested->left,
                     suggested->bottom - suggested->top, SWP_NOZORDER | SWP_NOACTIVATE);
        // Qt now scales its view by itself, starting from the size that was just set. So the view is fitted once more.
        if (!IsIconic(window))
            PostMessageW(window, WM_SIZE, SIZE_RESTORED, 0);
        return 0;
    }
    case WM_SIZE:
        if (m_content) {
            // Reads the size from the window and not from the message, so the WM_SIZE posted above
            // works with a size of 0.
            RECT area = clientArea();
            MoveWindow(m_content, area.left, area.top, area.right - area.left, area.bottom - area.top, TRUE);
        }
        return 0;
    case WM_ACTIVATE:
        // On the way out, this would take the keyboard away from a dialog that opens above the window.
        if (m_content && LOWORD(wParam) != WA_INACTIVE)
            SetFocus(m_content);
        return 0;
    case WM_DWMCOLORIZATIONCOLORCHANGED:
        updateTitleBarTheme(window);
        return 0;
    }
    return DefWindowProcW(window, message, wParam, lParam);
}

} // namespace runner
