#pragma once

#include "services/JoinTraces.h"
#include "services/ServiceApi.h"
#include "services/ThisDevice.h"

// Sends each report at once. One that can't be sent is lost.
class JoinTraceReports : public JoinTraces
{
public:
    JoinTraceReports(ServiceApi &api, ThisDevice &device) : m_api(api), m_device(device) {}

    void reportJoinTrace(const JoinTrace &trace) override;

private:
    Task<> post(QJsonObject report);

    ServiceApi &m_api;
    ThisDevice &m_device;
    Scope m_reports;
};
