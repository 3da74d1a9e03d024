// How a room is set, and how many of its staff and members there are and may be, as the service tells its staff.
#pragma once

#include <QJsonObject>
#include <QtQml/qqmlregistration.h>

struct RoomSettings {
    Q_GADGET
    QML_VALUE_TYPE(roomSettings)
    Q_PROPERTY(int cameraMode MEMBER cameraMode)
    Q_PROPERTY(bool roomLocked MEMBER roomLocked)
    Q_PROPERTY(QString lockMessage MEMBER lockMessage)
    Q_PROPERTY(bool privateChatMembersOnly MEMBER privateChatMembersOnly)
    Q_PROPERTY(bool switchLoginEnabled MEMBER switchLoginEnabled)
    Q_PROPERTY(QString welcomeMessage MEMBER welcomeMessage)
    Q_PROPERTY(QString description MEMBER description)
    Q_PROPERTY(QString roomImageUrl MEMBER roomImageUrl)
    Q_PROPERTY(int chatTemplate MEMBER chatTemplate)

public:
    // What the service leaves out is as here.
    QString roomName;
    int roomNumber = 0;
    QString ownerName;
    QString createdAt; // both as the service writes them for people
    QString expiresAt;
    int maxParticipants = 50;
    QString roomImageUrl;

    bool sharedTalkEnabled = true;
    int voiceMessageMode = 0;
    int cameraMode = 0; // 0: all may, 1: members, 2: staff
    bool roomLocked = false;
    QString lockMessage;
    bool privateChatMembersOnly = false;
    QString welcomeMessage;
    QString description; // null when the service doesn't tell
    int talkTimeVisitor = 60; // in seconds
    int talkTimeMember = 120;
    int talkTimeAdmin = 300;
    int chatTemplate = 1;
    bool switchLoginEnabled = false;

    int maxAdmin = 10;
    int maxMember = 50;
    int maxTp4 = 10; // of role 4, the blue supervisors
    int maxTp5 = 10; // of role 5, the green ones
    int currentAdmins = 0;
    int currentMembers = 0;
    int currentTp4 = 0;
    int currentTp5 = 0;

    bool operator==(const RoomSettings &) const = default;
};

// Throws FailureError when a value can't be read.
RoomSettings readRoomSettings(const QJsonValue &settings);

// The same for who changes them. It throws also when a value is missing that a save must name: a guess would be written back
// into the room, and could open a locked one.
RoomSettings readRoomSettingsToChange(const QJsonValue &settings);

// What a save names, as the service calls it
QJsonObject savedValues(const RoomSettings &settings);
