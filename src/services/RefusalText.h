// What the user reads when the service has refused something.
#pragma once

#include "services/ServiceApi.h"

class Translations;
struct ChangeResult;

// Whether the service refused because the user has to sign in again.
bool isSessionOver(const ApiReply &reply);
// The same answer, for what isn't even sent because there is no session.
ApiReply withoutSession();

// Whether the service refused before it looked at the request, because the user must sign in again or has asked too
// often. Such a refusal doesn't tell whether an earlier try, whose answer was lost, was carried out.
bool isTurnedAway(const ApiReply &reply);

// The sentence that the service gave as its reason, whatever it wrote it into. Empty when it sent only a code, or nothing.
QString wordsOf(const ApiReply &reply);

// Tells the user that he must sign in again or wait, else why the service refused, in its own words. Where it sent only
// a code, or nothing, it is the text `otherwise`.
QString refusalText(const Translations &texts, const ApiReply &reply, const QString &otherwise);

// The same for a change that wasn't done. When nobody knows whether it was done, the text says so.
QString refusalText(const Translations &texts, const ChangeResult &result, const QString &otherwise);
