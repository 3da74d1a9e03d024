// What the user reads when the service has refused something.
#pragma once

#include "services/ServiceApi.h"

class Translations;

// The user has to sign in again.
bool isSessionOver(const ApiReply &reply);

// Refused before the service looked at what it was asked, as he must sign in again or has asked too much. That tells
// nothing of an earlier try whose answer was lost.
bool isTurnedAway(const ApiReply &reply);

// The service's own words where it has some for people, which its codes are not. Else what a refusal of this kind is called,
// or the text of `otherwise`, which also tells of what the service hasn't answered.
QString refusalText(const Translations &texts, const ApiReply &reply, const QString &otherwise);

// The same where `otherwise` is a text already.
QString refusalText(const ApiReply &reply, const QString &otherwise);
