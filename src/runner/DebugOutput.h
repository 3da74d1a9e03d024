// Lines for whoever watches the program: the debugger on Windows, the error output elsewhere.
#pragma once

#include <string_view>

namespace runner {

// The text is UTF-8.
void debugLine(std::string_view label, std::string_view text = {});

} // namespace runner
