/*
 * Keeps the rows of a list model in step with the loaded rooms. show() fills them through a
 * filter, and from then on update() compares the old and the new state of a room and inserts,
 * removes or replaces just its row. showOnly() fills them with given rooms and clears the filter,
 * which switches update() off. The row is found by its place in the order, so m_rows has to stay
 * sorted by m_order while a filter is set.
 */
#include "RoomRows.h"

#include "browse/FavoriteRooms.h"

#include <numeric>

RoomRows::RoomRows(LoadedRooms &rooms, FavoriteRooms &favorites, QObject *parent)
    : QAbstractListModel(parent), m_rooms(rooms), m_favorites(favorites)
{
    connect(&rooms, &LoadedRooms::changed, this, &RoomRows::update);
    // Rows without a filter came from showOnly() and don't depend on the loaded rooms, so they
    // stay.
    connect(&rooms, &LoadedRooms::cleared, this, [this] {
        if (m_filter)
            show(m_filter, m_order);
    });
    connect(&favorites, &FavoriteRooms::toggled, this, &RoomRows::onFavoriteToggled);
}

void RoomRows::show(Filter filter, RoomOrder order)
{
    beginResetModel();
    m_filter = std::move(filter);
    m_order = order;
    m_rows = m_rooms.some(m_filter, m_order);
    endResetModel();
    Q_EMIT countChanged();
}

void RoomRows::showOnly(const QList<RoomSummary> &rooms)
{
    beginResetModel();
    m_filter = {};
    m_rows.clear();
    for (const RoomSummary &summary : rooms) {
        // Only the summary is filled in; the other fields of such a row, such as its search name,
        // keep their defaults.
        auto *room = new ListedRoom;
        room->summary = summary;
        m_rows.append(ListedRoomPointer(room));
    }
    endResetModel();
    Q_EMIT countChanged();
}

qint64 RoomRows::onlineCount() const
{
    return std::accumulate(m_rows.begin(), m_rows.end(), qint64(0),
                           [](qint64 sum, const auto &room) { return sum + room->summary.onlineCount; });
}

QVariant RoomRows::data(const QModelIndex &index, int role) const
{
    if (!checkIndex(index, CheckIndexOption::IndexIsValid))
        return {};
    const RoomSummary &room = m_rows[index.row()]->summary;
    switch (role) {
    case Room:
        return QVariant::fromValue(room);
    case IsFavorite:
        return m_favorites.contains(room.roomNumber);
    default:
        return {};
    }
}

QHash<int, QByteArray> RoomRows::roleNames() const
{
    return {{Room, "room"}, {IsFavorite, "isFavorite"}};
}

// Without `before` the room is new, and without `now` it is gone.
void RoomRows::update(const ListedRoomPointer &before, const ListedRoomPointer &now)
{
    if (!m_filter)
        return;
    const qsizetype row = before ? placeAmong(m_rows, m_order, *before) : -1;
    // placeAmong() only tells where the old state would stand. Whether it really is in the list
    // shows in the comparison of the pointers.
    const bool isShown = row >= 0 && row < m_rows.size() && m_rows[row] == before;
    const bool isWanted = now && m_filter(*now);
    if (isShown && isWanted)
        replace(row, now);
    else if (isShown)
        remove(row);
    else if (isWanted)
        insert(now);
}

void RoomRows::insert(const ListedRoomPointer &room)
{
    const qsizetype row = placeAmong(m_rows, m_order, *room);
    beginInsertRows({}, int(row), int(row));
    m_rows.insert(row, room);
    endInsertRows();
    Q_EMIT countChanged();
}

void RoomRows::remove(qsizetype row)
{
    beginRemoveRows({}, int(row), int(row));
    m_rows.removeAt(row);
    endRemoveRows();
    Q_EMIT countChanged();
}

void RoomRows::replace(qsizetype row, const ListedRoomPointer &room)
{
    // Has to be compared before the row gets its new pointer. An equal summary needs no
    // dataChanged(), as views get nothing else through the Room role.
    const bool isSame = m_rows[row]->summary == room->summary;
    const qsizetype next = nextPlace(m_rows, m_order, row, *room);
    if (next != row) {
        // Qt wants the row before which the moved one is put, counted before the move. From row 2
        // to 5 that is 6; from 5 to 2 it is 2.
        beginMoveRows({}, int(row), int(row), {}, int(next > row ? next + 1 : next));
        m_rows.move(row, next);
        m_rows[next] = room;
        endMoveRows();
    } else {
        m_rows[row] = room;
    }
    if (!isSame)
        Q_EMIT dataChanged(index(int(next)), index(int(next)), {Room});
}

void RoomRows::onFavoriteToggled(qint64 roomNumber)
{
    // On the favorites page this inserts or removes the row. A removed one isn't found below, so
    // no dataChanged() follows for it.
    if (const auto room = m_rooms.find(roomNumber))
        update(room, room); // the room is the same, but the filter may judge it otherwise now
    const auto row = std::find_if(m_rows.begin(), m_rows.end(),
                                  [roomNumber](const auto &shown) { return shown->summary.roomNumber == roomNumber; });
    if (row != m_rows.end()) {
        const QModelIndex changed = index(int(row - m_rows.begin()));
        Q_EMIT dataChanged(changed, changed, {IsFavorite});
    }
}
