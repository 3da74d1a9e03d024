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
    TitlebarColorService(Messenger &messenger, const UserSettings &settings, QObject *parent = nullptr);

    Q_INVOKABLE void setTitleBarColor(const QColor &color);

    // Brings back the program's own colour after a room that had another one. From then on it follows the dark mode.
    Q_INVOKABLE void applyAppTitleBarColor();

private:
    QColor appColor() const;

    Messenger &m_messenger;
    const UserSettings &m_settings;
    QColor m_shownAppColor; // invalid while the title bar has another colour than the program's own
};
