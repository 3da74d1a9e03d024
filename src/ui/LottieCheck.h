// Checks a Lottie file before it is loaded. A file of a few kilobytes can fill the memory, name files on this computer,
// or make the library that draws it run for ever; none of that can be stopped later.
#pragma once

#include "base/Clock.h"

#include <QByteArray>

struct CheckedLottie {
    // What may be loaded, written anew so that it holds only what was checked; empty for a file that was refused.
    QByteArray text = {};
    Clock::Duration length{0};
};

// Can take long, so it must not run on the interface's thread.
CheckedLottie checkLottie(const QByteArray &file);
