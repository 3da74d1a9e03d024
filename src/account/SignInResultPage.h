// The page that the browser shows when it comes back from a sign-in. It is always in Arabic.
#pragma once

#include <QString>

QByteArray signInResultPage(const QString &message, bool isError);
