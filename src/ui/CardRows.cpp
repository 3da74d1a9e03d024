/*
 * Wraps each change of the records in the calls that a model owes its views: they must hear of it
 * before and after it happens.
 */
#include "CardRows.h"

void CardRows::addRows(int first, int count, const std::function<void()> &change)
{
    beginInsertRows({}, first, first + count - 1);
    change();
    endInsertRows();
    Q_EMIT countChanged();
}

void CardRows::dropRows(int first, int count, const std::function<void()> &change)
{
    beginRemoveRows({}, first, first + count - 1);
    change();
    endRemoveRows();
    Q_EMIT countChanged();
}

void CardRows::shiftRow(int from, int to, const std::function<void()> &change)
{
    // Qt wants the row before which the moved one lands, counted before the move: from 1 to 3 that
    // is 4.
    beginMoveRows({}, from, from, {}, to > from ? to + 1 : to);
    change();
    endMoveRows();
}

void CardRows::tellChange(int row)
{
    Q_EMIT dataChanged(index(row), index(row), {Card});
}

void CardRows::replaceRows(const std::function<void()> &change)
{
    beginResetModel();
    change();
    endResetModel();
    Q_EMIT countChanged();
}
