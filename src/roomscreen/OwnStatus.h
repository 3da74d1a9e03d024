// The status that the user shows the others in the room, such as "away" or "busy".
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

    // The icon for a status, also for one of another program that isn't known here.
    Q_INVOKABLE static QString icon(const QString &status);
    Q_INVOKABLE static QColor color(const QString &status);

    void showStatusDialog();

private:
    Task<> chooseStatus();

    const Ui &m_ui;
    RoomController &m_room;
    Scope m_choosing;
};
