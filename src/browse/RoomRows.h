// A list of rooms for a view: those of the loaded rooms that a filter lets through, in an order. A room that
// changes touches its own row.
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
    void showOnly(const QList<RoomSummary> &rooms); // these as they are, whatever is loaded

    int count() const { return int(m_rows.size()); }
    const RoomSummary &at(int row) const { return m_rows[row]->summary; }
    qint64 onlineCount() const; // in all of them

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
    Filter m_filter; // none while the rows don't follow the loaded rooms
    RoomOrder m_order = RoomOrder::Liveliest;
    ListedRooms m_rows;
};
