// The records of the room that the control panel shows, as the service last sent them. Lives as
// long as the panel is open.
//
// A new request cancels the previous one, whose answer could bring back something that was just removed. When a request
// fails, the known records stay.
#pragma once

#include "admin/PanelActions.h"
#include "room/Stay.h"

class AdminDashboardStore : public QObject
{
    Q_OBJECT

public:
    AdminDashboardStore(const Ui &ui, const Stay<PanelActions> &actions);

    void fetchAdminDashboard();
    void removeOnlineUser(const OnlineUser &user); // removes all entries of this person

    bool isLoading() const { return m_isLoading; }
    const QString &errorText() const { return m_errorText; } // of the latest request
    const std::optional<QJsonObject> &reply() const { return m_reply; }

Q_SIGNALS:
    void changed();
    void replyChanged();

private:
    Task<> load();

    const Ui &m_ui;
    const Stay<PanelActions> &m_actions;
    const QString m_matter;
    std::optional<QJsonObject> m_reply;
    QString m_errorText;
    bool m_isLoading = false;
    Scope m_loading;
};

// The base of the tabs that show one part of these records. A derived class reads its part in read(), and calls
// follow() in its constructor.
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
    static constexpr Clock::Duration timeStep = std::chrono::seconds(15); // between two looks at the time that is left

    void follow();
    // Returns false when the part is missing or has an unexpected type.
    virtual bool read(const QJsonValue &section) = 0;

private:
    void take();

    AdminDashboardStore &m_store;
    const QString m_name;
    const QString m_unreadable; // the error text for a part that can't be read
    QString m_errorText;
    bool m_isKnown = false;
};
