// Tints the title bar of the host's window.
#pragma once

#include "base/AppWide.h"

#include <QColor>

class UserSettings;
class Messenger;

class TitlebarColorService : public QObject, public AppWide<TitlebarColorService>
{
    Q_OBJECT
    QML_ELEMENT
    QML_SINGLETON

public:
    TitlebarColorService(Messenger &messenger, const UserSettings &settings, QObject *parent = nullptr)
        : QObject(parent), m_messenger(messenger), m_settings(settings)
    {}

    Q_INVOKABLE void setTitleBarColor(const QColor &color);

    // Brings back the program's own colour after a room that had another one.
    Q_INVOKABLE void applyAppTitleBarColor();

private:
    Messenger &m_messenger;
    const UserSettings &m_settings;
};
