// Shows the staff how somebody is connected: the name of his account, country, address, and since when.
#pragma once

#include "admin/ModerationCalls.h"
#include "ui/Ui.h"

// What the service doesn't know is replaced by a text that says so. Throws FailureError when a value is no text.
struct ParticipantUserInfo {
    QString displayName, country, ipAddress, googleId, connectedSince;
};
ParticipantUserInfo readParticipantUserInfo(const Translations &texts, const QJsonObject &json);

// All values as lines of text.
QString userInfoClipboardText(const Translations &texts, const ParticipantUserInfo &info);

// Asks the service and shows the answer in a dialog. Closing the dialog cancels the request.
Task<> fetchAndShowUserInfo(const Ui &ui, const ModerationCalls &calls, ModerationTarget target);
