// The main window's size and place at the start, in logical pixels (96 to the inch).
#pragma once

namespace runner {

inline constexpr int windowLeft = 10;
inline constexpr int windowTop = 10;
inline constexpr int windowWidth = 1280;
inline constexpr int windowHeight = 720;

// A smaller window couldn't be used.
inline constexpr int leastWidth = 640;
inline constexpr int leastHeight = 480;

constexpr int scaled(int logical, unsigned dpi)
{
    return logical * int(dpi) / 96;
}

} // namespace runner
