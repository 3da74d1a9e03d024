// The program's languages. Whoever has something of his own for each of them asks with a switch that has no default: so
// the compiler names all these places when a language is added. The others fail a test of the texts then.
#pragma once

#include <array>
#include <string_view>

enum class Language { Arabic, English, French };

inline constexpr std::array languages{Language::Arabic, Language::English, Language::French};

constexpr std::string_view codeOf(Language language)
{
    switch (language) {
    case Language::Arabic:
        return "ar";
    case Language::English:
        return "en";
    case Language::French:
        return "fr";
    }
    return {};
}

// The language of a locale, such as "ar-SA". English for those that the program doesn't speak.
constexpr Language languageOf(std::string_view locale)
{
    for (const Language language : languages) {
        if (locale.starts_with(codeOf(language)))
            return language;
    }
    return Language::English;
}
