/*
 * Compares three states of a form, key by key, to find what the user changed, what others changed
 * meanwhile, and what to save.
 */
#include "FormMerge.h"

QStringList FormMerge::contested() const
{
    QStringList keys;
    for (const QString &key : wanted.keys()) {
        const bool isOwnChange = wanted[key] != loaded[key];
        // Loaded "A", wanted "B", present "C" is contested; with "B" present, both made the same
        // change.
        if (isOwnChange && present[key] != loaded[key] && present[key] != wanted[key])
            keys << key;
    }
    return keys;
}

QJsonObject FormMerge::merged(bool withContested) const
{
    const QStringList others = withContested ? QStringList() : contested();
    // Starting from the present values keeps keys that the form doesn't know.
    QJsonObject values = present;
    for (const QString &key : wanted.keys()) {
        if (wanted[key] != loaded[key] && !others.contains(key))
            values.insert(key, wanted[key]);
    }
    return values;
}

bool hasTaken(const QJsonObject &saved, const QJsonObject &before, const QJsonObject &now)
{
    const QStringList keys = saved.keys();
    return std::all_of(keys.begin(), keys.end(),
                       [&](const QString &key) { return now[key] == saved[key] || now[key] != before[key]; });
}
