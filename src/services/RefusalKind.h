// What a refusal of the service is about, however it was written.
//
// The service's code decides, whatever status came with it, then the status. Only a refusal without a code is recognised
// by its words, and never by what people have written, such as a room's lock message (`detail`).
#pragma once

#include "base/Failure.h"

#include <QJsonObject>

// Whether it is a code such as "room_full" and not a sentence for the user.
bool isRefusalCode(const QString &text);

// Nothing when the service hasn't refused. The result's `code` is in lower case, and empty when the service sent none.
std::optional<Failure> readRefusal(const QJsonObject &reply, int status);
