// The library that holds the engine and the application, in the folder data beside the program.
#pragma once

#include "engine/host.h"

#include <filesystem>

namespace runner {

// The folder beside the program itself, as a link or a shortcut can start it in any other folder.
std::filesystem::path dataFolder();

// Loads the library, which then stays loaded. Null when that fails, or when the library doesn't know this host's
// version.
const TavuHostTable *loadEngine(const std::filesystem::path &dataFolder);

} // namespace runner
