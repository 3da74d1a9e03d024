// One of the three lists of rooms: its rows, or what is shown in their place.
#pragma once

#include "browse/RoomRows.h"

class SegmentPage : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("RoomListTabs has them")
    Q_PROPERTY(Body body READ body NOTIFY changed)
    Q_PROPERTY(bool hasErrorBanner READ hasErrorBanner NOTIFY changed)
    Q_PROPERTY(RoomRows *rows READ rows CONSTANT)

public:
    enum Body {
        Loading,
        LoadError,
        Rooms,
        CountryPicker,
        NoRooms,
        NoRoomsForCountry,
        NoFavorites,
        // No such room is known, but not all rooms are loaded
        Incomplete
    };
    Q_ENUM(Body)

    SegmentPage(LoadedRooms &rooms, FavoriteRooms &favorites) : m_rows(rooms, favorites) {}

    RoomRows *rows() { return &m_rows; }
    const RoomRows *rows() const { return &m_rows; }

    Body body() const { return m_body; }
    bool hasErrorBanner() const { return m_hasErrorBanner; } // shown above the rooms
    void show(Body body, bool hasErrorBanner)
    {
        if (m_body == body && m_hasErrorBanner == hasErrorBanner)
            return;
        m_body = body;
        m_hasErrorBanner = hasErrorBanner;
        Q_EMIT changed();
    }

Q_SIGNALS:
    void changed();

private:
    RoomRows m_rows;
    Body m_body = Loading;
    bool m_hasErrorBanner = false;
};
