#include "JoinTraceReports.h"

void JoinTraceReports::reportJoinTrace(const QString &code, const QString &phase, qint64 roomNumber, bool success,
                                       const QString &detail, const QString &sessionToken)
{
    QJsonObject trace{
        {"phase", phase},     {"room_number", roomNumber},
        {"error_code", code}, {"detail", detail.left(1200)},
        {"success", success}, {"app_version", ServiceApi::appVersion()},
    };
    if (!sessionToken.isEmpty())
        trace.insert("session_token", sessionToken);
    m_reports.run(postJoinTrace(trace));
}

Task<> JoinTraceReports::postJoinTrace(QJsonObject trace)
{
    const QJsonObject device = deviceInfoToJson(co_await m_device.loadDeviceSummary());
    for (const char *key : {"platform", "persistent_id", "app_uuid", "device_model", "device_brand", "os_version"})
        trace.insert(QLatin1String(key), device.value(QLatin1String(key)));
    co_await m_api.postJson(m_api.addresses().fixedApiUrl("client/join_trace"), trace, std::chrono::seconds(8));
}
