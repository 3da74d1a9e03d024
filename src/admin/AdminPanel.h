// One opening of the control panel: the dashboard, and the tab that is open.
#pragma once

#include "admin/AdminPanelTabs.h"
#include "admin/DialogState.h"

class AdminPanel : public DialogState
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("made by ControlPanel")
    Q_PROPERTY(QVariantList tabs READ tabs NOTIFY changed) // that the user may open: {id, text, icon, color}
    Q_PROPERTY(QString title READ adminTabTitle NOTIFY changed)
    Q_PROPERTY(QString roomLine READ roomLine CONSTANT)
    Q_PROPERTY(QColor accent READ accent CONSTANT) // the room's

    // Of the open tab; without one nothing
    Q_PROPERTY(QString openTab READ openTab NOTIFY changed)
    Q_PROPERTY(QString view READ view NOTIFY changed)
    Q_PROPERTY(QObject *content READ content NOTIFY changed)

    Q_PROPERTY(bool isLoading READ isLoading NOTIFY loadingChanged)

public:
    AdminPanel(const Ui &ui, ServiceApi &api, RoomController &room, const Stay<PanelActions> &actions,
               const Stay<RoomChanges> &changes, const Stay<RoomSongs> &songs, const Stay<RoomAssistant> &assistant);

    QVariantList tabs() const;
    QString adminTabTitle() const;
    QString roomLine() const;
    QColor accent() const { return m_needs.room.chatTemplate()->effectiveRoomTheme().primaryColor; }
    const QString &openTab() const { return m_open.id; }
    const QString &view() const { return m_open.view; }
    QObject *content() const { return m_content.get(); }
    bool isLoading() const { return m_dashboard.isLoading(); }

    Q_INVOKABLE void open(const QString &tab); // by its id; an empty one leads back to the list
    Q_INVOKABLE void reload() { m_dashboard.fetchAdminDashboard(); }

Q_SIGNALS:
    void changed();
    void loadingChanged();

private:
    void followRights();

    AdminDashboardStore m_dashboard;
    const PanelNeeds m_needs;
    AdminPanelTab m_open;
    std::unique_ptr<QObject> m_content;
};
