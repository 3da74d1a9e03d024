// Looks through a Lottie file before it is loaded. A file of a few kilobytes can unfold until the memory is full, name
// pictures on this computer, or send the library that draws it round in circles; nothing catches that later.
#pragma once

#include "base/Clock.h"

#include <QByteArray>

struct CheckedLottie {
    QByteArray text = {}; // what may be loaded: written anew, so that it says nothing but what was checked. Else empty
    Clock::Duration length{0};
};

// Takes its time with a long file: not for the interface's thread.
CheckedLottie checkLottie(const QByteArray &file);
