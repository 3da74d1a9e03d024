/*
 * Converts in two passes: the first measures, the second writes into a string of that size.
 */
#include "Text.h"

#include <windows.h>

namespace runner {

std::optional<std::string> toUtf8(std::wstring_view text)
{
    // A length of zero would make the conversion return 0, just like invalid text does.
    if (text.empty())
        return std::string();
    auto convert = [&](char *out, int size) {
        return WideCharToMultiByte(CP_UTF8, WC_ERR_INVALID_CHARS, text.data(), int(text.size()), out, size, nullptr,
                                   nullptr);
    };
    std::string converted(size_t(convert(nullptr, 0)), '\0');
    if (converted.empty())
        return {};
    convert(converted.data(), int(converted.size()));
    return converted;
}

} // namespace runner
