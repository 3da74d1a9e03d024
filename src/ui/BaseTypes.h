// Makes types of folders that don't know QML available to views.
#pragma once

#include "base/Assets.h"
#include "base/Enumerations.h"

#include <QFile>
#include <QObject>
#include <QtQml/qqmlregistration.h>

namespace TavuForViews {
Q_NAMESPACE
QML_FOREIGN_NAMESPACE(Tavu)
QML_NAMED_ELEMENT(Tavu)
} // namespace TavuForViews

// The program's own files, for pictures and sounds: Assets.url("splash/splash.png"). Empty when there is none.
class AssetsForViews : public QObject
{
    Q_OBJECT
    QML_NAMED_ELEMENT(Assets)
    QML_SINGLETON

public:
    Q_INVOKABLE static QUrl url(const QString &name)
    {
        return QFile::exists(assets::path(name)) ? assets::url(name) : QUrl();
    }
};
