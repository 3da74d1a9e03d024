#include "JoinFailure.h"

#include <QRegularExpression>

namespace {

const QColor red = "#D32F2F", deepOrange = "#E64A19", orange = "#F57C00", grey = "#616161", blue = "#1976D2";
const QColor themeAccent;

struct Row {
    QStringList codes;
    QString title; // the key of a text below "rooms.", like the next one
    QString subtitle;
    QString icon;
    QColor accentColor;
};

const QList<Row> &rows()
{
    static const QList<Row> rows = {
        {{"reserved_registered_name"}, "name_protected_title", "name_protected_subtitle", "verified-user", red},
        {{"reserved_master_name"},
         "name_reserved_master_title",
         "name_reserved_master_subtitle",
         "admin-panel-settings",
         deepOrange},
        {{"reserved_name"}, "name_reserved_title", "name_reserved_subtitle", "person-off", orange},
        {{"name_in_use"}, "name_in_use_title", "name_in_use_subtitle", "person-off", orange},
        {{"name_requires_signin"},
         "name_requires_signin_title",
         "name_requires_signin_subtitle",
         "account-circle",
         themeAccent},
        {{"room_locked"}, "room_locked_title", "room_locked_subtitle", "lock", themeAccent},
        {{"room_inactive"}, "room_inactive_title", "room_inactive_subtitle", "power-off", grey},
        {{"room_expired"}, "room_expired_title", "room_expired_subtitle", "timer-off", orange},
        {{"room_full"}, "room_full_title", "room_full_subtitle", "people", blue},
        {{"no_google_id", "invalid_session", "device_changed"},
         "please_sign_in",
         "please_sign_in_subtitle",
         "login",
         orange},
        {{"rate_limited"}, "rate_limited_title", "rate_limited_subtitle", "schedule", orange},
    };
    return rows;
}

const Row *findRow(const QString &code)
{
    for (const Row &row : rows()) {
        if (row.codes.contains(code))
            return &row;
    }
    return nullptr;
}

bool tellsRemainingTime(const QString &line)
{
    static const QRegularExpression beginning(
        "^((الوقت |المدة )?(ال)?متبقي|(time )?remaining\\b|(temps|durée) restant|(il )?reste\\b)",
        QRegularExpression::CaseInsensitiveOption);
    return line.contains(beginning);
}

// The remaining time in the service's notes may be old, so it is replaced by what this program counts.
QString banDescription(const JoinFailure &failure, const Clock &clock, const Translations &texts)
{
    QStringList reasons;
    QString remaining = restrictionRemainingText(clock, texts, failure.restrictionEndsAt);
    for (const QString &each : failure.detail.split(u'\n', Qt::SkipEmptyParts)) {
        const QString line = each.trimmed();
        if (!tellsRemainingTime(line))
            reasons << line;
        else if (remaining.isEmpty())
            remaining = line;
    }
    reasons.removeAll(QString());
    if (reasons.isEmpty())
        reasons << texts.text("rooms.banned_subtitle");
    if (!remaining.isEmpty())
        reasons << remaining;
    return reasons.join(u'\n');
}

} // namespace

bool isBanFailure(const JoinFailure &failure)
{
    return failure.code.contains("banned"); // "banned", "device_banned" ..
}

JoinErrorNotice joinErrorPresentation(const JoinFailure &failure, const Clock &clock, const Translations &texts)
{
    if (isBanFailure(failure))
        return {texts.text("rooms.banned_title"), banDescription(failure, clock, texts), "block", red};

    JoinErrorNotice notice{texts.text("rooms.unable_to_enter"),
                           failure.detail.isEmpty() ? failure.message : failure.detail, "error-outline", "#EF5350"};
    if (const Row *row = findRow(failure.code)) {
        const bool hasOwnWords = row->codes.contains("room_locked") && !failure.detail.isEmpty();
        notice = {texts.text("rooms." + row->title),
                  hasOwnWords ? failure.detail : texts.text("rooms." + row->subtitle), row->icon, row->accentColor};
    }
    if (const QString remaining = restrictionRemainingText(clock, texts, failure.restrictionEndsAt);
        !remaining.isEmpty())
        notice.subtitle += (notice.subtitle.isEmpty() ? "" : "\n") + remaining;
    return notice;
}
