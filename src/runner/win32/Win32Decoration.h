// The title bar's colours and the badge on the taskbar button.
#pragma once

#include "runner/WindowChannels.h"

#include <windows.h>

namespace runner {

// Owns the badge icon but not the window. The destructor frees only the icon, so
// removeBadgeOverlay() has to be called while the window still exists. Copies are forbidden
// because two of them would destroy the same icon.
class Win32Decoration : public WindowDecoration
{
public:
    explicit Win32Decoration(HWND window) : m_window(window) {}
    ~Win32Decoration() override { destroyBadgeIcon(); }
    Win32Decoration(const Win32Decoration &) = delete;
    Win32Decoration &operator=(const Win32Decoration &) = delete;

    void setCaptionColors(Color caption, Color text) override;
    void resetCaptionColors() override;
    void showBadge(int64_t count, bool requestAttention) override;
    void removeBadgeOverlay() override;

private:
    void setAttributes(COLORREF caption, COLORREF text);
    void setOverlay(HICON icon, const wchar_t *description);
    void destroyBadgeIcon();

    HWND m_window;
    // Null without a badge, or when its icon couldn't be made.
    HICON m_badgeIcon = nullptr;
};

} // namespace runner
