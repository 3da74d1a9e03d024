// The control panel's tab with the room's names and dates, and with how many of its places are
// taken. It changes nothing.
#pragma once

#include "admin/PanelNeeds.h"
#include "admin/RoomSettings.h"

class RoomInfo : public DashboardSection
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("")
    // Each {icon, color, label, value, badge, badgeColor, share, shareColor}. `share` is how many of the places are
    // taken, from 0 to 1; only the counts of staff and members have it.
    Q_PROPERTY(QVariantList facts READ facts NOTIFY changed)

public:
    explicit RoomInfo(const PanelNeeds &needs);

    const QVariantList &facts() const { return m_facts; }

private:
    bool read(const QJsonValue &section) override;
    void add(const QString &icon, const QColor &color, const QString &key, const QString &value,
             const QVariantMap &more = {});
    enum DateKind { Beginning, End };
    void addDate(const QString &icon, const QColor &color, const QString &key, const QString &date, DateKind kind);
    void buildCapacityGauge(const QString &icon, const QColor &color, const QString &label, int current, int most);

    const Ui &m_ui;
    QVariantList m_facts;
};
