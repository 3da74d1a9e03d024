// A list of rooms for a view: the known rooms that a filter lets through, in a certain order. When a room changes, only
// its row does.
#pragma once

#include "browse/LoadedRooms.h"

#include <QAbstractListModel>
#include <QtQml/qqmlregistration.h>

#include <functional>

class FavoriteRooms;

class RoomRows : public QAbstractListModel
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("the list's state has them")
    Q_PROPERTY(int count READ count NOTIFY countChanged)

public:
    enum Role { Room = Qt::UserRole, IsFavorite };
    using Filter = std::function<bool(const ListedRoom &room)>;

    RoomRows(LoadedRooms &rooms, FavoriteRooms &favorites, QObject *parent = nullptr);

    void show(Filter filter, RoomOrder order = RoomOrder::Liveliest);
    void showOnly(const QList<RoomSummary> &rooms); // exactly these rooms, also unknown ones

    int count() const { return int(m_rows.size()); }
    const RoomSummary &at(int row) const { return m_rows[row]->summary; }
    qint64 onlineCount() const; // people in all these rooms

    int rowCount(const QModelIndex &parent = {}) const override { return parent.isValid() ? 0 : count(); }
    QVariant data(const QModelIndex &index, int role) const override;
    QHash<int, QByteArray> roleNames() const override;

Q_SIGNALS:
    void countChanged();

private:
    void update(const ListedRoomPointer &before, const ListedRoomPointer &now);
    void insert(const ListedRoomPointer &room);
    void remove(qsizetype row);
    void replace(qsizetype row, const ListedRoomPointer &room);
    void onFavoriteToggled(qint64 roomNumber);

    LoadedRooms &m_rooms;
    FavoriteRooms &m_favorites;
    Filter m_filter; // empty while showOnly() decides which rooms are shown
    RoomOrder m_order = RoomOrder::Liveliest;
    ListedRooms m_rows;
};
