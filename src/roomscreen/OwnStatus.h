// What the user tells the others of himself while he is in a room: away, busy ..
#pragma once

#include "base/AppWide.h"
#include "room/RoomController.h"
#include "ui/Ui.h"

class OwnStatus : public QObject, public AppWide<OwnStatus>
{
    Q_OBJECT
    QML_ELEMENT
    QML_SINGLETON

public:
    OwnStatus(const Ui &ui, RoomController &room);

    // For badges. Other programs may know more of them.
    Q_INVOKABLE static QString icon(const QString &status);
    Q_INVOKABLE static QColor color(const QString &status);

    void showStatusDialog();

private:
    Task<> chooseStatus();

    const Ui &m_ui;
    RoomController &m_room;
    Scope m_choosing;
};
