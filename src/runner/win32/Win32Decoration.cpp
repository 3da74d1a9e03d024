/*
 * Colours the title bar through DWM attributes and lays a badge over the taskbar button through
 * ITaskbarList3. The badge is drawn into a bitmap, turned into an icon and kept in `m_badgeIcon`
 * until it is replaced or removed.
 */
#include "Win32Decoration.h"

#include <cstring>
#include <dwmapi.h>
#include <shobjidl.h>

namespace runner {
namespace {

// DWMWA_CAPTION_COLOR and DWMWA_TEXT_COLOR, which older headers lack.
constexpr DWORD captionColor = 35;
constexpr DWORD textColor = 36;
// Tells DWM to use its default colour. RGB() leaves the top byte zero, so no real colour can equal
// this value.
constexpr COLORREF systemColor = 0xFFFFFFFF;

COLORREF colorReference(Color color)
{
    // A COLORREF has red in its lowest byte: red 255, green 128, blue 0 gives 0x000080FF.
    return RGB(color.red, color.green, color.blue);
}

// Null where the bitmap can't be made.
HICON createBadgeIcon()
{
    BITMAPV5HEADER format{};
    format.bV5Size = sizeof format;
    format.bV5Width = badgeSize;
    format.bV5Height = -badgeSize; // negative: the rows begin at the top
    format.bV5Planes = 1;
    format.bV5BitCount = 32;
    format.bV5Compression = BI_BITFIELDS;
    // The pixels are copied in unchanged, so badgePixels() has to deliver them in this layout:
    // 0xFF112233 is opaque with red 0x11, green 0x22 and blue 0x33.
    format.bV5RedMask = 0x00FF0000;
    format.bV5GreenMask = 0x0000FF00;
    format.bV5BlueMask = 0x000000FF;
    format.bV5AlphaMask = 0xFF000000;

    void *bits = nullptr;
    HBITMAP color =
        CreateDIBSection(nullptr, reinterpret_cast<const BITMAPINFO *>(&format), DIB_RGB_COLORS, &bits, nullptr, 0);
    if (!color)
        return nullptr;
    BadgePixels pixels = badgePixels();
    std::memcpy(bits, pixels.data(), sizeof pixels);

    // One 16-bit word for each row, which is enough for a badge up to 16 pixels wide. Zero bits
    // mask nothing, so the alpha channel decides what shows.
    const uint16_t nothingMasked[badgeSize]{};
    HBITMAP mask = CreateBitmap(badgeSize, badgeSize, 1, 1, nothingMasked);
    ICONINFO description{TRUE, 0, 0, mask, color};
    HICON icon = CreateIconIndirect(&description);
    // CreateIconIndirect() copies both bitmaps, so they are deleted whether or not it succeeded.
    DeleteObject(color);
    DeleteObject(mask);
    return icon;
}

} // namespace

void Win32Decoration::setCaptionColors(Color caption, Color text)
{
    setAttributes(colorReference(caption), colorReference(text));
}

void Win32Decoration::resetCaptionColors()
{
    setAttributes(systemColor, systemColor);
}

void Win32Decoration::setAttributes(COLORREF caption, COLORREF text)
{
    DwmSetWindowAttribute(m_window, captionColor, &caption, sizeof caption);
    DwmSetWindowAttribute(m_window, textColor, &text, sizeof text);
}

// The count is ignored: the badge looks the same for any number.
void Win32Decoration::showBadge(int64_t, bool requestAttention)
{
    destroyBadgeIcon();
    m_badgeIcon = createBadgeIcon();
    setOverlay(m_badgeIcon, L"New notifications"); // Agreed: English in every language
    if (requestAttention) {
        FLASHWINFO flash{sizeof flash, m_window, FLASHW_TRAY | FLASHW_TIMERNOFG, 3, 0};
        FlashWindowEx(&flash);
    }
}

void Win32Decoration::removeBadgeOverlay()
{
    setOverlay(nullptr, L"");
    destroyBadgeIcon();
}

// Without a taskbar this does nothing.
void Win32Decoration::setOverlay(HICON icon, const wchar_t *description)
{
    // Needs COM to be initialised on this thread; otherwise the creation fails and no badge
    // appears.
    ITaskbarList3 *taskbar = nullptr;
    if (FAILED(CoCreateInstance(CLSID_TaskbarList, nullptr, CLSCTX_INPROC_SERVER, IID_PPV_ARGS(&taskbar))))
        return;
    taskbar->HrInit();
    taskbar->SetOverlayIcon(m_window, icon, description);
    taskbar->Release();
}

void Win32Decoration::destroyBadgeIcon()
{
    if (m_badgeIcon)
        DestroyIcon(m_badgeIcon);
    m_badgeIcon = nullptr;
}

} // namespace runner
