// The look of a room's chat: its background picture and its colours.
#pragma once

#include <QColor>
#include <QJsonObject>
#include <QtQml/qqmlregistration.h>

struct RoomTheme {
    Q_GADGET
    QML_VALUE_TYPE(roomTheme)
    Q_PROPERTY(int id MEMBER id)
    Q_PROPERTY(QString name MEMBER name)
    Q_PROPERTY(QString backgroundImage MEMBER backgroundImage)
    Q_PROPERTY(bool isDark MEMBER isDark)
    Q_PROPERTY(QColor primaryColor MEMBER primaryColor)
    Q_PROPERTY(QColor appBarColor MEMBER appBarColor)
    Q_PROPERTY(QColor appBarTextColor MEMBER appBarTextColor)
    Q_PROPERTY(QColor appBarIconColor MEMBER appBarIconColor)
    Q_PROPERTY(QColor inputBarColor MEMBER inputBarColor)
    Q_PROPERTY(QColor participantsBarColor MEMBER participantsBarColor)
    Q_PROPERTY(QColor participantsBarTextColor MEMBER participantsBarTextColor)
    Q_PROPERTY(QColor privateChatBarColor MEMBER privateChatBarColor)
    Q_PROPERTY(QColor privateChatBarTextColor MEMBER privateChatBarTextColor)
    Q_PROPERTY(QColor aiChatColor MEMBER aiChatColor)
    Q_PROPERTY(QColor aiChatTextColor MEMBER aiChatTextColor)
    Q_PROPERTY(QColor privateBubbleColor MEMBER privateBubbleColor)

public:
    // These values hold when a theme from the service leaves something out.
    int id = 1;
    QString name = "كلاسيكي";
    QString backgroundImage = "bgs0.png"; // in assets/background
    bool isDark = false;
    QColor primaryColor = 0x1976D2;
    QColor appBarColor = 0x1976D2;
    QColor appBarTextColor = 0xFFFFFF;
    QColor appBarIconColor = 0xFFFFFF;
    QColor inputBarColor = 0xFFFFFF;
    QColor participantsBarColor = 0x1976D2;
    QColor participantsBarTextColor = 0xFFFFFF;
    QColor privateChatBarColor = 0x1976D2;
    QColor privateChatBarTextColor = 0xFFFFFF;
    QColor aiChatColor = 0x9C27B0;
    QColor aiChatTextColor = 0xFFFFFF;
    QColor welcomeMessageColor = 0x4CAF50;
    QColor joinMessageColor = 0x2196F3;
    QColor alertMessageColor = 0xFF9800;
    // For older programs, which are sent the whole theme. Here, bubbles have only `privateBubbleColor`.
    QColor publicBubbleColor = 0xFFFFFF;
    QColor publicBubbleTextColor = 0x212121;
    QColor privateBubbleColor = 0xE3F2FD;
    QColor privateBubbleTextColor = 0x1565C0;
    QColor myBubbleColor = 0x1976D2;
    QColor myBubbleTextColor = 0xFFFFFF;

    bool operator==(const RoomTheme &) const = default;
};

// The program's own themes, numbered from 1.
const QList<RoomTheme> &roomThemePresets();
const RoomTheme &roomThemePreset(int number); // the first one for an unknown number

// For users who want a dark chat in every room.
const RoomTheme &darkModeRoomTheme();

// Throws a FailureError when a value has an unexpected type or a colour can't be read.
RoomTheme readRoomTheme(const QJsonObject &json);
QJsonObject roomThemeToJson(const RoomTheme &theme);
