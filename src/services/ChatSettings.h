// What the user chose for display, sound and devices.
#pragma once

#include "base/AppWide.h"

// Holds the switches for the look and tells QML when one changes. The setters go through change(),
// which stores the value before it emits, so a receiver reads the new state. The signal is shared
// and doesn't say which switch it was.
class ChatSettings : public QObject, public AppWide<ChatSettings>
{
    Q_OBJECT
    QML_ELEMENT
    QML_SINGLETON
    Q_PROPERTY(bool darkMode READ darkMode WRITE setDarkMode NOTIFY changed)
    Q_PROPERTY(bool useAppFont READ useAppFont WRITE setUseAppFont NOTIFY changed)

public:
    explicit ChatSettings(QObject *parent) : QObject(parent) {}

    bool darkMode() const { return m_darkMode; }
    void setDarkMode(bool on) { change(m_darkMode, on); }

    bool useAppFont() const { return m_useAppFont; }
    void setUseAppFont(bool on) { change(m_useAppFont, on); }

Q_SIGNALS:
    void changed();

private:
    template <typename T>
    void change(T &field, const T &value)
    {
        // Setting the same value again stays silent, so bindings aren't evaluated for nothing.
        if (field == value)
            return;
        field = value;
        Q_EMIT changed();
    }

    bool m_darkMode = false;
    bool m_useAppFont = true;
};
