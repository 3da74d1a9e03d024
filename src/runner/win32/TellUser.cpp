#include "Text.h"
#include "runner/Message.h"

#include <windows.h>

void runner::tellUser(const Message &message)
{
    wchar_t locale[LOCALE_NAME_MAX_LENGTH] = L"";
    LCIDToLocaleName(GetUserDefaultUILanguage(), locale, LOCALE_NAME_MAX_LENGTH, 0);
    const auto text = message.in(toUtf8(locale).value_or(""));
    UINT style = MB_ICONERROR | MB_SETFOREGROUND;
    if (text == message.arabic)
        style |= MB_RTLREADING | MB_RIGHT;
    MessageBoxW(nullptr, std::wstring(text.begin(), text.end()).c_str(), L"Tavu", style);
}
