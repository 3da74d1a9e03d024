// The gifts in the room that the user is in. Its parts belong to one stay, as those of the room do.
#pragma once

#include "gifts/GiftEvents.h"
#include "gifts/GiftSending.h"
#include "room/Stay.h"

class Gifts : public QObject, public AppWide<Gifts>
{
    Q_OBJECT
    QML_ELEMENT
    QML_SINGLETON

public:
    Gifts(const Ui &ui, GiftCatalog &catalog, GiftWallet &wallet, GiftSending &sending, RoomController &room);

    GiftEvents &events() const { return m_parts->events; }

Q_SIGNALS:
    void roomChanged();

private:
    struct Parts {
        Parts(Clock &clock, GiftCatalog &catalog, GiftWallet &wallet, RoomSession &session);

        Task<> keepUpToDate(Clock &clock, GiftWallet &wallet);

        GiftEvents events;
        Scope flows;
    };

    const Stay<Parts> m_parts;
};
