// All animations that run by themselves take their steps at the same moments, thirty times a second, so the window is
// drawn once for all of them. Slow ones take every other step.
#pragma once

#include "base/Clock.h"

namespace Beat {

constexpr Clock::Duration length{33};
constexpr Clock::Duration slow = 2 * length;

// The first step at or after that time.
inline Clock::Duration next(Clock::Duration time, Clock::Duration step = length)
{
    return (time + step - Clock::Duration(1)) / step * step;
}

} // namespace Beat
