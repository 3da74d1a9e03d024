// Sentences that tell the user why a sign-in failed.
#pragma once

#include "base/Failure.h"
#include "base/Translations.h"

QString signInError(const Translations &texts, const QString &name, const QVariantMap &values = {});
QString signInError(const Translations &texts, const Failure &failure);
