// The control panel's tab that lists who entered and left the room, page by page.
#pragma once

#include "admin/PanelNeeds.h"
#include "base/PagedList.h"
#include "ui/CardRows.h"

// Offers the log to QML one page at a time. Unlike the dashboard's sections it asks the service
// itself: m_pages calls takePage(), which fills m_entries and reports the total, and the page
// numbers are derived from that. A click on a row runs showDetails(), from which a ban can follow.
class ActivityLog : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("")
    Q_PROPERTY(CardRows *rows READ rows CONSTANT)
    Q_PROPERTY(bool isKnown READ isKnown NOTIFY changed)
    Q_PROPERTY(bool isLoading READ isLoading NOTIFY changed)
    Q_PROPERTY(QString errorText READ errorText NOTIFY changed)
    Q_PROPERTY(qint64 total READ total NOTIFY changed)
    Q_PROPERTY(int page READ page NOTIFY changed) // counted from 1
    Q_PROPERTY(int pageCount READ pageCount NOTIFY changed)
    Q_PROPERTY(bool mayClear READ mayClear CONSTANT)

public:
    // Serves as the limit and as the step of the offset: page 3 starts at entry 50, counted from
    // 0.
    static constexpr int activityLogPageSize = 25;

    explicit ActivityLog(const PanelNeeds &needs);

    CardRows *rows() { return &m_entries; }
    bool isKnown() const { return m_isKnown; }
    bool isLoading() const { return m_pages.isLoading(); }
    QString errorText() const;
    qint64 total() const { return m_pages.total(); }
    int page() const { return m_pages.page(); }
    // Rounds up: 25 entries make 1 page, 26 make 2, and an empty log has 0.
    int pageCount() const { return int((total() + activityLogPageSize - 1) / activityLogPageSize); }
    bool mayClear() const { return m_needs.room.localUser()->localRole() >= roles::root; }

    Q_INVOKABLE void loadActivityLogPage(int number) { m_pages.loadPage(number); }
    Q_INVOKABLE void retry() { m_pages.loadPage(m_wantedPage); }
    Q_INVOKABLE void clearActivityLog() { m_needs.actions->clearActivityLog(); }

Q_SIGNALS:
    void changed();

private:
    Task<PagedList::Page> takePage(int number);
    CardContent card(const ActivityLogEntry &entry) const;
    Task<> showDetails(ActivityLogEntry entry);

    const PanelNeeds m_needs;
    CardList<ActivityLogEntry> m_entries;
    // Set by the first page that loads and not reset, so a later failure leaves it true.
    bool m_isKnown = false;
    int m_wantedPage = 1; // the one asked for last, which may have failed
    // Declared after the members that takePage() writes, so it is destroyed before them.
    PagedList m_pages;
    Scope m_flows;
};
