// The control panel's tab that lists the muted people: what they are muted from, and until when.
#pragma once

#include "admin/PanelNeeds.h"
#include "ui/CardRows.h"

class ActiveMutes : public DashboardSection
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("")
    Q_PROPERTY(QVariantList pages READ pages NOTIFY changed)   // as CardPages.qml shows them
    Q_PROPERTY(QVariantList counts READ counts NOTIFY changed) // each {icon, text, count}

public:
    explicit ActiveMutes(const PanelNeeds &needs);

    QVariantList pages();
    QVariantList counts() const;

private:
    // All mutes, or only those of one kind
    struct Page {
        std::optional<MuteType> type;
        const char *text;
        const char *icon;
        qint64 MuteStats::*count;
        std::unique_ptr<CardList<MuteRecord>> rows = {};
    };

    bool read(const QJsonValue &section) override;
    CardContent card(const MuteRecord &mute) const;
    void choose(const MuteRecord &mute, const QString &entry);
    Task<> showMuteActionSheet(MuteRecord mute);
    void dropEnded();
    void showMutes();
    void followTime();

    const PanelNeeds m_needs;
    MuteStats m_stats;
    QList<MuteRecord> m_mutes;
    std::array<Page, 5> m_pages;
    Clock::Timer m_timer;
    Scope m_flows;
};
