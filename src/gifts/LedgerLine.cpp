/*
 * Turns ledger entries into rows ready for display, one function for each of the three logs:
 * gifts, pending earnings and redemptions. Each of them first calls lineOf() for what the rows
 * share, such as accent, icon, date and time, and then fills in or replaces the rest. Titles of
 * gifts name the other person, taken from the entry's own fields or else from its notes. Times
 * pass through parseLedgerTime(), so rows show them in local time.
 */
#include "LedgerLine.h"

#include "Gift.h"
#include "GiftNumbers.h"
#include "base/Times.h"

#include <QRegularExpression>

namespace {

const QColor earned(0x43A047);
const QColor spent(0xEF5350);
const QColor giftColor(0xEC4899);   // of large gifts, and of earnings that became coins
const QColor pointsColor(0x7C3AED); // of small gifts, and of earnings that became points

QString typeLabel(const Translations &texts, const QString &type)
{
    static const QHash<QString, QString> keys{
        {"gift_send", "ledger_send"},          {"gift_receive", "ledger_receive"},
        {"admin_topup", "ledger_topup"},       {"admin_deduct", "ledger_deduct"},
        {"redeem_gift", "ledger_redeem_gift"}, {"redeem_app", "ledger_redeem_points"},
    };
    const QString key = keys.value(type);
    // A type that isn't in the table is shown as the service wrote it, so a new kind of entry
    // still gets a title.
    return key.isEmpty() ? type : texts.text("gifts.showcase." + key);
}

// Finds one of the two names in a note such as "Gift: Layla → Omar".
QString nameFromNotes(const QString &notes, bool isRecipient)
{
    // Notes come with either arrow. In "Gift: Layla -> Omar" the split gives "Gift: Layla " and "
    // Omar"; the sender is what follows the last colon of the first part. Without an arrow there
    // are no two names to tell apart, and the result is empty.
    const QString arrow = notes.contains(u'→') ? "→" : "->";
    const QStringList parts = notes.split(arrow);
    if (parts.size() < 2)
        return {};
    return isRecipient ? parts.last().trimmed() : parts.first().section(u':', -1).trimmed();
}

QString otherPerson(const LedgerEntry &entry)
{
    const bool isSent = entry.type == "gift_send";
    const std::optional<QString> &name = isSent ? entry.receiverDisplayName : entry.senderDisplayName;
    // The notes are only searched when the field is missing. A field that is present but blank
    // gives an empty name, and the callers choose their own replacement for it.
    return name ? name->trimmed() : nameFromNotes(entry.notes, isSent);
}

QString personLine(const Translations &texts, const LedgerEntry &entry, const QString &name)
{
    const char *key =
        entry.type == "gift_send" ? "gifts.showcase.gift_log_to_recipient" : "gifts.showcase.gift_log_from_sender";
    return texts.text(key, {{"name", name}});
}

QString timeOf(const Translations &texts, const QDateTime &time)
{
    return time.isValid() ? writtenTime(texts, time.toMSecsSinceEpoch()) : QString();
}

LedgerLine lineOf(const Translations &texts, const LedgerEntry &entry)
{
    const bool isReceived = entry.type == "gift_receive";
    const bool isGift = isReceived || entry.type == "gift_send";
    // Only gifts can be large, so an animation size on another entry changes neither its icon nor
    // its accent. The sign of the amount decides the accent just for entries that aren't gifts.
    const bool isLarge = isGift && isLargeGiftSize(entry.animationSize);
    const QDateTime time = parseLedgerTime(entry.createdAt);
    return {.isGift = isGift,
            .isLarge = isLarge,
            .isReceived = isReceived,
            .thumbnail = entry.thumbUrl,
            .icon = isLarge ? "auto-awesome" : "card-giftcard",
            .accent = isLarge            ? giftColor
                      : isGift           ? pointsColor
                      : entry.amount < 0 ? spent
                                         : earned,
            .date = writtenDate(texts, time.date()),
            .time = timeOf(texts, time)};
}

} // namespace

