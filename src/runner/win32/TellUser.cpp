/*
 * Shows a message box in the language of the Windows interface and blocks until it is answered.
 * Arabic text also gets right-to-left order and alignment. For a question, only Yes counts as
 * agreement.
 */
#include "Text.h"
#include "runner/Message.h"

#include <windows.h>

static int show(const runner::Message &message, UINT style)
{
    wchar_t locale[LOCALE_NAME_MAX_LENGTH] = L"";
    LCIDToLocaleName(GetUserDefaultUILanguage(), locale, LOCALE_NAME_MAX_LENGTH, 0);
    const auto text = message.in(runner::toUtf8(locale).value_or(""));
    if (text == message.arabic)
        style |= MB_RTLREADING | MB_RIGHT;
    return MessageBoxW(nullptr, std::wstring(text.begin(), text.end()).c_str(), L"Tavu", style | MB_SETFOREGROUND);
}

void runner::tellUser(const Message &message)
{
    show(message, MB_ICONERROR);
}

bool runner::askUser(const Message &question)
{
    return show(question, MB_ICONQUESTION | MB_YESNO) == IDYES;
}
