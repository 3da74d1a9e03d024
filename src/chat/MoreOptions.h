// What can be sent besides texts. Each feature offers its own through a door; this only lists them in order.
#pragma once

#include "room/RoomController.h"

class MoreOptions : public QObject, public AppWide<MoreOptions>
{
    Q_OBJECT
    QML_ELEMENT
    QML_SINGLETON
    // Each {door, icon, color, text, active, muted, canBeHeld, isReady}. `isReady` is false for a tile that can't be
    // chosen any more, and missing otherwise.
    Q_PROPERTY(QVariantList tiles READ tiles NOTIFY changed)

public:
    MoreOptions(const Ui &ui, RoomController &room);

    // The emoji are among them where their own button has no room.
    Q_INVOKABLE void open(bool withEmoji = false);
    const QVariantList &tiles() const { return m_tiles; }

Q_SIGNALS:
    void changed();
    void emojiChosen();

private:
    QVariantList offered() const;
    void refresh();
    Task<> ask();

    const Ui m_ui;
    RoomController &m_room;
    bool m_hasEmoji = false;
    QVariantList m_tiles; // of the sheet that is open, or was last
};
