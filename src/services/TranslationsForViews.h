// Lets Tr.qml look texts up. It mustn't be in the same module as Tr.qml, which would then import its own module: when
// two singletons do that, they wait for each other.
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
