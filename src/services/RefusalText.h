// What the user reads when the service has refused something.
#pragma once

#include "services/ServiceApi.h"

class Translations;

// The user has to sign in again.
bool isSessionOver(const ApiReply &reply);

// Refused before the service looked at what it was asked, as he must sign in again or has asked too much. That tells
// nothing of an earlier try whose answer was lost.
bool isTurnedAway(const ApiReply &reply);

// That he has to sign in again or to wait, else the service's own words where it has some for people, which its codes are
// not. Else the text `otherwise`, also for what the service hasn't answered.
QString refusalText(const Translations &texts, const ApiReply &reply, const QString &otherwise);
