// What views see of the folders that know no QML.
#pragma once

#include "base/Translations.h"

#include <QtQml/qqmlregistration.h>

struct TranslationsForViews {
    Q_GADGET
    QML_FOREIGN(Translations)
    QML_NAMED_ELEMENT(Translations)
    QML_SINGLETON

public:
    static Translations *create(QQmlEngine *engine, QJSEngine *script) { return Translations::create(engine, script); }
};
