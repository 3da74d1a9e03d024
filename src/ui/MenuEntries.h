// The entries of a menu that is open hold still, too: one that can no longer be chosen stays, grey, and new ones are added
// at the end. Each is a map, known by what it has at `key`.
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
