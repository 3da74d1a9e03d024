/*
 * Passes a source model's rows straight through until some are inserted, removed or moved while it
 * is held. From then on m_rows is the order shown: each row of the source stands in it once, by
 * its number, and removed ones stay with -1. The source's signals come in pairs, before and after
 * a change, and the first half has to save the order or the data that the second half relies on.
 * Releasing the hold runs settle(), which leads back to the source's order by single removals and
 * moves instead of a reset.
 */
#include "StillRows.h"

#include <QMetaProperty>

#include <algorithm>

namespace {

// Which rows can stay where they are while the others move: the longest sequence whose numbers rise.
QList<bool> risingRun(const QList<int> &numbers)
{
    // For each length, `ends` keeps the run with the smallest last number, as that is the easiest
    // to extend, and `before` links each place to the one ahead of it in its run. With 2, 0, 1 the
    // places in `ends` go from [0] to [1] to [1, 2]. Walking back from place 2 to place 1 marks
    // those two, so only the row with 2 has to move.
    QList<int> ends; // of the best run of each length: places in `numbers`
    QList<int> before(numbers.size(), -1);
    for (int place = 0; place < numbers.size(); ++place) {
        const auto end = std::ranges::lower_bound(ends, numbers[place], {}, [&](int each) { return numbers[each]; });
        if (end != ends.begin())
            before[place] = *std::prev(end);
        if (end == ends.end())
            ends << place;
        else
            *end = place;
    }
    QList<bool> stays(numbers.size(), false);
    for (int place = ends.isEmpty() ? -1 : ends.last(); place >= 0; place = before[place])
        stays[place] = true;
    return stays;
}

} // namespace

void StillRows::setSource(QAbstractItemModel *source)
{
    if (source == m_source)
        return;
    if (m_source)
        m_source->disconnect(this);
    // reset() ends the reset that begins here. The hold isn't touched by it, so a new source is
    // held at once if the old one was.
    beginResetModel();
    m_source = source;
    reset();
    if (source)
        follow();
    Q_EMIT sourceChanged();
}

void StillRows::follow()
{
    using Model = QAbstractItemModel;
    connect(m_source, &Model::modelAboutToBeReset, this, &StillRows::beginResetModel);
    connect(m_source, &Model::modelReset, this, &StillRows::reset);
    connect(m_source, &QObject::destroyed, this, [this] {
        m_source = nullptr; // first, as the views ask for the roles again
        beginResetModel();
        reset();
    });
    connect(m_source, &Model::rowsAboutToBeInserted, this, [this](const QModelIndex &, int first, int last) {
        // The order has to be copied before the source grows: afterwards its row count would
        // include the new rows, and add() would enter them a second time.
        if (m_isHeld)
            keepOrder();
        else
            beginInsertRows({}, first, last);
    });
    connect(m_source, &Model::rowsInserted, this, [this](const QModelIndex &, int first, int last) {
        if (m_isHeld)
            add(first, last);
        else
            endInsertRows();
        Q_EMIT countChanged();
    });
    connect(m_source, &Model::rowsAboutToBeRemoved, this, [this](const QModelIndex &, int first, int last) {
        if (m_isHeld)
            remember(first, last);
        else
            beginRemoveRows({}, first, last);
    });
    connect(m_source, &Model::rowsRemoved, this, [this](const QModelIndex &, int first, int last) {
        if (m_isHeld)
            drop(first, last);
        else
            endRemoveRows();
        Q_EMIT countChanged();
    });
    connect(m_source, &Model::rowsAboutToBeMoved, this,
            [this](const QModelIndex &, int first, int last, const QModelIndex &, int before) {
                if (m_isHeld)
                    keepOrder();
                else
                    beginMoveRows({}, first, last, {}, before);
            });
    connect(m_source, &Model::rowsMoved, this,
            [this](const QModelIndex &, int first, int last, const QModelIndex &, int before) {
                if (m_isHeld)
                    move(first, last, before);
                else
                    endMoveRows();
            });
    connect(m_source, &Model::dataChanged, this,
            [this](const QModelIndex &first, const QModelIndex &last, const QList<int> &roles) {
                tellChange(first.row(), last.row(), roles);
            });
}

void StillRows::setHeld(bool isHeld)
{
    if (isHeld == m_isHeld)
        return;
    m_isHeld = isHeld;
    // Only a held list gets an order of its own, so this happens on release and never when a hold
    // begins.
    if (m_hasOwnOrder)
        settle();
    Q_EMIT heldChanged();
}

void StillRows::reset()
{
    m_hasOwnOrder = false;
    m_rows.clear();
    endResetModel();
    Q_EMIT countChanged();
}

int StillRows::rowCount(const QModelIndex &parent) const
{
    if (parent.isValid() || !m_source)
        return 0;
    // Unlike count(), this includes the removed rows that are still shown.
    return m_hasOwnOrder ? int(m_rows.size()) : m_source->rowCount();
}

QVariant StillRows::data(const QModelIndex &index, int role) const
{
    if (!checkIndex(index, CheckIndexOption::IndexIsValid))
        return {};
    const Row row = m_hasOwnOrder ? m_rows[index.row()] : Row{index.row()};
    if (role == isGone)
        return row.source < 0;
    return row.source < 0 ? row.last.value(role) : m_source->index(row.source, 0).data(role);
}

QHash<int, QByteArray> StillRows::roleNames() const
{
    QHash<int, QByteArray> names = m_source ? m_source->roleNames() : QHash<int, QByteArray>();
    names.insert(isGone, "isGone");
    return names;
}

void StillRows::keepOrder()
{
    if (std::exchange(m_hasOwnOrder, true))
        return;
    const int count = m_source->rowCount();
    m_rows.reserve(count);
    for (int row = 0; row < count; ++row)
        m_rows << Row{row};
}

