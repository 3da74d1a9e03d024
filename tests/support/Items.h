// Finding what a view has drawn, in tests that look at it.
#pragma once

#include <QQuickItem>

#include <functional>

// The first one in a tree, itself included
inline QQuickItem *findItem(QQuickItem *item, const std::function<bool(QQuickItem *)> &isWanted)
{
    if (isWanted(item))
        return item;
    for (QQuickItem *child : item->childItems()) {
        if (QQuickItem *found = findItem(child, isWanted))
            return found;
    }
    return nullptr;
}

inline QQuickItem *findItem(QQuickItem *item, const char *type)
{
    return findItem(item, [type](QQuickItem *one) { return one->inherits(type); });
}
