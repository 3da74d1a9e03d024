// Mends the markdown that a language model writes: bold that ends within a number, a marker left over at the end, and no
// space between Arabic words and numbers or full stops. Code and links stay as they are.
#pragma once

#include <QString>

QString repairAnswer(const QString &markdown);
