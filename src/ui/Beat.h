// Everything that moves by itself takes its steps together, thirty times a second, so the window is drawn once for all.
// What moves slowly, or has no more pictures to show, takes every other one.
#pragma once

#include "base/Clock.h"

namespace Beat {

constexpr Clock::Duration length{33};
constexpr Clock::Duration slow = 2 * length;

// The next step at that time or behind it.
inline Clock::Duration next(Clock::Duration time, Clock::Duration step = length)
{
    return (time + step - Clock::Duration(1)) / step * step;
}

} // namespace Beat
