// The control panel's tab that lists the banned devices and networks.
#pragma once

#include "admin/PanelNeeds.h"
#include "ui/CardRows.h"

class Bans : public DashboardSection
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("")
    Q_PROPERTY(QVariantList pages READ pages NOTIFY changed) // as CardPages.qml shows them

public:
    explicit Bans(const PanelNeeds &needs);

    QVariantList pages();

private:
    bool read(const QJsonValue &section) override;
    CardContent card(const BanRecord &ban) const;
    QString banExpiryText(const BanRecord &ban) const;

    const PanelNeeds m_needs;
    CardList<BanRecord> m_devices;
    CardList<BanRecord> m_addresses;
    Clock::Timer m_timer; // the time left runs on
};
