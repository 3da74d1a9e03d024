// Nine texts that the user keeps for frequent use. They are stored on this computer.
#pragma once

#include "platform/Preferences.h"
#include "room/RoomController.h"

class SavedMessages : public QObject, public AppWide<SavedMessages>
{
    Q_OBJECT
    QML_ELEMENT
    QML_SINGLETON
    Q_PROPERTY(QStringList texts READ texts NOTIFY changed) // always nine; unused ones are empty
    Q_PROPERTY(State state READ state NOTIFY changed)

public:
    enum State { Loading, Ready, Unreachable };
    Q_ENUM(State)

    SavedMessages(const Ui &ui, Preferences &preferences, RoomController &room);

    const QStringList &texts() const { return m_texts; }
    State state() const { return m_state; }

    // Loads the stored texts. When they can't be read, the user is told, and saving is impossible,
    // as it would overwrite them.
    Q_INVOKABLE void reload() { m_loading.restart(reloadSavedMessages()); }

    // Stores the texts, and tells the user whether it has worked.
    Q_INVOKABLE void saveSavedMessages(const QStringList &texts) { m_saving.restart(save(texts)); }

Q_SIGNALS:
    void changed();
    void saved();
    void chosen(const QString &text); // takes the place of what is in the message field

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
