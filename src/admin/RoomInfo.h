// The control panel's tab of what the room is: its names and dates, and how full it is. Nothing can be changed there.
#pragma once

#include "admin/PanelNeeds.h"
#include "admin/RoomSettings.h"

class RoomInfo : public DashboardSection
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("")
    // Each {icon, color, label, value, badge, badgeColor, share, shareColor}; `share` from 0 to 1 where there is a limit.
    Q_PROPERTY(QVariantList facts READ facts NOTIFY changed)

public:
    explicit RoomInfo(const PanelNeeds &needs);

    const QVariantList &facts() const { return m_facts; }

private:
    bool read(const QJsonValue &section) override;
    void add(const QString &icon, const QColor &color, const QString &key, const QString &value, const QVariantMap &more = {});
    void addDate(const QString &icon, const QColor &color, const QString &key, const QString &date, bool isPast);
    void buildCapacityGauge(const QString &icon, const QColor &color, const QString &label, int current, int most);

    const Ui &m_ui;
    QVariantList m_facts;
};
