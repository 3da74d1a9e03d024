// The room's control panel while it is open: its records, and the open tab. AdminControlPanel.qml shows it.
#pragma once

#include "admin/AdminPanelTabs.h"
#include "ui/DialogState.h"

class AdminPanel : public DialogState
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("made by AdminPanelDoor")
    // The tabs that the user may open, each {id, text, icon, color}
    Q_PROPERTY(QVariantList tabs READ tabs NOTIFY changed)
    Q_PROPERTY(QString title READ adminTabTitle NOTIFY changed)
    Q_PROPERTY(QString roomLine READ roomLine CONSTANT)
    Q_PROPERTY(QColor accent READ accent NOTIFY accentChanged) // the room's colour

    // These describe the open tab, and are empty while the list of tabs is shown.
    Q_PROPERTY(QString openTab READ openTab NOTIFY changed)
    Q_PROPERTY(QString view READ view NOTIFY changed)
    Q_PROPERTY(QObject *content READ content NOTIFY changed)

    Q_PROPERTY(bool isLoading READ isLoading NOTIFY loadingChanged)

public:
    AdminPanel(const Ui &ui, ServiceApi &api, RoomController &room, const Stay<PanelActions> &actions,
               const Stay<RoomChanges> &changes, const Stay<RoomSongs> &songs, const Stay<RoomAssistant> &assistant,
               const UnsavedForms &unsaved);

    QVariantList tabs() const;
    QString adminTabTitle() const;
    QString roomLine() const;
    QColor accent() const { return m_needs.room.chatTemplate()->effectiveRoomTheme().primaryColor; }
    const QString &openTab() const { return m_open.id; }
    const QString &view() const { return m_open.view; }
    QObject *content() const { return m_content.get(); }
    bool isLoading() const { return m_dashboard.isLoading(); }

    Q_INVOKABLE void open(const QString &tab); // by its id; an empty one opens the list of tabs
    Q_INVOKABLE void reload() { m_dashboard.fetchAdminDashboard(); }

Q_SIGNALS:
    void changed();
    void loadingChanged();
    void accentChanged();

private:
    void followRights();

    AdminDashboardStore m_dashboard;
    const PanelNeeds m_needs;
    AdminPanelTab m_open;
    std::unique_ptr<QObject> m_content;
};
