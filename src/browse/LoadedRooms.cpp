/*
 * Holds the known rooms twice, by number and as a sorted list, and change() is where single rooms
 * enter, move or leave in both. Pages go through take(), which stamps each room with the present
 * run and its place in it. When the run ends, rooms with an older stamp are removed. Binary search
 * finds a room's row, which works only while the list is sorted by comesBefore().
 */
#include "LoadedRooms.h"

#include "browse/SearchText.h"

// " sa, ae" becomes ",SA,AE,". With a comma on both sides of each code, a whole code can be found
// as ",SA,".
static QString countryList(const QString &codes)
{
    QString list = u',' + codes.toUpper() + u',';
    return list.removeIf([](QChar sign) { return sign.isSpace(); });
}

bool comesBefore(RoomOrder order, const ListedRoom &one, const ListedRoom &other)
{
    if (order == RoomOrder::Liveliest) {
        if (one.summary.isPremium() != other.summary.isPremium())
            return one.summary.isPremium();
        if (one.summary.onlineCount != other.summary.onlineCount)
            return one.summary.onlineCount > other.summary.onlineCount;
    }
    // No two rooms share both run and place, so the order has no ties, and a binary search for a
    // listed room ends exactly at it.
    return one.run != other.run ? one.run > other.run : one.place < other.place;
}

void sort(ListedRooms &rooms, RoomOrder order)
{
    std::sort(rooms.begin(), rooms.end(),
              [order](const auto &one, const auto &other) { return comesBefore(order, *one, *other); });
}

qsizetype placeAmong(const ListedRooms &rooms, RoomOrder order, const ListedRoom &room)
{
    const auto isBefore = [order](const auto &one, const ListedRoom &other) { return comesBefore(order, *one, other); };
    return std::lower_bound(rooms.begin(), rooms.end(), room, isBefore) - rooms.begin();
}

// `rooms` still contains the old room. If that is at row 1 and the new one belongs before row 4,
// it ends at row 3.
qsizetype nextPlace(const ListedRooms &rooms, RoomOrder order, qsizetype row, const ListedRoom &next)
{
    const qsizetype place = placeAmong(rooms, order, next);
    return place > row ? place - 1 : place; // the room itself leaves its present row, so later places move up by one
}

ListedRooms LoadedRooms::some(const std::function<bool(const ListedRoom &)> &filter, RoomOrder order) const
{
    ListedRooms rooms;
    std::copy_if(m_liveliest.begin(), m_liveliest.end(), std::back_inserter(rooms),
                 [&](const auto &room) { return filter(*room); });
    // The copy has kept the order of m_liveliest, so only another order needs sorting.
    if (order != RoomOrder::Liveliest)
        sort(rooms, order);
    return rooms;
}

void LoadedRooms::beginRun()
{
    ++m_run;
    m_place = 0;
}

qsizetype LoadedRooms::take(const QList<RoomSummary> &page)
{
    qsizetype newRooms = 0;
    for (const RoomSummary &summary : page) {
        const ListedRoomPointer before = find(summary.roomNumber);
        auto *room = new ListedRoom;
        room->summary = summary;
        // Normalizing is skipped for a room whose name is the same as before.
        room->searchName = before && before->summary.roomName == summary.roomName
                               ? before->searchName
                               : normalizeSearchText(summary.roomName);
        QString &countries = m_countries[summary.countryCode];
        // A new key starts with a null text. The prepared one has at least its commas, so each
        // service text is prepared once.
        if (countries.isNull())
            countries = countryList(summary.countryCode);
        room->countries = countries;
        room->run = m_run;
        room->place = m_place++;
        // A room that shows up on two pages of one run is counted only the first time.
        newRooms += !before || before->run != m_run;
        change(before, ListedRoomPointer(room));
    }
    return newRooms;
}

void LoadedRooms::endRun()
{
    // Collected first, because change() alters the list that some() goes through.
    const ListedRooms gone = some([this](const ListedRoom &room) { return room.run != m_run; }, RoomOrder::Liveliest);
    for (const auto &room : gone)
        change(room, {});
}

void LoadedRooms::change(const ListedRoomPointer &before, const ListedRoomPointer &now)
{
    // The row is looked up with the old values, as the list is still sorted by them.
    const qsizetype row = placeAmong(m_liveliest, RoomOrder::Liveliest, before ? *before : *now);
    if (before && now) {
        const qsizetype next = nextPlace(m_liveliest, RoomOrder::Liveliest, row, *now);
        m_liveliest.move(row, next);
        m_liveliest[next] = now;
    } else if (now) {
        m_liveliest.insert(row, now);
    } else {
        m_liveliest.removeAt(row);
    }
    if (now)
        m_byNumber.insert(now->summary.roomNumber, now);
    else
        m_byNumber.remove(before->summary.roomNumber);
    // Sent last, so that receivers find both containers up to date.
    Q_EMIT changed(before, now);
}

void LoadedRooms::clear()
{
    m_byNumber.clear();
    m_liveliest.clear();
    Q_EMIT cleared();
}
