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
    Q_PROPERTY(QString avatarUrl MEMBER avatarUrl)
    Q_PROPERTY(QString accountType MEMBER accountType)

public:
    QString identity = {};
    QString name = {};
    bool isLocal = false;
    int role = 0; // see RoomRoles
    QString avatarUrl = {};
    QString accountType = {};  // "P" premium, "R" registered, or nothing
    bool roomAudioOff = false; // he has switched the room's sound off for himself

    bool isRegistered() const { return accountType == "P" || accountType == "R"; }

    bool operator==(const ParticipantView &) const = default;
};
