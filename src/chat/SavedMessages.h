// Nine texts that the user keeps ready. They lie on this computer.
#pragma once

#include "platform/Preferences.h"
#include "room/RoomController.h"

class SavedMessages : public QObject, public AppWide<SavedMessages>
{
    Q_OBJECT
    QML_ELEMENT
    QML_SINGLETON
    Q_PROPERTY(QStringList texts READ texts NOTIFY changed) // always nine, empty where there is none
    Q_PROPERTY(State state READ state NOTIFY changed)

public:
    enum State { Loading, Ready, Unreachable };
    Q_ENUM(State)

    SavedMessages(const Ui &ui, Preferences &preferences, RoomController &room);

    const QStringList &texts() const { return m_texts; }
    State state() const { return m_state; }

    // As they are stored now. Without the store he is told, and nothing can be written over.
    Q_INVOKABLE void reload() { m_loading.restart(reloadSavedMessages()); }

    // He is told whether they are stored.
    Q_INVOKABLE void saveSavedMessages(const QStringList &texts) { m_saving.restart(save(texts)); }

Q_SIGNALS:
    void changed();
    void saved();
    void chosen(const QString &text); // for the message that is being written

private:
    Task<> choose();
    Task<> reloadSavedMessages();
    Task<> save(QStringList texts);

    const Ui m_ui;
    Preferences &m_preferences;
    QStringList m_texts;
    State m_state = Loading;
    Scope m_loading;
    Scope m_saving;
};
