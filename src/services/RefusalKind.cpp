#include "RefusalKind.h"

#include <QRegularExpression>

static bool matches(const QString &text, const char *pattern)
{
    return text.contains(QRegularExpression(pattern, QRegularExpression::CaseInsensitiveOption));
}

bool isRefusalCode(const QString &text)
{
    static const QRegularExpression code("^[\\w.-]+$");
    return code.match(text).hasMatch();
}

static bool isSessionCode(const QString &code)
{
    static const QStringList codes{"no_google_id", "device_changed", "signin_required", "sign_in_required"};
    return codes.contains(code) ||
           matches(code, "^(invalid|expired|missing|no)_session(_token)?$|"
                         "^session(_token)?_(invalid|expired|ended|missing|required|not_found)$");
}

// A quiz has sessions, too, so the word alone says nothing.
static bool tellsOfEndedSession(const QString &words)
{
    return matches(words, "\\b(invalid|expired) session\\b|"
                          "^(your )?session (has |is |was )?(expired|ended|over|invalid|not valid|no longer valid)\\b|"
                          "\\b(sign|log) ?in again\\b|^please (sign|log) ?in\\b|\\bmust (sign|log) ?in\\b|"
                          "^(votre )?session (a |est )?(expir|termin|invalide)|reconnectez-vous|"
                          "انتهت (صلاحية )?(الجلسة|جلستك)|(الجلسة|جلستك) (منتهية|غير صالحة)|^جلسة (منتهية|غير صالحة)|"
                          "^يرجى تسجيل الدخول|يجب تسجيل الدخول|تسجيل الدخول (مرة أخرى|من جديد|مجددا)");
}

static Failure::Kind kindOf(const QString &code, const QString &words, int status)
{
    static const QStringList busy{"rate_limited", "rate_limit", "rate_limit_exceeded", "too_many_requests"};
    if (status >= 500)
        return failureKind(status, Failure::Server); // it failed while it worked, whatever it says of that
    if (isSessionCode(code) || (code.isEmpty() && tellsOfEndedSession(words)))
        return Failure::SessionEnded;
    if (busy.contains(code) || (code.isEmpty() && matches(words, "^too many requests\\b")))
        return Failure::RateLimited;
    if (code == "forbidden")
        return Failure::Forbidden;
    if (code == "not_found" || code == "endpoint_not_found")
        return Failure::NotFound;
    // With a reason of its own, a refusal is the same whether it comes with one of these or with 200.
    const bool hasReason = !code.isEmpty() || !words.isEmpty();
    return hasReason && (status == 403 || status == 404) ? Failure::Refused : failureKind(status, Failure::Refused);
}

std::optional<Failure> readRefusal(const QJsonObject &reply, int status)
{
    const QJsonValue error = reply["error"];
    const bool hasError = !error.isNull() && !error.isUndefined() && error != QJsonValue("");
    if (status == 200 && !hasError && reply["success"] != QJsonValue(false))
        return std::nullopt;
    QString code = error.toString().trimmed();
    const QString words = hasError ? code : reply["message"].toString().trimmed();
    code = isRefusalCode(code) ? code.toLower() : QString();
    if (code.startsWith("error.")) // the key of a text
        code.remove(0, 6);
    return Failure{.kind = kindOf(code, words, status), .status = status, .code = code, .message = words};
}
