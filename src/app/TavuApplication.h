// The program's long-lived objects, made once and in the order in which they need each other.
#pragma once

#include "base/Clock.h"
#include "base/Translations.h"
#include "engine/Application.h"
#include "services/ChatSettings.h"
#include "ui/Dialogs.h"
#include "ui/Navigator.h"
#include "ui/Notices.h"
#include "ui/Openers.h"
#include "ui/Theme.h"

class TavuApplication : public Application
{
public:
    static const ApplicationType type;

    explicit TavuApplication(const Start &start);

private:
    SystemClock m_clock;
    Translations m_translations;
    ChatSettings m_chatSettings{nullptr};
    Theme m_theme{m_chatSettings};
    Navigator m_navigator{nullptr};
    Dialogs m_dialogs{nullptr};
    Notices m_notices{m_clock};
    Openers m_openers{nullptr};
};
