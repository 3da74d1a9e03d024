/*
 * Turns the application's method calls into calls on a WindowDecoration, so that the checks and
 * defaults don't depend on the desktop. An incomplete colour is answered with an error and changes
 * nothing, while an unusable badge count is taken as zero.
 */
#include "WindowChannels.h"

#include <optional>

namespace runner {
namespace {

std::optional<Color> colorIn(const codec::Value &arguments)
{
    auto component = [&](const char *key) {
        auto value = arguments.find(key);
        return value ? value->integer() : std::nullopt;
    };
    auto red = component("r"), green = component("g"), blue = component("b");
    // The test is for presence, so a component of 0 is valid, but a single missing one rejects the
    // whole colour.
    if (!red || !green || !blue)
        return {};
    return Color{int(*red), int(*green), int(*blue)};
}

} // namespace

double luminance(Color color)
{
    // The weights add up to 1. Pure red gives 0.299 and so gets white text, yellow gives 0.886 and
    // gets black.
    return (0.299 * color.red + 0.587 * color.green + 0.114 * color.blue) / 255;
}

Color captionTextColor(Color caption)
{
    return luminance(caption) > 0.5 ? Color{0, 0, 0} : Color{255, 255, 255};
}

BadgePixels badgePixels()
{
    constexpr int centre = badgeSize / 2, squareOfRadius = 50;
    BadgePixels pixels{};
    for (int y = 0; y < badgeSize; ++y) {
        for (int x = 0; x < badgeSize; ++x) {
            // In the middle row, columns 1 to 15 are red, as 7 * 7 = 49 is below 50, but column 0
            // with 64 is not. The other pixels stay 0, which is transparent.
            if ((x - centre) * (x - centre) + (y - centre) * (y - centre) < squareOfRadius)
                pixels[size_t(y * badgeSize + x)] = 0xFFFF0000;
        }
    }
    return pixels;
}

codec::Reply handleTitleBarCall(WindowDecoration &window, const codec::MethodCall &call)
{
    if (call.method == "setTitleBarColor") {
        auto caption = colorIn(call.arguments);
        if (!caption)
            return codec::Reply::error("INVALID_ARGS", "Expected {r, g, b}");
        window.setCaptionColors(*caption, captionTextColor(*caption));
        return codec::Reply::success();
    }
    if (call.method == "resetTitleBarColor") {
        window.resetCaptionColors();
        return codec::Reply::success();
    }
    return codec::Reply::notImplemented();
}

codec::Reply handleTaskbarBadgeCall(WindowDecoration &window, const codec::MethodCall &call)
{
    if (call.method != "setBadge" && call.method != "clearBadge")
        return codec::Reply::notImplemented();

    // clearBadge keeps this zero, and so takes the same path as a setBadge whose count is missing,
    // zero or negative.
    int64_t count = 0;
    if (call.method == "setBadge") {
        if (auto value = call.arguments.find("count"))
            count = value->integer().value_or(0);
    }
    if (count > 0) {
        auto attention = call.arguments.find("requestAttention");
        auto flag = attention ? attention->as<bool>() : nullptr;
        window.showBadge(count, flag && *flag);
    } else {
        window.removeBadgeOverlay();
    }
    return codec::Reply::success();
}

} // namespace runner