void StillRows::add(int first, int last)
{
    // Makes room in the numbers first: when rows 1 and 2 are inserted, the old row 1 becomes 3.
    // Otherwise two rows would carry the same number and rowOf() could find the wrong one.
    shift(first, last - first + 1);
    for (int source = first; source <= last; ++source) {
        // The key is read from Qt::UserRole on both sides, so the source has to list that role in
        // roleNames(), or remember() won't have stored it. A row without a valid key matches
        // nobody and goes to the end.
        const QVariant key = keyOf(m_source->index(source, 0).data(Qt::UserRole));
        const auto before = std::ranges::find_if(m_rows, [&](const Row &row) {
            return row.source < 0 && key.isValid() && keyOf(row.last.value(Qt::UserRole)) == key;
        });
        if (before != m_rows.end()) { // somebody who had left is back
            *before = {source};
            const QModelIndex place = index(int(before - m_rows.begin()));
            Q_EMIT dataChanged(place, place);
            continue;
        }
        beginInsertRows({}, rowCount(), rowCount());
        m_rows << Row{source};
        endInsertRows();
    }
}

void StillRows::remember(int first, int last)
{
    // This runs while the source still has the rows, the last moment at which their data can be
    // read.
    keepOrder();
    const QList<int> roles = m_source->roleNames().keys();
    for (int source = first; source <= last; ++source) {
        Row &row = m_rows[rowOf(source)];
        for (const int role : roles)
            row.last.insert(role, m_source->index(source, 0).data(role));
    }
}

void StillRows::drop(int first, int last)
{
    QList<int> gone;
    for (int source = first; source <= last; ++source)
        gone << rowOf(source);
    // The places are looked up before any number changes. Rows set to -1 are then left alone by
    // the shift, which closes the gap: when 2 and 3 are removed, shift(4, -2) turns row 4 into row
    // 2.
    for (const int row : std::as_const(gone))
        m_rows[row].source = -1;
    shift(last + 1, first - last - 1);
    for (const int row : std::as_const(gone))
        Q_EMIT dataChanged(index(row), index(row));
}

void StillRows::move(int first, int last, int before)
{
    const int count = last - first + 1;
    // `before` counts with the moved rows still in their old place, so a move downwards has to
    // subtract them. With first 1, last 2 and before 5, `to` is 3: rows 1 and 2 become 3 and 4,
    // while 3 and 4 become 1 and 2. The view is told nothing, as what it shows stays where it is.
    const int to = before > first ? before - count : before;
    for (Row &row : m_rows) {
        if (row.source >= first && row.source <= last)
            row.source += to - first;
        else if (row.source > last && row.source < before)
            row.source -= count;
        else if (row.source >= before && row.source < first)
            row.source += count;
    }
}

void StillRows::tellChange(int first, int last, const QList<int> &roles)
{
    if (!m_hasOwnOrder) {
        Q_EMIT dataChanged(index(first), index(last), roles);
        return;
    }
    for (int source = first; source <= last; ++source) {
        const QModelIndex place = index(rowOf(source));
        Q_EMIT dataChanged(place, place, roles);
    }
}

void StillRows::shift(int from, int steps)
{
    for (Row &row : m_rows) {
        if (row.source >= from)
            row.source += steps;
    }
}

// Back to the source's order.
void StillRows::settle()
{
    // From the bottom up, so that a removal doesn't change the places still to be looked at.
    for (int row = rowCount() - 1; row >= 0; --row) {
        if (m_rows[row].source >= 0)
            continue;
        beginRemoveRows({}, row, row);
        m_rows.removeAt(row);
        endRemoveRows();
    }
    QList<int> sources;
    for (const Row &row : std::as_const(m_rows))
        sources << row.source;
    const QList<bool> stays = risingRun(sources);
    QList<int> moving;
    for (int row = 0; row < sources.size(); ++row) {
        if (!stays[row])
            moving << sources[row];
    }
    std::ranges::sort(moving);
    // The moving rows are sorted, so each one's predecessor is in its place already.
    for (const int source : std::as_const(moving)) {
        const int from = rowOf(source);
        // `to` is the place to insert before, counted while the row is still at `from`, as
        // beginMoveRows() wants it. QList::move() wants the final place, hence one less on the way
        // down. For 2, 0, 1 the row with 2 goes from 0 to 3, which is place 2 in the list.
        const int to = source == 0 ? 0 : rowOf(source - 1) + 1;
        if (to == from)
            continue;
        beginMoveRows({}, from, from, {}, to);
        m_rows.move(from, to > from ? to - 1 : to);
        endMoveRows();
    }
    // By now m_rows counts 0, 1, 2 and so on, the same as the source, so dropping it changes
    // nothing for the views.
    m_hasOwnOrder = false;
    m_rows.clear();
}

// `shown` is what the row's first role holds: a value with properties, one of which is the key, or the key itself.
QVariant StillRows::keyOf(const QVariant &shown) const
{
    const QMetaObject *type = shown.metaType().metaObject();
    if (!type)
        return shown;
    // Without a key, or with one that the type doesn't have, the result is invalid, and a row that
    // comes back counts as new.
    const int property = !m_key.isEmpty() ? type->indexOfProperty(m_key.toUtf8().constData()) : -1;
    return property < 0 ? QVariant() : type->property(property).readOnGadget(shown.constData());
}

int StillRows::rowOf(int source) const
{
    // Expects a row that the source has. For any other number the result is m_rows.size(), which
    // is no valid place.
    const auto found = std::ranges::find(m_rows, source, &Row::source);
    return int(found - m_rows.begin());
}
