// A top-level window, scaled to its monitor, with one child that fills it. Its title bar follows the system's
// light or dark look.
#pragma once

#include <string>
#include <windows.h>

namespace runner {

class Win32Window
{
public:
    // A second start finds the running program by this name. That one may be an older version, so the name must stay.
    static constexpr auto className = L"APP_RUNNER_WIN32_WINDOW";

    Win32Window();
    virtual ~Win32Window();
    Win32Window(const Win32Window &) = delete;
    Win32Window &operator=(const Win32Window &) = delete;

    // Origin and size are in logical pixels. On a small screen the window is moved or cut, so that all of it can be seen.
    // It stays hidden until show().
    bool create(const std::wstring &title, POINT origin, SIZE size);
    void show();
    void destroy();

    void attachContentView(HWND child);
    HWND windowHandle() const { return m_window; }
    RECT clientArea() const;
    void setQuitWhenDestroyed(bool quit) { m_quitWhenDestroyed = quit; }

protected:
    virtual LRESULT handleMessage(HWND window, UINT message, WPARAM wParam, LPARAM lParam);
    virtual bool onCreate() { return true; }
    virtual void onDestroy() {}

private:
    static LRESULT CALLBACK windowProc(HWND window, UINT message, WPARAM wParam, LPARAM lParam);

    HWND m_window = nullptr;
    HWND m_content = nullptr;
    bool m_quitWhenDestroyed = false;
};

} // namespace runner
