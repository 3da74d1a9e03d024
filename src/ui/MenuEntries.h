// Keeps the entries of an open menu in place while they change: one that can't be chosen any more stays and turns grey,
// and new ones are added at the end. Entries are maps; `key` names the value by which an entry is recognised.
#pragma once

#include <QVariantMap>

inline QVariantList keepEntries(const QVariantList &before, const QVariantList &now, const QString &key = "id")
{
    const auto find = [&key](const QVariantList &entries, const QVariant &wanted) {
        return std::find_if(entries.begin(), entries.end(),
                            [&](const QVariant &entry) { return entry.toMap()[key] == wanted.toMap()[key]; });
    };
    QVariantList kept;
    for (const QVariant &entry : before) {
        const auto same = find(now, entry);
        QVariantMap shown = same == now.end() ? entry.toMap() : same->toMap();
        if (same == now.end())
            shown["isReady"] = false;
        kept << shown;
    }
    for (const QVariant &entry : now) {
        if (find(before, entry) == before.end())
            kept << entry;
    }
    return kept;
}
