/*
 * Joins the label and the text into one line first, so that it goes out in a single call.
 */
#include "DebugOutput.h"

#include <string>

#ifdef _WIN32
#include <windows.h>
#else
#include <iostream>
#endif

namespace runner {

void debugLine(std::string_view label, std::string_view text)
{
    std::string line;
    line.append(label).append(text).push_back('\n');
#ifdef _WIN32
    OutputDebugStringA(line.c_str());
#else
    std::cerr << line << std::flush;
#endif
}

} // namespace runner
