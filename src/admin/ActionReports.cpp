/*
 * Turns the "reports" section of the dashboard's reply into cards, and a single report into text
 * for the clipboard. The store's reply reaches read(), which fills m_reports; that list calls
 * card() for a report's looks and copy() when its entry is chosen. Card and text share the helpers
 * for title, time and labels, so they name things alike, but they differ in when they give the old
 * and new value.
 */
#include "ActionReports.h"

#include "base/Json.h"
#include "base/PastTime.h"
#include "base/Times.h"
#include "ui/Theme.h"

#include <QClipboard>
#include <QGuiApplication>

using namespace std::chrono_literals;

namespace {

// The colour and icon of a staff member's action. The first entry of which a word occurs in the action's name is used,
// so "unban" must stand before "ban".
struct Look {
    QStringList words;
    QColor color;
    QString icon;
};

// The search is case-sensitive, so the caller must pass the name in lower case. "unmute_user" gets
// the look of "mute", as the word may stand anywhere in it. "tavu_ai_start" stops at its own entry
// because that one stands before the general "tavu_ai". The reference stays valid, since both the
// list and the fallback are static.
const Look &lookOf(const QString &action)
{
    static const QList<Look> looks{
        {{"clear_log"}, 0x607D8B, "delete-sweep"},
        {{"unban"}, Theme::successColor(), "lock-open"},
        {{"ban"}, Theme::dangerColor(), "block"},
        {{"add", "promote"}, 0x2196F3, "person-add"},
        {{"remove", "demote"}, Theme::warningColor(), "person-remove"},
        {{"kick"}, 0xFF5722, "logout"},
        {{"mute"}, 0x9C27B0, "mic-off"},
        {{"setting"}, 0x009688, "settings"},
        {{"tavu_ai_start"}, Theme::successColor(), "smart-toy"},
        {{"tavu_ai_stop"}, Theme::dangerColor(), "smart-toy"},
        {{"tavu_ai"}, 0x673AB7, "smart-toy"},
    };
    static const Look other{{}, 0x3F51B5, "assignment"};
    const auto look = std::find_if(looks.begin(), looks.end(), [&](const Look &each) {
        return std::any_of(each.words.begin(), each.words.end(),
                           [&](const QString &word) { return action.contains(word); });
    });
    return look == looks.end() ? other : *look;
}

// A value missing on either side counts as no change, because a card with half of the pair would
// say nothing clear.
bool hasChange(const AdminActionReport &report)
{
    return !report.oldValue.isEmpty() && !report.newValue.isEmpty();
}

// For a mute, a ban, or a member who was added or removed, the old and the new value only repeat the report's title.
bool tellsItsChange(const QString &action)
{
    // These names must match as a whole, while "mute" and "ban" may be any part of the name, which
    // takes in "unmute" and "unban" as well.
    static const QStringList members{"add_member", "add_by_name", "remove_member"};
    const QString name = action.toLower();
    return !name.contains("mute") && !name.contains("ban") && !members.contains(name);
}

// Details with an underscore in them are meant for programs.
bool isForPeople(const QString &details)
{
    return !details.isEmpty() && !details.contains(u'_');
}

QString labelled(const Ui &ui, const QString &key, const QString &value)
{
    return ui.text("common.labelled", {{"label", ui.text(key)}, {"value", value}});
}

} // namespace

// The second callback ignores the entry's name, since card() adds "copy" and no other.
ActionReports::ActionReports(const PanelNeeds &needs)
    : DashboardSection(needs.dashboard, "reports", needs.ui.text("admin.load_failed")), m_needs(needs),
      m_reports([this](const AdminActionReport &report) { return card(report); },
                [this](const AdminActionReport &report, const QString &) { copy(report); })
{
    // Must come last: if the store already has a reply, this calls read() at once, which fills
    // m_reports. The base class's constructor couldn't do it, as this class's read() can't be
    // reached from there.
    follow();
}

