/*
 * A report is put together at once, then completed with details of the device and posted in the
 * background.
 */
#include "JoinTraceReports.h"

void JoinTraceReports::reportJoinTrace(const JoinTrace &trace)
{
    // The detail is cut to 1200 characters.
    QJsonObject report{
        {"phase", trace.phase},     {"room_number", trace.roomNumber},
        {"error_code", trace.code}, {"detail", trace.detail.left(1200)},
        {"success", trace.success}, {"app_version", ServiceApi::appVersion()},
    };
    if (!trace.sessionToken.isEmpty())
        report.insert("session_token", trace.sessionToken);
    m_reports.run(post(report));
}

// Takes the report by value, since the caller has returned before the device's details arrive.
Task<> JoinTraceReports::post(QJsonObject report)
{
    const QJsonObject device = deviceInfoToJson(co_await m_device.loadDeviceSummary());
    // Inserting an undefined value adds no key, so details that are missing stay out.
    for (const char *key : {"platform", "persistent_id", "app_uuid", "device_model", "device_brand", "os_version"})
        report.insert(QLatin1String(key), device.value(QLatin1String(key)));
    co_await m_api.postJson(m_api.addresses().fixedApiUrl("client/join_trace"), report, std::chrono::seconds(8));
}
