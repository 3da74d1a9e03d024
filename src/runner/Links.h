// The tavu:// addresses that the program is started with or gets from a second start.
#pragma once

#include <algorithm>
#include <string>
#include <string_view>

namespace runner {

// The link in a text: from the first "tavu://" to the end. Empty when there is none.
template <typename Char>
std::basic_string_view<Char> deepLinkIn(std::basic_string_view<Char> text)
{
    constexpr std::string_view scheme = "tavu://";
    auto found = std::search(text.begin(), text.end(), scheme.begin(), scheme.end());
    return text.substr(size_t(found - text.begin()));
}

// Removes what a forwarded link still has of its command line, which are quotes and spaces, and the slashes at its end.
inline std::string_view trimForwardedLink(std::string_view text)
{
    text.remove_prefix(std::min(text.find_first_not_of("\" "), text.size()));
    text.remove_suffix(text.size() - (text.find_last_not_of("\" /") + 1));
    return text;
}

// The link as it may be logged: what follows "?" or "#" in the address of a sign-in is a secret.
template <typename Char>
std::basic_string_view<Char> withoutQuery(std::basic_string_view<Char> text)
{
    constexpr std::string_view starts = "?#";
    auto cut = std::find_first_of(text.begin(), text.end(), starts.begin(), starts.end());
    return text.substr(0, size_t(cut - text.begin()));
}

} // namespace runner
