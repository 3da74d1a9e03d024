#include "TestEngine.h"

#include <cstdio>
#include <dwmapi.h>
#include <memory>
#include <shobjidl.h>
#include <sstream>

namespace testengine {
namespace {

constexpr UINT runAction = WM_APP + 1;
constexpr RECT otherMonitor{100, 50, 1060, 590};

HWND mainWindow = nullptr;
HWND view = nullptr;
std::string overlay = "none";

// The icon's size, and the colours of its corner and its middle
std::string iconText(HICON icon)
{
    if (!icon)
        return "none";
    ICONINFO info;
    BITMAP bitmap;
    GetIconInfo(icon, &info);
    GetObjectW(info.hbmColor, sizeof bitmap, &bitmap);
    HDC screen = GetDC(nullptr);
    BITMAPINFO format{{sizeof(BITMAPINFOHEADER), bitmap.bmWidth, -bitmap.bmHeight, 1, 32, BI_RGB, 0, 0, 0, 0, 0}, {}};
    std::vector<DWORD> pixels(size_t(bitmap.bmWidth * bitmap.bmHeight));
    GetDIBits(screen, info.hbmColor, 0, UINT(bitmap.bmHeight), pixels.data(), &format, DIB_RGB_COLORS);
    ReleaseDC(nullptr, screen);
    char text[64];
    std::snprintf(text, sizeof text, "%ldx%ld %08lx %08lx", bitmap.bmWidth, bitmap.bmHeight, pixels.front(),
                  pixels[pixels.size() / 2 + 8]);
    return text;
}

// Takes the place of the shell's object in this process.
class Taskbar : public ITaskbarList3, public IClassFactory
{
public:
    HRESULT WINAPI SetOverlayIcon(HWND window, HICON icon, LPCWSTR description) override
    {
        char text[64];
        std::snprintf(text, sizeof text, " [%ls]", description);
        overlay = window == mainWindow ? iconText(icon) + text : "another window's";
        return S_OK;
    }

    HRESULT WINAPI CreateInstance(IUnknown *, REFIID id, void **object) override { return QueryInterface(id, object); }
    HRESULT WINAPI LockServer(BOOL) override { return S_OK; }

    HRESULT WINAPI QueryInterface(REFIID id, void **object) override
    {
        if (id == IID_IClassFactory)
            *object = static_cast<IClassFactory *>(this);
        else
            *object = static_cast<ITaskbarList3 *>(this);
        return S_OK;
    }
    ULONG WINAPI AddRef() override { return 1; }
    ULONG WINAPI Release() override { return 1; }

