// What tells this computer from others, and what else the service wants to know of it.
#pragma once

#include "base/Task.h"

#include <QString>

#include <functional>

struct MachineFacts { // each may be empty
    QString id = {};     // differs for each installation of the system
    QString serial = {}; // the hardware's serial number
    QString product = {}; // the system's name, such as "Windows 10 Pro"
    QString osVersion = {};
};

using ReadMachine = std::function<Task<MachineFacts>()>;

// Asks the system; never throws.
Task<MachineFacts> readMachineFacts();
