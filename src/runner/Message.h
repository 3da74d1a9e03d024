// What the host itself tells the user when the application can't.
#pragma once

#include "base/Languages.h"

namespace runner {

struct Message {
    std::u16string_view arabic, english, french;

    // The text in the language of a locale, such as "ar-SA".
    constexpr std::u16string_view in(std::string_view locale) const
    {
        switch (languageOf(locale)) {
        case Language::Arabic:
            return arabic;
        case Language::English:
            return english;
        case Language::French:
            return french;
        }
        return {};
    }
};

inline constexpr Message cannotStart{
    u"تعذّر تشغيل البرنامج لأن بعض ملفاته ناقصة أو تالفة. أعد تثبيته من فضلك",
    u"Tavu can't start, because some of its files are missing or damaged. Please install it again.",
    u"Tavu ne peut pas démarrer : des fichiers manquent ou sont endommagés. Veuillez le réinstaller.",
};

inline constexpr Message runsButHangs{
    u"البرنامج يعمل لكنه لا يستجيب. هل تريد إنهاءه وتشغيله من جديد؟",
    u"Tavu is running but doesn't answer. Do you want to end it and start it anew?",
    u"Tavu est ouvert, mais ne répond pas. Voulez-vous l’arrêter et le relancer\u00a0?",
};

inline constexpr Message runsForSomebodyElse{
    u"البرنامج مفتوح لدى مستخدم آخر لهذا الحاسوب، ولا يعمل إلا مرة واحدة في الوقت نفسه",
    u"Tavu is open for somebody else on this computer. It can't run twice at the same time.",
    u"Tavu est ouvert par quelqu’un d’autre sur cet ordinateur. Il ne peut pas être ouvert deux fois à la fois.",
};

// Both show the text in the system's language, and return when the user has closed it. Each system has its own version.
void tellUser(const Message &message);
bool askUser(const Message &question); // true for a yes

} // namespace runner
