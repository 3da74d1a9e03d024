// The library that holds the engine and the application, in the folder data beside the program.
#pragma once

#include "engine/host.h"

#include <filesystem>

namespace runner {

// Beside the program itself: a link or a shortcut starts it in any folder.
std::filesystem::path dataFolder();

// Stays loaded until the process ends. Null when it can't be loaded or doesn't speak this host's version.
const TavuHostTable *loadEngine(const std::filesystem::path &dataFolder);

} // namespace runner
