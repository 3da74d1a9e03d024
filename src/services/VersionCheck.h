// Whether the service still serves this version of the program.
#pragma once

#include "services/ServiceApi.h"

struct VersionCheckResult {
    bool updateRequired = false;
    QString minVersion = "1.0.0";
    QString currentVersion = "1.0.0";
    QString updateUrl = {};
    QString updateMessage = {};
};

// Never throws: when the service can't be asked, no update is required.
Task<VersionCheckResult> checkAppVersion(ServiceApi &api);
