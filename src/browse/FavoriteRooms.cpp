/*
 * Keeps the favorite rooms as texts in the preferences and as a set of numbers in memory. A toggle
 * edits the stored texts and then loads them again, so the set and the signals follow from what is
 * stored.
 */
#include "FavoriteRooms.h"

#include "base/Numbers.h"

static const QString key = "favorite_rooms";

FavoriteRooms::FavoriteRooms(Preferences &preferences, QObject *parent) : QObject(parent), m_preferences(preferences)
{
    loadFavoriteRooms();
}

void FavoriteRooms::loadFavoriteRooms()
{
    const QSet<qint64> before = std::exchange(m_roomNumbers, {});
    const QStringList stored = m_preferences.texts(key).value_or(QStringList());
    for (const QString &text : stored) {
        if (const auto number = readWholeNumber(text); number && *number > 0)
            m_roomNumbers.insert(*number);
    }
    // Going from {1, 2} to {2, 3} reports 1 and 3. The set is already the new one when the signals
    // are sent.
    const QSet<qint64> changed = (before - m_roomNumbers) + (m_roomNumbers - before);
    for (const qint64 roomNumber : changed)
        Q_EMIT toggled(roomNumber);
}

void FavoriteRooms::toggleFavoriteRoom(qint64 roomNumber)
{
    if (!m_preferences.isAvailable())
        return; // the stored list can't be read, so writing would lose it
    QStringList stored = m_preferences.texts(key).value_or(QStringList());
    const auto isThis = [roomNumber](const QString &text) { return readWholeNumber(text) == roomNumber; };
    // Removes duplicates of the room too. Texts that aren't numbers stay in the list.
    if (stored.removeIf(isThis) == 0)
        stored.append(QString::number(roomNumber));
    m_preferences.write(key, stored);
    loadFavoriteRooms();
}
