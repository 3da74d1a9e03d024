// The main window's size and place at the start, in logical pixels (96 to the inch).
#pragma once

#include <algorithm>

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

// One side of a window, or of the part of the screen that the taskbar leaves free.
struct Span {
    int start, length;
    bool operator==(const Span &) const = default;
};

// The wanted place if it is free, else the nearest one that is.
constexpr Span fitted(Span wanted, Span free)
{
    const int length = std::min(wanted.length, free.length);
    return {std::clamp(wanted.start, free.start, free.start + free.length - length), length};
}

} // namespace runner
