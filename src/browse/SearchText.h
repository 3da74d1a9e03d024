// Matching names as people type them: Arabic letters that are written in several ways count as one.
#pragma once

#include <QString>

// The text as it is compared: only letters and digits, in lower case, without marks.
QString normalizeSearchText(const QString &text);

// `comparable` is a name that normalizeSearchText has been through. A text without letters matches nothing.
inline bool roomNameMatches(const QString &comparable, const QString &normalizedQuery)
{
    return !normalizedQuery.isEmpty() && comparable.contains(normalizedQuery);
}
