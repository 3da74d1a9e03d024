/*
 * Shows the mutes in force on five pages, one for all of them and one for each of four kinds, and
 * keeps them current as time passes. read() stores the records and the counts, drops what has
 * ended and hands each page its share. A timer repeats the dropping and has the cards built again,
 * so the time left moves on between two replies. Entries on a card and those in the sheet both end
 * in choose().
 */
#include "ActiveMutes.h"

#include "admin/MuteTexts.h"
#include "base/Json.h"
#include "base/PastTime.h"
#include "base/RemainingTime.h"
#include "base/Times.h"
#include "ui/Theme.h"

// The first page has no type and therefore takes every mute. The last value of each page points to
// the member of MuteStats with its count.
ActiveMutes::ActiveMutes(const PanelNeeds &needs)
    : DashboardSection(needs.dashboard, "mutes", needs.ui.text("admin.mutes_error")), m_needs(needs),
      m_pages{Page{{}, "admin.active_mutes", "block", &MuteStats::active},
              Page{MuteType::Chat, "admin.chat_mute", "speaker-notes-off", &MuteStats::chat},
              Page{MuteType::Mic, "admin.mic_mute", "mic-off", &MuteStats::mic},
              Page{MuteType::Camera, "admin.camera_mute", "videocam-off", &MuteStats::camera},
              Page{MuteType::Private, "admin.private_mute", "forum", &MuteStats::privateChat}}
{
    // The lists must exist before follow(), which may lead to read() and showMutes() at once.
    for (Page &page : m_pages) {
        page.rows = std::make_unique<CardList<MuteRecord>>(
            [this](const MuteRecord &mute) { return card(mute); },
            [this](const MuteRecord &mute, const QString &entry) { choose(mute, entry); });
    }
    follow();
    m_timer = needs.ui.clock.every(timeStep, [this] { followTime(); });
}

bool ActiveMutes::read(const QJsonValue &section)
{
    // If the section can't be read, the former mutes and counts stay.
    const auto mutes = readMuteRecords(m_needs.ui.texts, section);
    if (!mutes)
        return false;
    m_stats = readMuteStats(section["stats"].toObject());
    m_mutes = *mutes;
    dropEnded();
    showMutes();
    return true;
}

void ActiveMutes::dropEnded()
{
    const QDateTime now = m_needs.ui.clock.now();
    // A mute without a valid end stays in the list. One that ends exactly now is already over.
    m_mutes.removeIf([&now](const MuteRecord &mute) { return mute.expiresAt.isValid() && mute.expiresAt <= now; });
}

// The time left runs on, and a mute that is over goes.
void ActiveMutes::followTime()
{
    // A smaller size tells that something ended. The rows change at once, while the counts in the
    // titles come from the reply and follow after reload().
    const qsizetype before = m_mutes.size();
    dropEnded();
    if (m_mutes.size() < before) {
        showMutes();
        reload(); // the service counts them
    }
    for (const Page &page : m_pages)
        page.rows->showAnew();
}

void ActiveMutes::showMutes()
{
    for (const Page &page : m_pages) {
        QList<MuteRecord> shown = m_mutes;
        shown.removeIf([&](const MuteRecord &mute) { return page.type && mute.type != *page.type; });
        page.rows->show(shown);
    }
}

QVariantList ActiveMutes::pages()
{
    QVariantList pages;
    for (const Page &page : m_pages) {
        // The page for all kinds has no emoji. The number is taken from m_stats through the page's
        // member pointer, so 3 mutes of the chat give a title that ends in " (3)".
        const QString sign = page.type ? muteTypeEmoji(*page.type) + u' ' : QString();
        pages << QVariantMap{{"text", sign + m_needs.ui.text(page.text) + QString(" (%1)").arg(m_stats.*page.count)},
                             {"icon", ""},
                             {"emptyText", m_needs.ui.text("admin.no_mutes")},
                             {"rows", QVariant::fromValue<CardRows *>(page.rows.get())}};
    }
    return pages;
}

QVariantList ActiveMutes::counts() const
{
    QVariantList counts;
    for (const Page &page : m_pages) {
        counts << QVariantMap{
            {"icon", page.icon}, {"text", m_needs.ui.text(page.text)}, {"count", QString::number(m_stats.*page.count)}};
    }
    return counts;
}

CardContent ActiveMutes::card(const MuteRecord &mute) const
{
    const Ui &ui = m_needs.ui;
    const QColor color = muteTypeColor(mute.type);
    // With opens set, a click on the card calls choose() with an empty entry, which leads to the
    // sheet.
    CardContent card{.accent = color, .name = mute.displayName, .opens = true};
    card.addBadge(muteTypeText(ui.texts, mute.type), color);
    if (!mute.mutedBy.isEmpty())
        card.addFact("person", ui.text("admin.muted_by", {{"name", mute.mutedBy}}));
    const QDateTime createdAt = tryParseDateTime(mute.createdAt);
    card.addFact("schedule", createdAt.isValid() ? relativeTimeText(ui.clock, ui.texts, createdAt) : mute.createdAt);
    card.addFact("timer", restrictionRemainingText(ui.clock, ui.texts, mute.expiresAt));
    // The service writes this text when nobody gave a reason.
    if (mute.reason != "تم الإيقاف بواسطة المشرف")
        card.note = mute.reason;
    card.addEntry("edit", "edit", ui.text("admin.edit_mute_type"), 0x2196F3);
    card.addEntry("remove", "remove-circle-outline", ui.text("admin.remove_mute"), Theme::dangerColor());
    return card;
}

void ActiveMutes::choose(const MuteRecord &mute, const QString &entry)
{
    if (entry.isEmpty()) { // a click on the card itself
        m_flows.run(showMuteActionSheet(mute));
        return;
    }
    // Whatever isn't "edit" removes the mute, so a new entry in card() needs its own branch here.
    if (entry == "edit")
        m_needs.actions->updateMute(mute);
    else
        m_needs.actions->removeMute(mute);
}

// Takes the record by value, because m_mutes may be replaced while the sheet is open.
Task<> ActiveMutes::showMuteActionSheet(MuteRecord mute)
{
    CardContent who = card(mute);
    // Moves the entries out of the card, so that the sheet receives them separately and not twice.
    const QVariantList entries = std::exchange(who.entries, {});
    who.opens = false;
    const QVariantMap values{{"card", QVariant::fromValue(who)}, {"entries", entries}};
    const auto chosen = co_await m_needs.ui.dialogs.showAppDialog("RecordSheet", values);
    // Without a choice nothing happens. Otherwise the name, such as "edit", takes the same way as
    // an entry chosen on the card itself.
    if (chosen)
        choose(mute, chosen->toString());
}
