// One private conversation, as the list shows it.
#pragma once

#include <QQmlEngine>

class PrivateConversation
{
    Q_GADGET
    QML_VALUE_TYPE(privateConversation)
    Q_PROPERTY(QString peerIdentity MEMBER peerIdentity)
    Q_PROPERTY(QString peerName MEMBER peerName)
    Q_PROPERTY(QString avatarUrl MEMBER avatarUrl)
    Q_PROPERTY(QString lastText MEMBER lastText)
    Q_PROPERTY(int unreadCount MEMBER unreadCount)
    Q_PROPERTY(bool isOnline MEMBER isOnline)
    Q_PROPERTY(bool isBlocked MEMBER isBlocked)

public:
    QString peerIdentity = {};
    QString peerName = {};
    QString avatarUrl = {};
    QString lastText = {};
    int unreadCount = 0;
    bool isOnline = false; // the other member is in the room
    bool isBlocked = false;

    bool operator==(const PrivateConversation &) const = default;
};
