/*
 * Finds the sentence for a failed sign-in under the "signin_error." keys, either by name or by the
 * kind of a Failure; Offline, for example, leads to "signin_error.offline".
 */
#include "SignInErrors.h"

QString signInError(const Translations &texts, const QString &name, const QVariantMap &values)
{
    return texts.text("signin_error." + name, values);
}

QString signInError(const Translations &texts, const Failure &failure)
{
    switch (failure.kind) {
    case Failure::Offline:
        return signInError(texts, "offline");
    case Failure::TimedOut:
        return signInError(texts, "too_slow");
    case Failure::InsecureConnection:
        return signInError(texts, "insecure");
    case Failure::Server:
        return signInError(texts, "server");
    case Failure::Unavailable:
        return signInError(texts, "unavailable");
    // Takes in Failure::Other and every kind without a sentence of its own, so a new kind shows
    // "unknown" until it gets a case.
    default:
        return signInError(texts, "unknown");
    }
}
