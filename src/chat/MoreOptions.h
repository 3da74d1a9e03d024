// What can be sent besides texts. Each feature offers its own by a door; here it is only said which, and in what order.
#pragma once

#include "room/RoomController.h"

class MoreOptions : public QObject, public AppWide<MoreOptions>
{
    Q_OBJECT
    QML_ELEMENT
    QML_SINGLETON

public:
    MoreOptions(const Ui &ui, RoomController &room) : m_ui(ui), m_room(room) {}

    Q_INVOKABLE void open() { m_room.session().flows().run(ask()); }

private:
    Task<> ask();

    const Ui m_ui;
    RoomController &m_room;
};
