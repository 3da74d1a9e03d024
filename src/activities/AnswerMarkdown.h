// Repairs the markdown that language models write: bold text that ends within a number, a marker without a partner at
// the end, and missing spaces between Arabic words and numbers or full stops. Code and links stay as they are.
#pragma once

#include <QString>

QString repairAnswer(const QString &markdown);
