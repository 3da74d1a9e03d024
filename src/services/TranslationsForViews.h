// What Tr.qml looks texts up in. It stands below that file's own module: two singletons of one module that both import it
// would wait for each other.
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
