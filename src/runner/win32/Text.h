#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace runner {

// Nothing where the text isn't valid UTF-16.
std::optional<std::string> toUtf8(std::wstring_view text);

} // namespace runner
