// The control panel's tab with the room's members and staff. Staff can search, add and change them.
#pragma once

#include "admin/MemberChanges.h"
#include "admin/PanelNeeds.h"
#include "ui/CardRows.h"

class RoomMembers : public DashboardSection
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("")
    Q_PROPERTY(CardRows *rows READ rows CONSTANT)
    Q_PROPERTY(QString query READ query WRITE setQuery NOTIFY changed)
    Q_PROPERTY(int filter READ filter WRITE setFilter NOTIFY changed) // a role, or one of the two values below
    Q_PROPERTY(QVariantList filters READ filters NOTIFY changed)      // each {filter, text, color, count}
    Q_PROPERTY(QString emptyText READ emptyText NOTIFY changed)
    Q_PROPERTY(bool mayAdd READ mayAdd CONSTANT)
    Q_PROPERTY(bool maySwitchOwnLogin READ maySwitchOwnLogin NOTIFY changed)

public:
    enum MemberRoleFilter { All = 0, Inactive = -1 };

    explicit RoomMembers(const PanelNeeds &needs);

    CardRows *rows() { return &m_shown; }
    const QString &query() const { return m_query; }
    int filter() const { return m_filter; }
    QVariantList filters() const;
    QString emptyText() const;
    bool mayAdd() const { return m_needs.actions->members().mayAdd(); }
    bool maySwitchOwnLogin() const { return m_isSwitchOpen && m_needs.room.localUser()->localRole() >= roles::master; }

    void setQuery(const QString &query);
    void setFilter(int filter);
    Q_INVOKABLE void addMember() { m_adding.restart(m_needs.actions->members().addMember()); }
    Q_INVOKABLE void switchOwnLogin() { m_needs.actions->members().switchLogin(std::nullopt); }

private:
    struct Listed {
        RoomMember member;
        QString searched; // his name in lower case, for the search
    };

    bool read(const QJsonValue &section) override;
    QList<RoomMember> found() const;
    static bool isIn(const RoomMember &member, int filter);
    CardContent card(const RoomMember &member) const;
    Task<> openMemberActions(RoomMember member);

    const PanelNeeds m_needs;
    QList<Listed> m_members; // all of them, in the order in which they are shown
    CardList<RoomMember> m_shown;
    QString m_query;
    int m_filter = All;
    bool m_isSwitchOpen = false; // the service lets staff move logins to other accounts
    Scope m_opening;
    Scope m_adding;
};
