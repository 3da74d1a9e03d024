// The program's long-lived objects, made once and in the order in which they need each other.
#pragma once

#include "base/Clock.h"
#include "base/Translations.h"
#include "engine/Application.h"

class TavuApplication : public Application
{
public:
    static const ApplicationType type;

    explicit TavuApplication(const Start &start);

private:
    SystemClock m_clock;
    Translations m_translations;
};
