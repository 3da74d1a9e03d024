// What the main window starts with, in logical pixels of 96 to the inch.
#pragma once

namespace runner {

inline constexpr int windowLeft = 10;
inline constexpr int windowTop = 10;
inline constexpr int windowWidth = 1280;
inline constexpr int windowHeight = 720;

// In a smaller one nothing could be used.
inline constexpr int leastWidth = 640;
inline constexpr int leastHeight = 480;

constexpr int scaled(int logical, unsigned dpi)
{
    return logical * int(dpi) / 96;
}

} // namespace runner
