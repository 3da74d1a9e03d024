// Requests to the service's web API, and what their replies mean.
//
//     const ApiReply reply = co_await m_api.postJson(m_api.addresses().buildApiUrl("get_rooms_list"), body);
//     if (reply.failure)
//         m_errorText = describeLoadError(*reply.failure);
//     else
//         read(reply.json);
#pragma once

#include "base/Clock.h"
#include "base/Failure.h"
#include "services/FileUpload.h"
#include "services/ServiceAddresses.h"
#include "services/ServiceTime.h"

#include <QJsonObject>

struct ApiReply {
    // What the service sent with status 200, else a map that tells what went wrong: `error`, `status_code`,
    // `message`, and the service's own `detail` and `expires_at` when it gave them.
    QJsonObject json;

    // What went wrong, by kind. Set whenever the service has refused, with whatever status, and when it didn't answer.
    std::optional<Failure> failure = {};

    // The service refused without a reason of its own: `message` is a standard English phrase that no user should read.
    bool hasStockMessage = false;

    // The service itself wrote the reply. Else a server between it and the program answered, or nobody did.
    bool isFromService = false;

    // The service did what it was asked: no error, and `success` is true.
    bool isSuccess() const { return !failure && json.value("success") == QJsonValue(true); }
};

class ServiceApi
{
public:
    // For each try. It counts anew whenever something has gone out or come in, as a photo may take minutes over a slow
    // connection.
    static constexpr Clock::Duration defaultLimit = std::chrono::seconds(30);
    static constexpr int defaultTries = 3;
    static constexpr int once = 1; // for what must not happen twice, or has no time for a second try

    ServiceApi(ServiceTime &clock, HttpClient &http, ServiceAddresses &addresses, QString appKey);

    ServiceAddresses &addresses() const { return m_addresses; }
    HttpHeaders defaultHeaders() const;

    // Never throw. Only a request without any reply is sent again.
    Task<ApiReply> postJson(QString address, QJsonObject body, Clock::Duration limit = defaultLimit,
                            int tries = defaultTries);
    Task<ApiReply> getJson(QString address, HttpHeaders extraHeaders = {}, Clock::Duration limit = defaultLimit,
                           int tries = defaultTries);

    // The same for any request that is answered in JSON.
    Task<ApiReply> ask(HttpRequest request, Clock::Duration limit = defaultLimit, int tries = defaultTries);

    // One try. Never throws; a file that isn't there is a `file_error`.
    Task<ApiReply> postMultipartFile(FileUpload upload);
    // The same with the reply as it came, for calls that don't answer in JSON. Throws FailureError when there was none.
    Task<HttpReply> sendFile(FileUpload upload);

    // One try, and the reply as it came. Throws FailureError when there was none.
    Task<HttpReply> sendOnce(HttpRequest request, Clock::Duration limit = defaultLimit);

    // This program's version, without the number of the build.
    static QString appVersion();

    // The name by which the service knows this program, on any desktop.
    static constexpr QLatin1String platform{"windows"};

    static ApiReply decodeApiResponse(const HttpReply &reply);

    // Told of each request that the service has refused because its session is over.
    std::function<void(const HttpRequest &request)> onSessionEnded = [](const HttpRequest &) {};

private:
    Task<HttpReply> sendWithRetry(HttpRequest request, Clock::Duration limit, int tries);
    Task<HttpRequest> fileRequest(FileUpload upload) const;

    ServiceTime &m_clock;
    HttpClient &m_http;
    ServiceAddresses &m_addresses;
    QString m_appKey;
};
