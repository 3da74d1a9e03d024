// How somebody is connected: his account's name, country, address, and since when. For staff who may look it up.
#pragma once

#include "admin/ModerationCalls.h"
#include "ui/Ui.h"

// A part that the service doesn't know has a text that says so. Throws FailureError when one isn't a text.
struct ParticipantUserInfo {
    QString displayName, country, ipAddress, googleId, connectedSince;
};
ParticipantUserInfo readParticipantUserInfo(const Translations &texts, const QJsonObject &json);

// All of it in lines.
QString userInfoClipboardText(const Translations &texts, const ParticipantUserInfo &info);

// Asks the service and shows the answer. Who closes the dialog before it has come gives the question up.
Task<> fetchAndShowUserInfo(const Ui &ui, const ModerationCalls &calls, ModerationTarget target);
