// The rooms that the user marked with a star, kept on this computer.
#pragma once

#include "platform/Preferences.h"

#include <QObject>
#include <QSet>

class FavoriteRooms : public QObject
{
    Q_OBJECT

public:
    explicit FavoriteRooms(Preferences &preferences, QObject *parent = nullptr);

    const QSet<qint64> &roomNumbers() const { return m_roomNumbers; }
    bool contains(qint64 roomNumber) const { return m_roomNumbers.contains(roomNumber); }

    // Changes only this room in the stored list.
    void toggleFavoriteRoom(qint64 roomNumber);

    void loadFavoriteRooms(); // again when another account is signed in

Q_SIGNALS:
    void toggled(qint64 roomNumber);

private:
    Preferences &m_preferences;
    QSet<qint64> m_roomNumbers;
};