    HRESULT WINAPI HrInit() override { return S_OK; }
    HRESULT WINAPI AddTab(HWND) override { return E_NOTIMPL; }
    HRESULT WINAPI DeleteTab(HWND) override { return E_NOTIMPL; }
    HRESULT WINAPI ActivateTab(HWND) override { return E_NOTIMPL; }
    HRESULT WINAPI SetActiveAlt(HWND) override { return E_NOTIMPL; }
    HRESULT WINAPI MarkFullscreenWindow(HWND, BOOL) override { return E_NOTIMPL; }
    HRESULT WINAPI SetProgressValue(HWND, ULONGLONG, ULONGLONG) override { return E_NOTIMPL; }
    HRESULT WINAPI SetProgressState(HWND, TBPFLAG) override { return E_NOTIMPL; }
    HRESULT WINAPI RegisterTab(HWND, HWND) override { return E_NOTIMPL; }
    HRESULT WINAPI UnregisterTab(HWND) override { return E_NOTIMPL; }
    HRESULT WINAPI SetTabOrder(HWND, HWND) override { return E_NOTIMPL; }
    HRESULT WINAPI SetTabActive(HWND, HWND, DWORD) override { return E_NOTIMPL; }
    HRESULT WINAPI ThumbBarAddButtons(HWND, UINT, LPTHUMBBUTTON) override { return E_NOTIMPL; }
    HRESULT WINAPI ThumbBarUpdateButtons(HWND, UINT, LPTHUMBBUTTON) override { return E_NOTIMPL; }
    HRESULT WINAPI ThumbBarSetImageList(HWND, HIMAGELIST) override { return E_NOTIMPL; }
    HRESULT WINAPI SetThumbnailTooltip(HWND, LPCWSTR) override { return E_NOTIMPL; }
    HRESULT WINAPI SetThumbnailClip(HWND, RECT *) override { return E_NOTIMPL; }
};

std::string attributeText(DWORD attribute)
{
    DWORD value = 0;
    if (FAILED(DwmGetWindowAttribute(mainWindow, attribute, &value, sizeof value)))
        return "unset";
    char text[16];
    std::snprintf(text, sizeof text, "%08lx", value);
    return text;
}

std::string sizeText(HWND window, BOOL(WINAPI *rectangle)(HWND, RECT *))
{
    RECT area{};
    rectangle(window, &area);
    return std::to_string(area.right - area.left) + 'x' + std::to_string(area.bottom - area.top);
}

} // namespace

void *makeWindow(void *parent, int, int, const char *)
{
    static Taskbar taskbar;
    DWORD registration;
    CoRegisterClassObject(CLSID_TaskbarList, static_cast<IClassFactory *>(&taskbar), CLSCTX_INPROC_SERVER,
                          REGCLS_MULTIPLEUSE, &registration);
    mainWindow = static_cast<HWND>(parent);
    view = CreateWindowExW(0, L"STATIC", L"", WS_CHILD | WS_VISIBLE, 0, 0, 1, 1, mainWindow, nullptr, nullptr, nullptr);
    return view;
}

void destroyWindow(void *) {}

void runOnUserThread(std::function<void()> action)
{
    PostMessageW(mainWindow, runAction, 0, reinterpret_cast<LPARAM>(new std::function<void()>(std::move(action))));
}

bool takeWindowMessage(uint32_t message, intptr_t lParam)
{
    if (message == WM_COPYDATA)
        record("copied data for the engine");
    if (message != runAction)
        return false;
    std::unique_ptr<std::function<void()>> action(reinterpret_cast<std::function<void()> *>(lParam));
    (*action)();
    return true;
}

void runPlatformCommand(const std::string &command)
{
    std::istringstream words(command);
    std::string verb;
    words >> verb;
    if (verb == "window") {
        char title[64];
        GetWindowTextA(mainWindow, title, sizeof title);
        record((IsWindowVisible(mainWindow) ? "shown " : "hidden ") + sizeText(mainWindow, GetWindowRect) + ' ' +
               title);
    } else if (verb == "close") {
        PostMessageW(mainWindow, WM_CLOSE, 0, 0);
    } else if (command == "log out") {
        if (SendMessageW(mainWindow, WM_QUERYENDSESSION, 0, 0))
            PostMessageW(mainWindow, WM_ENDSESSION, TRUE, 0);
    } else if (verb == "end") {
        DestroyWindow(mainWindow);
    } else if (verb == "attribute") {
        DWORD attribute = 0;
        words >> attribute;
        record(attributeText(attribute));
    } else if (verb == "overlay") {
        record(overlay);
    } else if (verb == "move") { // to a monitor of another scale
        RECT suggested = otherMonitor;
        SendMessageW(mainWindow, WM_DPICHANGED, MAKEWPARAM(72, 72), reinterpret_cast<LPARAM>(&suggested));
        MoveWindow(view, 0, 0, 10, 10, FALSE); // Qt does this after such a message
        record(sizeText(mainWindow, GetWindowRect));
    } else if (verb == "view") {
        record(sizeText(view, GetClientRect) == sizeText(mainWindow, GetClientRect) ? "fills the window"
                                                                                    : "doesn't fit");
    } else if (verb == "theme") {
        SendMessageW(mainWindow, WM_DWMCOLORIZATIONCOLORCHANGED, 0, 0);
        record(attributeText(20)); // DWMWA_USE_IMMERSIVE_DARK_MODE
    }
}

} // namespace testengine
