// What the browser shows when it comes back from a sign-in.
#pragma once

#include <QString>

QByteArray signInResultPage(const QString &message, bool isError);