bool ActionReports::read(const QJsonValue &section)
{
    // On false the rows stay as they were, and take() in the base class sets the error text given
    // to the constructor. A section without "reports" is accepted.
    if (!section.isObject() || !isListOrAbsent(section["reports"]))
        return false;
    m_reports.show(jsonList(section["reports"], [this](const QJsonObject &report) {
        return readAdminActionReport(m_needs.ui.texts, report);
    }));
    return true;
}

CardContent ActionReports::card(const AdminActionReport &report) const
{
    const Ui &ui = m_needs.ui;
    const Look look = lookOf(report.action.toLower());
    CardContent card{
        .icon = look.icon, .accent = look.color, .name = reportActionTitle(report), .nameColor = look.color};
    card.addFact("schedule", reportTimeLabel(report));
    card.addFact("person", labelled(ui, "admin.report_actor", report.actorName));
    if (isRealCode(report.actorCode)) // nothing else tells whose it is
        card.addCodeToFact("fingerprint", "ID: " + report.actorCode, 0x9C27B0);
    if (!report.targetName.isEmpty())
        card.addFact("person-outline", labelled(ui, "admin.report_target", report.targetName));
    // Shown as old value, arrow, new value, and only where the title doesn't already say it.
    if (hasChange(report) && tellsItsChange(report.action)) {
        card.addChip(report.oldValue, Theme::dangerColor());
        card.addSign("arrow-right-alt");
        card.addChip(report.newValue, Theme::successColor());
    }
    if (isForPeople(report.details))
        card.note = report.details;
    card.addEntry("copy", "content-copy", ui.text("msg.menu.copy_tooltip"), 0x9E9E9E);
    return card;
}

// Takes the first title that is of use. Without a name, that is actionText, or else the raw
// action. With one, it is the translation, then actionText unless it merely repeats the action,
// and at last the name itself with its underscores replaced: "clear_log" becomes "clear log".
QString ActionReports::reportActionTitle(const AdminActionReport &report) const
{
    const QString name = report.action.trimmed().toLower();
    const QString key = "admin.report_actions." + name;
    if (name.isEmpty())
        return report.actionText.isEmpty() ? report.action : report.actionText;
    if (m_needs.ui.texts.has(key))
        return m_needs.ui.text(key);
    if (!report.actionText.isEmpty() && report.actionText != report.action)
        return report.actionText;
    return QString(name).replace(u'_', u' ');
}

QString ActionReports::reportTimeLabel(const AdminActionReport &report) const
{
    // A time that can't be parsed is shown as the reply gave it, formattedDate before createdAt,
    // so that the line isn't lost.
    const QDateTime time = tryParseDateTime(report.createdAt);
    if (time.isValid())
        return relativeTimeText(m_needs.ui.clock, m_needs.ui.texts, time);
    return report.formattedDate.isEmpty() ? report.createdAt : report.formattedDate;
}

QString ActionReports::reportAsText(const AdminActionReport &report) const
{
    const Ui &ui = m_needs.ui;
    const auto line = [&](const char *key, const QString &value) { return labelled(ui, key, value); };
    QStringList lines{reportActionTitle(report), line("admin.report_actor", report.actorName)};
    if (isRealCode(report.actorCode))
        lines << "ID: " + report.actorCode;
    if (!report.targetName.isEmpty())
        lines << line("admin.report_target", report.targetName);
    if (hasChange(report)) // Agreed: of every action, also where the card leaves the two values out
        lines << line("admin.report_from", report.oldValue) + "  " + line("admin.report_to", report.newValue);
    if (isForPeople(report.details))
        lines << line("admin.report_details", report.details);
    lines << line("admin.report_date", reportTimeLabel(report));
    // The first line is empty when the report has neither an action nor an actionText; trimmed()
    // removes the line break this would leave at the start.
    return lines.join(u'\n').trimmed();
}

void ActionReports::copy(const AdminActionReport &report) const
{
    QGuiApplication::clipboard()->setText(reportAsText(report));
    m_needs.ui.notices.showSnackBar(m_needs.ui.text("admin.report_copied"), Notices::Success, 1s);
}
