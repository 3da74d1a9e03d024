// The control panel's tab that lists what the room's staff have done.
#pragma once

#include "admin/PanelNeeds.h"
#include "ui/CardRows.h"

// Keeps the staff's reports as rows for QML and passes the order to delete them on to the panel's
// actions. The rows are replaced when the store has a new readable reply, through the base class
// and read(). Deleting doesn't touch the rows here.
class ActionReports : public DashboardSection
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("")
    Q_PROPERTY(CardRows *rows READ rows CONSTANT)
    Q_PROPERTY(bool mayDelete READ mayDelete CONSTANT)

public:
    explicit ActionReports(const PanelNeeds &needs);

    CardRows *rows() { return &m_reports; }
    bool mayDelete() const { return m_needs.room.localUser()->localRole() >= roles::master; }
    Q_INVOKABLE void deleteAllReports() { m_needs.actions->deleteAllReports(); }

    QString reportAsText(const AdminActionReport &report) const;

private:
    bool read(const QJsonValue &section) override;
    CardContent card(const AdminActionReport &report) const;
    QString reportActionTitle(const AdminActionReport &report) const;
    QString reportTimeLabel(const AdminActionReport &report) const;
    void copy(const AdminActionReport &report) const;

    const PanelNeeds m_needs;
    // Its callbacks use m_needs, which is declared before it and therefore outlives it.
    CardList<AdminActionReport> m_reports;
};
