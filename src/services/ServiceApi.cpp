#include "ServiceApi.h"

#include "base/Json.h"
#include "platform/PatientRequest.h"
#include "services/RefusalKind.h"

#include <QCoreApplication>

namespace {

ApiReply errorReply(const QString &error, int status, const QString &message)
{
    const Failure::Kind kind = failureKind(status, Failure::Unreadable);
    return {
        .json = {{"error", error}, {"status_code", status}, {"message", message}},
        .failure = Failure{.kind = kind, .status = status, .code = error, .message = message},
    };
}

QString defaultMessage(int status, const QString &error)
{
    switch (status) {
    case 401:
        return "Session expired";
    case 403:
        return "Not authorized";
    case 409:
        return "Conflict";
    case 429:
        return "Too many requests";
    default:
        return error.isEmpty() ? "Server error" : error;
    }
}

bool isTextOrAbsent(const QJsonValue &value)
{
    return value.isString() || value.isNull() || value.isUndefined();
}

ApiReply refusal(const QJsonObject &reply, int status)
{
    for (const char *key : {"message", "error", "detail"}) {
        if (!isTextOrAbsent(reply.value(QLatin1String(key))))
            return errorReply("parse_error", status, "Response parse error");
    }
    const QString error = reply.value("error").toString();
    const QString message = reply.value("message").toString();
    ApiReply result = errorReply(error.isEmpty() ? "http_error" : error, status,
                                 message.isEmpty() ? defaultMessage(status, error) : message);
    result.failure = readRefusal(reply, status);
    result.hasStockMessage = message.isEmpty();
    result.isFromService = true;
    if (const QString detail = reply.value("detail").toString(); !detail.isEmpty())
        result.json.insert("detail", detail);
    const QJsonValue expiry = reply.value("expires_at"); // a text or a number
    const bool isEmpty = isTextOrAbsent(expiry) && expiry.toString().trimmed().isEmpty();
    if (!isEmpty)
        result.json.insert("expires_at", expiry);
    return result;
}

// The reply when a proxy or a login page answered in place of the service. It says nothing about a login, a right or a
// record.
ApiReply foreignReply(int status, const QString &message)
{
    const bool isAboutServer = status >= 500 || status == 429; // and says nothing about the user
    const QString error = status == 404                    ? "endpoint_not_found"
                          : status == 502 || status == 503 ? "server_unavailable"
                                                           : "parse_error";
    ApiReply reply = errorReply(error, status, message);
    if (status >= 400 && !isAboutServer)
        reply.failure->kind = Failure::Unavailable;
    return reply;
}

ApiReply withoutReply(const Failure &failure)
{
    const char *error = failure.kind == Failure::FileNotFound ? "file_error" : "network_error";
    return {.json = {{"error", error}, {"message", failure.message}}, .failure = failure};
}

} // namespace

ServiceApi::ServiceApi(ServiceTime &clock, HttpClient &http, ServiceAddresses &addresses, QString appKey)
    : m_clock(clock), m_http(http), m_addresses(addresses), m_appKey(std::move(appKey))
{}

HttpHeaders ServiceApi::defaultHeaders() const
{
    return {{"Content-Type", "application/json; charset=utf-8"}, {"X-App-Key", m_appKey.toUtf8()}};
}

Task<ApiReply> ServiceApi::postJson(QString address, QJsonObject body, Clock::Duration limit, int tries)
{
    HttpRequest post{.method = "POST", .address = QUrl(address), .headers = defaultHeaders(), .body = encodeJson(body)};
    post.headers.set("Accept", "application/json");
    return ask(std::move(post), limit, tries);
}

Task<ApiReply> ServiceApi::getJson(QString address, HttpHeaders extraHeaders, Clock::Duration limit, int tries)
{
    HttpRequest get{.address = QUrl(address), .headers = defaultHeaders()};
    get.headers.set("Accept", "application/json");
    get.headers.set(extraHeaders);
    return ask(std::move(get), limit, tries);
}

Task<ApiReply> ServiceApi::ask(HttpRequest request, Clock::Duration limit, int tries)
{
    const Clock::Duration askedAt = m_clock.elapsed();
    try {
        const HttpReply reply = co_await sendWithRetry(request, limit, tries);
        const ApiReply answer = decodeApiResponse(reply);
        if (answer.isFromService)
            m_clock.take(reply.headers.value("Date"), askedAt);
        if (answer.isFromService && answer.failure && answer.failure->kind == Failure::SessionEnded)
            onSessionEnded(request);
        co_return answer;
    } catch (const FailureError &error) {
        co_return withoutReply(error.failure);
    }
}

Task<ApiReply> ServiceApi::postMultipartFile(FileUpload upload)
{
    const Clock::Duration limit = upload.limit;
    try {
        HttpRequest request = co_await fileRequest(std::move(upload));
        co_return co_await ask(std::move(request), limit, once);
    } catch (const FailureError &error) {
        co_return withoutReply(error.failure);
    }
}

Task<HttpReply> ServiceApi::sendFile(FileUpload upload)
{
    const Clock::Duration limit = upload.limit;
    HttpRequest request = co_await fileRequest(std::move(upload));
    co_return co_await sendOnce(std::move(request), limit);
}

Task<HttpRequest> ServiceApi::fileRequest(FileUpload upload) const
{
    const bool withAppKey = upload.withAppKey;
    HttpRequest request = co_await formRequest(std::move(upload));
    if (withAppKey)
        request.headers.set("X-App-Key", m_appKey.toUtf8());
    co_return request;
}

Task<HttpReply> ServiceApi::sendWithRetry(HttpRequest request, Clock::Duration limit, int tries)
{
    for (int attempt = 1;; ++attempt) {
        try {
            co_return co_await sendOnce(request, limit);
        } catch (const FailureError &) {
            if (attempt >= tries)
                throw;
        }
        co_await m_clock.sleep(std::chrono::seconds(attempt));
    }
}

Task<HttpReply> ServiceApi::sendOnce(HttpRequest request, Clock::Duration limit)
{
    auto reply = co_await sendPatiently(m_clock, m_http, std::move(request), limit);
    if (!reply)
        throw FailureError({.kind = Failure::TimedOut, .message = "the connection timed out"});
    co_return std::move(*reply);
}

QString ServiceApi::appVersion()
{
    const QString version = QCoreApplication::applicationVersion().section(u'+', 0, 0);
    return version.isEmpty() ? "1.0.0" : version;
}

ApiReply ServiceApi::decodeApiResponse(const HttpReply &reply)
{
    const QString text = QString::fromUtf8(reply.body);
    const bool isJson =
        reply.headers.value("content-type").toLower().contains("application/json") || text.trimmed().startsWith(u'{');
    if (text.isEmpty() || !isJson)
        return foreignReply(reply.status, text.isEmpty() ? "Empty response" : "A page: " + text.left(120));

    // Decoded from the text, which replaces broken letters. In the bytes, one name that was cut within a letter would
    // make the whole list unreadable.
    const QJsonValue json = decodeJson(text.toUtf8());
    if (!json.isObject())
        return errorReply("parse_error", reply.status, "Response parse error");
    if (reply.status != 200)
        return refusal(json.toObject(), reply.status);

    return {.json = json.toObject(), .failure = readRefusal(json.toObject(), 200), .isFromService = true};
}
