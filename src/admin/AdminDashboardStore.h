// What the service last told of the room's records, for as long as a control panel is open.
//
// A newer question ends the one on the way, so what was just lifted doesn't come back with a late answer. What is known
// stays when a question fails.
#pragma once

#include "admin/PanelActions.h"
#include "room/Stay.h"

class AdminDashboardStore : public QObject
{
    Q_OBJECT

public:
    AdminDashboardStore(const Ui &ui, const Stay<PanelActions> &actions);

    void fetchAdminDashboard();
    void removeOnlineUser(const OnlineUser &user); // all that the list has of him

    bool isLoading() const { return m_isLoading; }
    const QString &errorText() const { return m_errorText; } // of the latest question
    const std::optional<QJsonObject> &reply() const { return m_reply; }

Q_SIGNALS:
    void changed();
    void replyChanged();

private:
    Task<> load();

    const Ui &m_ui;
    const Stay<PanelActions> &m_actions;
    std::optional<QJsonObject> m_reply;
    QString m_errorText;
    bool m_isLoading = false;
    Scope m_loading;
};

// One part of it, as a tab shows it. Who derives from it reads the part, and calls follow() when he is made.
class DashboardSection : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("tabs are made by AdminPanel")
    Q_PROPERTY(bool isKnown READ isKnown NOTIFY changed)
    Q_PROPERTY(bool isLoading READ isLoading NOTIFY changed)
    Q_PROPERTY(QString errorText READ errorText NOTIFY changed)

public:
    DashboardSection(AdminDashboardStore &store, QString name, QString unreadable);

    bool isKnown() const { return m_isKnown; }
    bool isLoading() const { return m_store.isLoading(); }
    QString errorText() const { return m_store.errorText().isEmpty() ? m_errorText : m_store.errorText(); }
    Q_INVOKABLE void reload() { m_store.fetchAdminDashboard(); }

Q_SIGNALS:
    void changed();

protected:
    void follow();
    virtual bool read(const QJsonValue &section) = 0; // false: it is missing, or something else than it should be

    // A list that isn't there is empty; anything else than a list can't be read.
    static bool isListOrAbsent(const QJsonValue &value) { return value.isArray() || value.isNull() || value.isUndefined(); }

private:
    void take();

    AdminDashboardStore &m_store;
    const QString m_name;
    const QString m_unreadable; // what is said then
    QString m_errorText;
    bool m_isKnown = false;
};
