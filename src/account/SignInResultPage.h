// The page that the browser shows when it comes back from a sign-in. It is always in Arabic.
#pragma once

#include <QString>

enum class SignInResultKind { Fine, Failed }; // the page's colour and sign

QByteArray signInResultPage(const QString &message, SignInResultKind kind);
