/*
 * Keeps one table of refusals and searches it in two ways: by the service's code, or by patterns
 * when a refusal has only words. The second way yields just a code, with which the first finds the
 * whole entry. The entries are static, so references to them stay valid while the program runs.
 */
#include "JoinErrorCodes.h"

#include <QRegularExpression>

using enum JoinErrorCode::Concerned;

static const QList<JoinErrorCode> &joinErrorCodes()
{
    static const QColor red = 0xD32F2F, deepOrange = 0xE64A19, orange = 0xF57C00, grey = 0x616161, blue = 0x1976D2;
    static const QColor themeAccent;
    constexpr bool sparesStaff = true;
    // The values follow the order of the fields in JoinErrorCode. Those left out at the end keep
    // their defaults, so "update_required" has the title "unable_to_enter".
    static const QList<JoinErrorCode> codes{
        {"reserved_registered_name", "W1106", Newcomers, "name_protected_title", "verified-user", red},
        {"reserved_master_name", "W1106", Newcomers, "name_reserved_master_title", "admin-panel-settings", deepOrange},
        {"reserved_name", "W1106", Newcomers, "name_reserved_title", "person-off", orange},
        {"name_requires_signin", "W1002", Newcomers, "name_requires_signin_title", "account-circle", themeAccent},
        {"name_in_use", "W1106", Nobody, "name_in_use_title", "person-off", orange},
        {"banned", "W1101", Present, "banned_title", "block", red, "\\bbanned\\b|محظور|حظر"},
        {"device_banned", "W1101", Present, "banned_title", "block", red},
        {"hardware_banned", "W1101", Present, "banned_title", "block", red},
        {"ip_banned", "W1102", Present, "banned_title", "block", red},
        // Whoever is inside may stay, also when his connection breaks.
        {"room_locked", "W1103", Newcomers, "room_locked_title", "lock", themeAccent, "room is locked|الغرفة مقفلة",
         sparesStaff},
        {"room_inactive", "W1104", Returning, "room_inactive_title", "power-off", grey, "الغرفة غير مفعلة"},
        {"room_expired", "W1104", Returning, "room_expired_title", "timer-off", orange, "انتهاء اشتراك الغرفة"},
        {"room_full", "W1105", Nobody, "room_full_title", "people", blue,
         "room is full|الغرفة ممتلئة|بلغت الغرفة الحد الأقصى", sparesStaff},
        {"no_google_id", "W1107", Returning, "please_sign_in", "login", orange},
        {"invalid_session", "W1107", Returning, "please_sign_in", "login", orange},
        {"device_changed", "W1107", Returning, "please_sign_in", "login", orange},
        {"rate_limited", "W1108", Everybody, "rate_limited_title", "schedule", orange},
        {"update_required", "W1109", Newcomers},
    };
    return codes;
}

const JoinErrorCode &joinErrorCode(const QString &code)
{
    static const JoinErrorCode unknown;
    static const JoinErrorCode unknownBan{{}, "W1002", Present, "banned_title", "block", 0xD32F2F};
    for (const JoinErrorCode &each : joinErrorCodes()) {
        if (each.code == code)
            return each;
    }
    // An unlisted code that contains "banned" still counts as a ban and concerns those present.
    // Both fallbacks have an empty `code`, so the result doesn't show which code was asked for.
    return code.contains("banned") ? unknownBan : unknown;
}

QString joinErrorCodeIn(const QString &message)
{
    static const QRegularExpression name("\\bname|اسم|\\bnom\\b", QRegularExpression::CaseInsensitiveOption);
    // This has to come before the table: "This name is banned" would otherwise match the pattern
    // of "banned" and be taken for a ban of the user.
    if (message.contains(name)) // another one may do
        return {};
    for (const JoinErrorCode &each : joinErrorCodes()) {
        const QRegularExpression words(each.words, QRegularExpression::CaseInsensitiveOption);
        // An empty pattern matches any message, so entries without words must be skipped.
        if (!each.words.isEmpty() && message.contains(words))
            return each.code;
    }
    return {};
}
