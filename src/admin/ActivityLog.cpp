#include "ActivityLog.h"

#include "admin/PersonCards.h"
#include "base/Json.h"
#include "base/Times.h"
#include "ui/Theme.h"

// Staff can't ban themselves, a master, or whoever doesn't stand below them. Roles and accounts decide that, never names:
// anybody can call himself something.
static bool isProtectedLogTarget(RoomSession &session, const ActivityLogEntry &entry)
{
    return entry.role >= roles::master || !mayOrderRole(session, entry.role) ||
           isOwnAccount(session, entry.userId, entry.googleId);
}

ActivityLog::ActivityLog(const PanelNeeds &needs)
    : m_needs(needs),
      m_entries([this](const ActivityLogEntry &entry) { return card(entry); },
                [this](const ActivityLogEntry &entry, const QString &) { m_flows.run(showDetails(entry)); }),
      m_pages([this](int number) { return takePage(number); })
{
    connect(&m_pages, &PagedList::changed, this, [this] {
        // Others may have cleared the log, so that it has fewer pages now.
        if (!isLoading() && !m_pages.hasFailed() && page() > 1 && m_entries.count() == 0)
            m_pages.loadPage(std::clamp(pageCount(), 1, page() - 1));
        else
            Q_EMIT changed();
    });
    // This also gives up a page that is being loaded, which would bring the deleted entries back.
    connect(needs.actions.get(), &PanelActions::logCleared, this, [this] { m_pages.reload(); });
    m_pages.reload();
}

QString ActivityLog::errorText() const
{
    return m_pages.hasFailed() ? m_needs.ui.text("admin.load_failed") : QString();
}

Task<PagedList::Page> ActivityLog::takePage(int number)
{
    m_wantedPage = number;
    const ApiReply reply =
        co_await m_needs.actions->calls().postGetActivityLog((number - 1) * activityLogPageSize, activityLogPageSize);
    const QJsonValue logs = reply.json["logs"];
    if (!reply.isSuccess() || !isListOrAbsent(logs))
        throw FailureError(reply.failure.value_or(Failure{.kind = Failure::Unreadable}));
    const QList<ActivityLogEntry> entries =
        jsonList(logs, [this](const QJsonObject &entry) { return readActivityLogEntry(m_needs.ui.texts, entry); });
    m_entries.show(entries);
    m_isKnown = true;
    // Without a total, a full page may have another one behind it.
    const qint64 seen = qint64(number) * activityLogPageSize;
    const qint64 atLeast =
        entries.size() < activityLogPageSize ? seen - activityLogPageSize + entries.size() : seen + 1;
    const qint64 total = jsonInteger(reply.json["total"]).value_or(atLeast);
    co_return PagedList::Page{.newEntries = entries.size(), .hasMore = seen < total, .total = total};
}

CardContent ActivityLog::card(const ActivityLogEntry &entry) const
{
    CardContent card = personCard(m_needs.ui.texts, entry);
    card.icon = entry.isOnline ? "login" : "logout";
    card.accent = entry.isOnline ? Theme::successColor() : 0x9E9E9E;
    if (entry.isOnline)
        card.addBadge(m_needs.ui.text("admin.status_online"), Theme::successColor());
    const QDateTime entered = tryParseDateTime(entry.enteredAt);
    card.addFact("schedule",
                 entered.isValid() ? writtenTime(m_needs.ui.texts, entered.toMSecsSinceEpoch()) : entry.enteredAt);
    if (!entry.durationText.isEmpty())
        card.addChip(entry.durationText, 0x2196F3);
    addCodes(card, entry);
    // Agreed: whoever may read the log may also ban people from it.
    card.opens = m_needs.room.localUser()->hasPermissionBit(Permission::CanDashboardActivityLog);
    return card;
}

Task<> ActivityLog::showDetails(ActivityLogEntry entry)
{
    const Ui &ui = m_needs.ui;
    const BanTexts texts{.device = ui.text("admin.ban_device_label"),
                         .deviceHint = ui.text("admin.ban_device_subtitle"),
                         .ip = ui.text("admin.ban_ip_label"),
                         .ipHint = ui.text("admin.ban_ip_subtitle", {{"ip", entry.ipCode}})};
    const CardContent who = card(entry);
    // The sheet offers no ban for an empty user.
    const OnlineUser user = isProtectedLogTarget(m_needs.room.session(), entry) ? OnlineUser() : entry;
    const auto kind = co_await chooseBan(ui, who, user, texts);
    if (kind)
        m_needs.actions->banFromLog(entry, *kind);
}
