// The rooms that are known, one for each number. The list is loaded in runs, page after page. Until a run is over,
// rooms that it has not brought yet stay as the run before left them. Rooms are kept in the order in which lists show
// them, so that a list of some of them needs no sorting.
#pragma once

#include "browse/RoomSummary.h"

#include <QObject>
#include <QSharedData>

#include <functional>

// A room as the list holds it. It never changes: a new object replaces it. What lists sort and filter by comes first,
// so that going over thousands of rooms touches little memory.
struct ListedRoom : QSharedData {
    int run = 0; // the latest run that brought it; `place` is where it stood in that run
    int place = 0;
    QString searchName; // its name as normalizeSearchText gives it
    QString countries;  // ",SA,AE,"
    RoomSummary summary;
};
using ListedRoomPointer = QExplicitlySharedDataPointer<const ListedRoom>;
using ListedRooms = QList<ListedRoomPointer>;

enum class RoomOrder {
    AsListed,   // the newest run first, and in it as the service lists them
    Liveliest,  // premium rooms first, then by people online
};
bool comesBefore(RoomOrder order, const ListedRoom &one, const ListedRoom &other);

void sort(ListedRooms &rooms, RoomOrder order);

// The row of the room among these; for one that isn't there, the row where it belongs.
qsizetype placeAmong(const ListedRooms &rooms, RoomOrder order, const ListedRoom &room);
// The row where the room that stands at `row` belongs when it has become `next`.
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
    qsizetype take(const QList<RoomSummary> &page); // answers how many of them this run hadn't brought before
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
