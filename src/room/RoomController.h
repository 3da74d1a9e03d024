// The room that the user is in, as all screens see it.
#pragma once

#include "base/AppWide.h"
#include "base/Enumerations.h"
#include "room/RoomTokens.h"
#include "services/SecureSessionStore.h"

class RoomController : public QObject, public AppWide<RoomController>
{
    Q_OBJECT
    QML_ELEMENT
    QML_SINGLETON
    Q_PROPERTY(Tavu::RoomConnectionState connectionState READ connectionState NOTIFY changed)
    Q_PROPERTY(qint64 roomNumber READ roomNumber NOTIFY changed)
    Q_PROPERTY(QString roomName READ roomName NOTIFY changed)

public:
    RoomController(const Translations &texts, SecureSessionStore &sessionStore, RoomTokens &tokens,
                   QObject *parent = nullptr);

    RoomConnectionState connectionState() const { return m_connectionState; }
    bool isInRoom() const; // connected, or trying to be so again

    // Set before a join
    void setOwnAvatar(const QString &address) { m_defaultAvatarUrl = address; }
    void setRoomDetails(bool isPremium, const QString &description);
    const QString &defaultAvatarUrl() const { return m_defaultAvatarUrl; }
    bool roomIsPremium() const { return m_roomIsPremium; }
    const QString &roomDescription() const { return m_roomDescription; }

    // Whether the user is in the room now; if not, the fields below say why. A newer call ends an older one.
    Task<bool> connectToRoom(QString displayName, QString roomName, qint64 roomNumber);
    Eventual<> leaveRoom();
    Q_INVOKABLE void exitRoom() { leaveRoom(); }

    qint64 roomNumber() const { return m_roomNumber; } // 0 without a room
    const QString &roomName() const { return m_roomName; }
    const QString &displayName() const { return m_displayName; }

    // Of the last join that failed
    const QString &errorText() const { return m_errorText; }
    const QString &lastConnectErrorCode() const { return m_lastConnectErrorCode; }   // "W1105"
    const QString &lastConnectErrorNotes() const { return m_lastConnectErrorNotes; } // for the log
    const QDateTime &restrictionEndsAt() const { return m_restrictionEndsAt; }

Q_SIGNALS:
    void changed();

private:
    void setConnectionState(RoomConnectionState state);
    Task<> connect(Eventual<bool> joined);
    void fail(const QString &code, const QString &text, const QString &notes);
    void forgetRoom();

    const Translations &m_texts;
    SecureSessionStore &m_sessionStore;
    RoomTokens &m_tokens;

    RoomConnectionState m_connectionState = RoomConnectionState::Disconnected;
    QString m_defaultAvatarUrl;
    bool m_roomIsPremium = false;
    QString m_roomDescription;
    qint64 m_roomNumber = 0;
    QString m_roomName;
    QString m_displayName;

    QString m_errorText;
    QString m_lastConnectErrorCode;
    QString m_lastConnectErrorNotes;
    QDateTime m_restrictionEndsAt;

    Eventual<bool> m_joined; // of the present attempt
    Scope m_attempt;
};
