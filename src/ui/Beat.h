// Everything that moves by itself takes its steps together, thirty times a second, so the window is drawn once for all.
#pragma once

#include "base/Clock.h"

namespace Beat {

constexpr Clock::Duration length{33};

// The next step at that time or behind it.
inline Clock::Duration next(Clock::Duration time)
{
    return (time + length - Clock::Duration(1)) / length * length;
}

} // namespace Beat
