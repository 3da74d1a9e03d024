// The rooms that are known, one for each number. They are loaded page after page in runs; until a run is over,
// what it has not brought yet stays as the run before left it. They are kept in the order in which lists show
// them, so that a list of some of them needs no sorting.
#pragma once

#include "browse/RoomSummary.h"

#include <QObject>
#include <QSharedData>

#include <functional>

// A room as the list holds it. It never changes: its next state takes its place.
// What lists are made by stands first, so that walking over thousands touches little memory.
struct ListedRoom : QSharedData {
    int run = 0; // the latest run that brought it, and its place there: the service's order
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

// Where the room stands among these, or would stand.
qsizetype placeAmong(const ListedRooms &rooms, RoomOrder order, const ListedRoom &room);
// Where the room that stands at `row` belongs in its next state.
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
    qsizetype take(const QList<RoomSummary> &page); // answers how many the run has brought for the first time
    void endRun(); // the list is complete: what the run did not bring is gone
    void clear();

Q_SIGNALS:
    // `before` is nothing for a new room, `now` for one that is gone.
    void changed(const ListedRoomPointer &before, const ListedRoomPointer &now);
    void cleared();

private:
    void change(const ListedRoomPointer &before, const ListedRoomPointer &now);

    QHash<qint64, ListedRoomPointer> m_byNumber;
    ListedRooms m_liveliest;
    QHash<QString, QString> m_countries; // from the service's text: most rooms share a few
    int m_run = 0;
    int m_place = 0;
};
