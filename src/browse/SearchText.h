// Compares names as people type them: letters that many people mix up, such as the forms of alef, count as the same.
#pragma once

#include <QString>

// Returns only the letters and digits of a text, in lower case and without marks, for comparisons.
QString normalizeSearchText(const QString &text);

// Both texts must come from normalizeSearchText(). An empty query matches nothing.
inline bool roomNameMatches(const QString &comparable, const QString &normalizedQuery)
{
    return !normalizedQuery.isEmpty() && comparable.contains(normalizedQuery);
}
