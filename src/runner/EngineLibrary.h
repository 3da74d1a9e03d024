// The library that holds the engine and the application, in the folder data beside the program.
#pragma once

#include "engine/host.h"

#include <filesystem>

namespace runner {

// The folder `data` beside the program's file. The current folder can be any, as a shortcut may set it.
std::filesystem::path dataFolder();

// Loads the library, which then stays loaded. Null when that fails, or when the library doesn't know this host's
// version.
const TavuHostTable *loadEngine(const std::filesystem::path &dataFolder);

} // namespace runner
