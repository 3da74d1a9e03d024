// The host's two method channels: the title bar's colours and the badge on the taskbar button.
#pragma once

#include "engine/codec/MethodCall.h"

#include <array>
#include <cstdint>

namespace runner {

inline constexpr const char *titleBarChannel = "tavuapp/titlebar";
inline constexpr const char *taskbarBadgeChannel = "tavuapp/taskbar_badge";

struct Color {
    int red = 0;
    int green = 0;
    int blue = 0;
};

// From 0 for black to 1 for white.
double luminance(Color color);

// Black or white, whichever can be read on the caption.
Color captionTextColor(Color caption);

// The badge is a red dot, written as rows of 0xAARRGGBB.
inline constexpr int badgeSize = 16;
using BadgePixels = std::array<uint32_t, badgeSize * badgeSize>;
BadgePixels badgePixels();

// What these channels change on the main window. A desktop that doesn't support something does nothing.
class WindowDecoration
{
public:
    virtual ~WindowDecoration() = default;

    virtual void setCaptionColors(Color caption, Color text) = 0;
    virtual void resetCaptionColors() = 0;
    virtual void showBadge(int64_t count, bool requestAttention) = 0;
    virtual void removeBadgeOverlay() = 0;
};

codec::Reply handleTitleBarCall(WindowDecoration &window, const codec::MethodCall &call);
codec::Reply handleTaskbarBadgeCall(WindowDecoration &window, const codec::MethodCall &call);

} // namespace runner
