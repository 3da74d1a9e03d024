#include "JoinFailure.h"

#include "base/JoinErrorCodes.h"

#include <QRegularExpression>

namespace {

const QColor red = "#D32F2F", deepOrange = "#E64A19", orange = "#F57C00", grey = "#616161", blue = "#1976D2";
const QColor themeAccent;

struct Row {
    QStringList codes;
    QString words; // a pattern that recognises the failure in a text without a code
    QString title; // the key of a text below "rooms.", like the next one
    QString subtitle;
    QString icon;
    QColor accentColor;
};

const QList<Row> &rows()
{
    static const QList<Row> rows = {
        {{"reserved_registered_name"}, {}, "name_protected_title", "name_protected_subtitle", "verified-user", red},
        {{"reserved_master_name"},
         {},
         "name_reserved_master_title",
         "name_reserved_master_subtitle",
         "admin-panel-settings",
         deepOrange},
        {{"reserved_name"}, {}, "name_reserved_title", "name_reserved_subtitle", "person-off", orange},
        {{"name_in_use"}, {}, "name_in_use_title", "name_in_use_subtitle", "person-off", orange},
        {{"name_requires_signin"},
         {},
         "name_requires_signin_title",
         "name_requires_signin_subtitle",
         "account-circle",
         themeAccent},
        {{"room_locked"}, "\\blocked\\b|مقفلة", "room_locked_title", "room_locked_subtitle", "lock", themeAccent},
        {{"room_inactive"}, "غير مفعلة", "room_inactive_title", "room_inactive_subtitle", "power-off", grey},
        {{"room_expired"}, "انتهاء اشتراك", "room_expired_title", "room_expired_subtitle", "timer-off", orange},
        {{"room_full"}, "الحد الأقصى", "room_full_title", "room_full_subtitle", "people", blue},
        {{"no_google_id", "invalid_session", "device_changed"},
         {},
         "please_sign_in",
         "please_sign_in_subtitle",
         "login",
         orange},
        {{"rate_limited"}, {}, "rate_limited_title", "rate_limited_subtitle", "schedule", orange},
    };
    return rows;
}

const Row *findRow(const JoinFailure &failure)
{
    const QString code = knownJoinErrorCode(failure);
    for (const Row &row : rows()) {
        if (row.codes.contains(code))
            return &row;
    }
    const QString text = failure.message + u'\n' + failure.detail;
    for (const Row &row : rows()) {
        if (!row.words.isEmpty() &&
            QRegularExpression(row.words, QRegularExpression::CaseInsensitiveOption).match(text).hasMatch())
            return &row;
    }
    return nullptr;
}

bool mentionsRemainingTime(const QString &line)
{
    const QString lowerCased = line.toLower();
    return line.contains("متبقي") || lowerCased.contains("remaining") || lowerCased.contains("reste");
}

// The remaining time in the service's notes may be old, so it is replaced by what this program counts.
QString banDescription(const JoinFailure &failure, const Clock &clock, const Translations &texts)
{
    QStringList reasons;
    QString remaining = restrictionRemainingText(clock, texts, failure.restrictionEndsAt);
    for (const QString &line : failure.extraLines.split(u'\n', Qt::SkipEmptyParts)) {
        if (!mentionsRemainingTime(line))
            reasons << line.trimmed();
        else if (remaining.isEmpty())
            remaining = line.trimmed();
    }
    reasons.removeAll(QString());
    if (reasons.isEmpty())
        reasons << texts.text("rooms.banned_subtitle");
    if (!remaining.isEmpty())
        reasons << remaining;
    return reasons.join(u'\n');
}

// The service's own text, for failures for which the program has none. It is left out when it is only the key of a
// text.
QString friendlyJoinErrorText(const JoinFailure &failure)
{
    for (const QString &text : {failure.extraLines, failure.detail, failure.message.trimmed()}) {
        if (!text.isEmpty())
            return text.startsWith("rooms.") || text.startsWith("error.") ? QString() : text;
    }
    return {};
}

} // namespace

QString normalizeErrorCode(const QString &code)
{
    const QString normalized = code.trimmed().toLower();
    return normalized.startsWith("error.") ? normalized.mid(6) : normalized;
}

JoinFailure parseJoinFailure(const QString &text)
{
    static const QRegularExpression withCode("^([a-z][a-z0-9_]*)\\s*:\\s*(.*)$",
                                             QRegularExpression::CaseInsensitiveOption);
    const QString trimmed = text.trimmed();
    const qsizetype lineEnd = trimmed.indexOf(u'\n');
    const QString firstLine = trimmed.left(lineEnd < 0 ? trimmed.size() : lineEnd).trimmed();

    JoinFailure failure;
    failure.message = text;
    if (lineEnd >= 0)
        failure.extraLines = trimmed.mid(lineEnd).trimmed();
    if (const auto match = withCode.match(firstLine); match.hasMatch()) {
        failure.code = normalizeErrorCode(match.captured(1));
        failure.detail = match.captured(2).trimmed();
    } else if (const QString code = normalizeErrorCode(firstLine); knownJoinErrorCodes().contains(code)) {
        failure.code = code;
    }
    return failure;
}

QString knownJoinErrorCode(const JoinFailure &failure)
{
    if (const QString code = normalizeErrorCode(failure.code); !code.isEmpty())
        return code;
    const QString message = failure.message.toLower();
    for (const QString &code : knownJoinErrorCodes()) {
        if (message.contains(code))
            return code;
    }
    return {};
}

bool isBanText(const QString &text)
{
    return text.contains("banned", Qt::CaseInsensitive) || text.contains("محظور") || text.contains("حظر");
}

bool isBanFailure(const JoinFailure &failure)
{
    return isBanText(failure.code) || isBanText(failure.detail) || isBanText(failure.message);
}

JoinErrorNotice joinErrorPresentation(const JoinFailure &failure, const Clock &clock, const Translations &texts)
{
    if (isBanFailure(failure))
        return {texts.text("rooms.banned_title"), banDescription(failure, clock, texts), "block", red};

    JoinErrorNotice notice{texts.text("rooms.unable_to_enter"), friendlyJoinErrorText(failure), "error-outline",
                           "#EF5350"};
    if (const Row *row = findRow(failure)) {
        const bool hasOwnWords = row->codes.contains("room_locked") && !failure.extraLines.isEmpty();
        notice = {texts.text("rooms." + row->title),
                  hasOwnWords ? failure.extraLines : texts.text("rooms." + row->subtitle), row->icon, row->accentColor};
    }
    if (const QString remaining = restrictionRemainingText(clock, texts, failure.restrictionEndsAt);
        !remaining.isEmpty())
        notice.subtitle += (notice.subtitle.isEmpty() ? "" : "\n") + remaining;
    return notice;
}
