// What the chat needs of the rest of the program.
#pragma once

#include "base/Clock.h"
#include "base/Translations.h"
#include "chat/ChatPrivacy.h"
#include "room/SoundEffectsPlayer.h"
#include "services/UserSettings.h"
#include "ui/Dialogs.h"
#include "ui/Notices.h"
#include "ui/Openers.h"

struct ChatServices {
    Clock &clock;
    const Translations &texts;
    UserSettings &settings;
    SoundEffectsPlayer &sounds;
    Dialogs &dialogs;
    Notices &notices;
    Openers &openers;
    ChatPrivacy &privacy;

    // Tells the user why something that he did has no effect.
    void refuse(const QString &key, const QVariantMap &values = {}) const
    {
        notices.showSnackBar(texts.text(key, values), QColor(0xF57C00), std::chrono::seconds(3));
    }
};
