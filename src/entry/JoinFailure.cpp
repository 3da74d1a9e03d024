/*
 * Builds the title, subtitle, icon and colour of the dialog for a failed join. The failure's code
 * selects an entry, and the entry decides between two ways: a ban description put together from
 * the service's notes, or a translated subtitle with the message or detail as substitutes. Both
 * put the remaining time last.
 */
#include "JoinFailure.h"

#include "base/JoinErrorCodes.h"

#include <QRegularExpression>

namespace {

bool tellsRemainingTime(const QString &line)
{
    // Matches only at the start of a line: "Time remaining: 5 min" counts, "5 min remaining"
    // doesn't.
    static const QRegularExpression beginning(
        "^((الوقت |المدة )?(ال)?متبقي|(time )?remaining\\b|(temps|durée) restant|(il )?reste\\b)",
        QRegularExpression::CaseInsensitiveOption);
    return line.contains(beginning);
}

// The remaining time in the service's notes may be old, so it is replaced by what this program counts.
QString banDescription(const JoinFailure &failure, const Clock &clock, const Translations &texts)
{
    QStringList reasons;
    // The program's own count wins. Only when it is empty does the first such line of the notes
    // take its place.
    QString remaining = restrictionRemainingText(clock, texts, failure.restrictionEndsAt);
    for (const QString &each : failure.detail.split(u'\n', Qt::SkipEmptyParts)) {
        const QString line = each.trimmed();
        if (!tellsRemainingTime(line))
            reasons << line;
        else if (remaining.isEmpty())
            remaining = line;
    }
    // SkipEmptyParts keeps lines of mere spaces, which trimming has made empty.
    reasons.removeAll(QString());
    if (reasons.isEmpty())
        reasons << texts.text("rooms.banned_subtitle");
    if (!remaining.isEmpty())
        reasons << remaining;
    return reasons.join(u'\n');
}

} // namespace

JoinErrorNotice joinErrorPresentation(const JoinFailure &failure, const Clock &clock, const Translations &texts)
{
    const JoinErrorCode &reason = joinErrorCode(failure.code);
    JoinErrorNotice notice{texts.text("rooms." + reason.title), {}, reason.icon, reason.color};
    if (reason.concerned == JoinErrorCode::Present) {
        notice.subtitle = banDescription(failure, clock, texts);
        return notice;
    }
    // A title of "room_full_title" leads to the key "rooms.room_full_subtitle".
    const QString subtitle = "rooms." + QString(reason.title).remove("_title") + "_subtitle";
    notice.subtitle = texts.has(subtitle) ? texts.text(subtitle) : failure.message;
    // For a locked room the detail replaces even a translated subtitle; for other codes only a
    // missing one.
    if (!failure.detail.isEmpty() && (reason.code == "room_locked" || !texts.has(subtitle)))
        notice.subtitle = failure.detail;
    if (const QString remaining = restrictionRemainingText(clock, texts, failure.restrictionEndsAt);
        !remaining.isEmpty())
        notice.subtitle += (notice.subtitle.isEmpty() ? "" : "\n") + remaining;
    return notice;
}
