// Why a sign-in failed, in the user's language.
#pragma once

#include "base/Failure.h"
#include "base/Translations.h"

QString signInError(const Translations &texts, const QString &name, const QVariantMap &values = {});
QString signInError(const Translations &texts, const Failure &failure);