QDateTime parseLedgerTime(const QString &text)
{
    static const QRegularExpression zone("(Z|[+-]\\d{2}:\\d{2})$");
    QDateTime time = tryParseDateTime(text);
    // A text without a zone gets UTC as its zone while its figures stay as they are; only the
    // conversion below moves them. "10:00" without a zone thus becomes 13:00 on a computer at
    // UTC+3, whereas "10:00+03:00" already names its moment and mustn't be relabelled.
    if (!text.trimmed().contains(zone))
        time.setTimeSpec(Qt::UTC);
    return time.toLocalTime();
}

LedgerLine giftLogLine(const Translations &texts, const LedgerEntry &entry)
{
    LedgerLine line = lineOf(texts, entry);
    const QString name = line.isGift ? otherPerson(entry) : QString();
    // A gift whose other person is unknown falls back to the label of its type, unlike in
    // pendingLine(), which names an anonymous person.
    line.title = name.isEmpty() ? typeLabel(texts, entry.type) : personLine(texts, entry, name);
    // The notes of a gift are left out here, as they may be just the source of the name in the
    // title.
    line.details = line.isGift ? QString() : entry.notes;
    // Only the plus is added here, also for an amount of 0, which counts as earned in the colour
    // below, too.
    line.amount = (entry.amount < 0 ? "" : "+") + formatCompactCount(entry.amount);
    line.amountColor = entry.amount < 0 ? spent : earned;
    return line;
}

LedgerLine pendingLine(const Translations &texts, const LedgerEntry &entry)
{
    LedgerLine line = lineOf(texts, entry);
    const QString name = otherPerson(entry);
    line.title = personLine(texts, entry, name.isEmpty() ? texts.text("common.anonymous") : name);
    const QDateTime free = parseLedgerTime(entry.freezeUntil); // written short, as it stands within a sentence
    // Without a readable end of the waiting time, the notice only gives the general label and no
    // date.
    line.notice = free.isValid() ? texts.text("gifts.showcase.redeem_available_at_datetime",
                                              {{"date", free.toString("d/M/yyyy")}, {"time", timeOf(texts, free)}})
                                 : texts.text("gifts.showcase.redeem_available_label");
    // The service may leave out the net amount, which is then 0.
    line.amount = u'+' + formatGroupedNumber(entry.netAmount < 1 ? entry.amount : entry.netAmount);
    line.amountColor = earned;
    return line;
}

LedgerLine redemptionLine(const Translations &texts, const LedgerEntry &entry)
{
    const auto text = [&](const char *key, qint64 count) {
        const QString number = formatGroupedNumber(count);
        return texts.text(QString("gifts.showcase.") + key,
                          {{"count", count}, {"credits", number}, {"points", number}});
    };
    // Every type but "redeem_app" is treated as a redemption for coins, so callers should pass
    // only entries for which isRedemption() holds.
    const bool isPoints = entry.type == "redeem_app";
    // The absolute value is needed because a deduction may be negative: an amount of -200 without
    // `creditsConverted` reads as 200 converted.
    const qint64 converted = entry.creditsConverted.value_or(std::abs(entry.amount));
    const qint64 received = isPoints ? entry.pointsReceived : entry.creditsReceived.value_or(std::abs(entry.netAmount));
    LedgerLine line = lineOf(texts, entry);
    // lineOf() has copied the entry's thumbnail. It must be emptied, as a row shows its icon only
    // without one.
    line.thumbnail.clear();
    line.icon = isPoints ? "stars" : "card-giftcard";
    line.accent = isPoints ? pointsColor : giftColor;
    line.title = typeLabel(texts, entry.type);
    line.details = text(isPoints ? "redemption_log_points_added" : "redemption_log_credits_added", received) + u'\n' +
                   text("redemption_log_credits_converted", converted);
    line.amount = u'+' + formatGroupedNumber(received);
    line.amountColor = line.accent;
    line.unit = text(isPoints ? "redemption_points_unit" : "redemption_credits_unit", received);
    return line;
}
