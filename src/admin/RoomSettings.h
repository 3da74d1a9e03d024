// The settings of a room, and how many staff and members it has and may have, as the service tells its staff.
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
    // These values hold when the service leaves something out.
    QString roomName;
    int roomNumber = 0;
    QString ownerName;
    QString createdAt; // both dates are texts to be shown as they are
    QString expiresAt;
    int maxParticipants = 50;
    QString roomImageUrl;

    // These two can't be changed here, but each save has to contain them, so they are saved as they were.
    bool sharedTalkEnabled = true;
    int voiceMessageMode = 0;

    int cameraMode = 0; // who may use a camera: 0 everybody, 1 members, 2 staff
    bool roomLocked = false;
    QString lockMessage;
    bool privateChatMembersOnly = false;
    QString welcomeMessage;
    QString description; // null when the service doesn't tell it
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

// For a form that will be saved. Also throws when a value is missing that a save has to contain: a guess in its place
// would be written into the room, and could open a locked one.
RoomSettings readRoomSettingsToChange(const QJsonValue &settings);

// The values that a save contains, under the service's names
QJsonObject savedValues(const RoomSettings &settings);

// Whether the service tells this value only for some rooms, or only to some of the staff.
bool isOptionalSetting(const QString &key);
