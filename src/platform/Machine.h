// By what this computer differs from others, and what the service wants to know of it.
#pragma once

#include "base/Task.h"

#include <QString>

#include <functional>

struct MachineFacts { // each may be empty
    QString id = {};     // of the system's installation
    QString serial = {}; // of the hardware
    QString product = {};
    QString osVersion = {};
};

using ReadMachine = std::function<Task<MachineFacts>()>;

// Asks the system; never throws.
Task<MachineFacts> readMachineFacts();
