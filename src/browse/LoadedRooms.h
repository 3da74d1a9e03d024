// All rooms that the program knows. The service's list is loaded in runs, page after page. A run replaces each room
// that it brings; the others are removed only when it is complete. The rooms are kept sorted, so that a list of some of
// them needs no sorting.
#pragma once

#include "browse/RoomSummary.h"

#include <QObject>
#include <QSharedData>

#include <functional>

// One room. It never changes: a new object replaces it. What the search and the countries' lists compare is prepared
// here once, as they go through thousands of rooms.
struct ListedRoom : QSharedData {
    int run = 0; // the latest run that brought it; `place` is where it stood in that run
    int place = 0;
    QString searchName; // its name as normalizeSearchText() returns it
    QString countries; // ",SA,AE,"
    RoomSummary summary;
};
using ListedRoomPointer = QExplicitlySharedDataPointer<const ListedRoom>;
using ListedRooms = QList<ListedRoomPointer>;

enum class RoomOrder {
    AsListed, // as the service lists them, those of the latest run first
    Liveliest, // premium rooms first, then by people online
};
bool comesBefore(RoomOrder order, const ListedRoom &one, const ListedRoom &other);

void sort(ListedRooms &rooms, RoomOrder order);

// The room's row in this list, or the row where it has to be inserted.
qsizetype placeAmong(const ListedRooms &rooms, RoomOrder order, const ListedRoom &room);
// The row to which the room at `row` has to move when `next` replaces it.
qsizetype nextPlace(const ListedRooms &rooms, RoomOrder order, qsizetype row, const ListedRoom &next);

class LoadedRooms : public QObject
{
    Q_OBJECT

public:
    explicit LoadedRooms(QObject *parent = nullptr) : QObject(parent) {}

    bool isEmpty() const { return m_liveliest.isEmpty(); }
    qsizetype size() const { return m_liveliest.size(); }
    ListedRoomPointer find(qint64 roomNumber) const { return m_byNumber.value(roomNumber); }

    const ListedRooms &all() const { return m_liveliest; }
    ListedRooms some(const std::function<bool(const ListedRoom &)> &filter, RoomOrder order) const;

    void beginRun();
    qsizetype take(const QList<RoomSummary> &page); // returns how many of them this run hadn't brought before
    void endRun(); // the list is complete: rooms that the run didn't bring are removed
    void clear();

Q_SIGNALS:
    // `before` is null for a new room, `now` for one that was removed.
    void changed(const ListedRoomPointer &before, const ListedRoomPointer &now);
    void cleared();

private:
    void change(const ListedRoomPointer &before, const ListedRoomPointer &now);

    QHash<qint64, ListedRoomPointer> m_byNumber;
    ListedRooms m_liveliest;
    QHash<QString, QString> m_countries; // by the service's text, as most rooms share a few countries
    int m_run = 0;
    int m_place = 0;
};
