// One person in the room, as lists and menus show him.
#pragma once

#include <QQmlEngine>

class ParticipantView
{
    Q_GADGET
    QML_VALUE_TYPE(participantView)
    Q_PROPERTY(QString identity MEMBER identity)
    Q_PROPERTY(QString name MEMBER name)
    Q_PROPERTY(bool isLocal MEMBER isLocal)
    Q_PROPERTY(int role MEMBER role)

public:
    QString identity = {};
    QString name = {};
    bool isLocal = false;
    int role = 0; // see RoomRoles

    bool operator==(const ParticipantView &) const = default;
};
