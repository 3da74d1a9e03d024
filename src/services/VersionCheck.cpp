#include "VersionCheck.h"

#include "base/JsonRecord.h"

static VersionCheckResult readResult(const JsonRecord &reply, const QString &installed, const QString &downloadPage)
{
    const QString updateUrl = reply.text("update_url").trimmed();
    return {
        .updateRequired = reply.value("update_required") == QJsonValue(true),
        .minVersion = reply.text("min_version", installed),
        .currentVersion = installed,
        .updateUrl = updateUrl.isEmpty() ? downloadPage : updateUrl,
        .updateMessage = reply.text("update_message"),
    };
}

Task<VersionCheckResult> checkAppVersion(ServiceApi &api)
{
    const QString installed = ServiceApi::appVersion();
    const QJsonObject question{{"app_version", installed}, {"platform", ServiceApi::platform}};
    const ApiReply reply =
        co_await api.postJson(api.addresses().fixedApiUrl("check_version"), question, std::chrono::seconds(8));

    VersionCheckResult result{.minVersion = installed, .currentVersion = installed};
    try {
        if (!reply.failure)
            result = readResult(JsonRecord(reply.json), installed, api.addresses().downloadPage());
    } catch (const FailureError &) {
        result = {}; // Agreed: both versions are "1.0.0" then. Nobody sees them, as no update is required.
    }
    co_return result;
}
