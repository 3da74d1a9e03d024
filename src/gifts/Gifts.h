// The gifts in the room that the user is in. `Parts` are made with the room's session and deleted with it.
#pragma once

#include "gifts/Celebrations.h"
#include "gifts/GiftSending.h"
#include "room/RoomFeature.h"
#include "room/Stay.h"

class Pictures;

class Gifts : public QObject, public RoomFeature, public AppWide<Gifts>
{
    Q_OBJECT
    QML_ELEMENT
    QML_SINGLETON
    Q_PROPERTY(Celebrations *celebrations READ celebrations NOTIFY roomChanged)

public:
    Gifts(const Ui &ui, Pictures &pictures, GiftCatalog &catalog, GiftWallet &wallet, GiftSending &sending,
          RoomController &room);

    GiftEvents &events() const { return m_parts->events; }
    Celebrations *celebrations() const { return &m_parts->celebrations; }

    // Nobody would see a celebration while the window is hidden.
    void wentToBackground() override { setInBackground(true); }
    void returned() override { setInBackground(false); }

Q_SIGNALS:
    void roomChanged();

private:
    struct Parts {
        Parts(const Ui &ui, Pictures &pictures, GiftCatalog &catalog, GiftWallet &wallet, RoomSession &session);

        Task<> keepUpToDate(Clock &clock, GiftWallet &wallet);

        GiftEvents events;
        Celebrations celebrations;
        Scope flows;
    };

    void setInBackground(bool inBackground);

    bool m_isInBackground = false;
    const Stay<Parts> m_parts;
};
