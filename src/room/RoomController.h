// The room that the user is in, as all screens see it.
//
// A front, not a store: what there is to know of a room lies in the parts of the present session (RoomSession), and
// outside a room in those of an empty one, so views bind to them without asking whether there is a room. Kept here
// is only what is set before a join, or read after a stay.
#pragma once

#include "base/AppWide.h"
#include "room/RoomSession.h"

class RoomController : public QObject, public AppWide<RoomController>
{
    Q_OBJECT
    QML_ELEMENT
    QML_SINGLETON
    Q_PROPERTY(Tavu::RoomConnectionState connectionState READ connectionState NOTIFY changed)
    Q_PROPERTY(int reconnectEpisodeCount READ reconnectEpisodeCount NOTIFY changed)
    Q_PROPERTY(int mostReconnectAttempts READ mostReconnectAttempts CONSTANT)
    Q_PROPERTY(qint64 roomNumber READ roomNumber NOTIFY changed)
    Q_PROPERTY(QString roomName READ currentRoomDisplayName NOTIFY changed)

    // The present room's parts
    Q_PROPERTY(LocalUser *localUser READ localUser NOTIFY sessionChanged)
    Q_PROPERTY(Participants *participants READ participants NOTIFY sessionChanged)
    Q_PROPERTY(Floor *floor READ floor NOTIFY sessionChanged)
    Q_PROPERTY(OwnCamera *ownCamera READ ownCamera NOTIFY sessionChanged)
    Q_PROPERTY(CameraViewers *cameraViewers READ cameraViewers NOTIFY sessionChanged)
    Q_PROPERTY(WatchedCameras *watchedCameras READ watchedCameras NOTIFY sessionChanged)
    Q_PROPERTY(SpeakingTime *speakingTime READ speakingTime NOTIFY sessionChanged)
    Q_PROPERTY(ChatTemplate *chatTemplate READ chatTemplate NOTIFY sessionChanged)

public:
    explicit RoomController(RoomNeeds needs, QObject *parent = nullptr);
    ~RoomController() override;

    // At start. The feature is told of every room from then on.
    void addFeature(RoomFeature &feature) { m_needs.features.append(&feature); }

    RoomConnectionState connectionState() const;
    bool isInRoom() const; // connected, or trying to be so again
    int reconnectEpisodeCount() const { return m_session->connection().reconnectEpisodeCount(); }
    static int mostReconnectAttempts() { return RoomConnection::mostReconnectAttempts; }
    RoomSession &session() const { return *m_session; }
    LocalUser *localUser() const { return &m_session->localUser(); }
    Participants *participants() const { return &m_session->participants(); }
    Floor *floor() const { return &m_session->floor(); }
    OwnCamera *ownCamera() const { return &m_session->ownCamera(); }
    CameraViewers *cameraViewers() const { return &m_session->cameraViewers(); }
    WatchedCameras *watchedCameras() const { return &m_session->watchedCameras(); }
    SpeakingTime *speakingTime() const { return &m_session->speakingTime(); }
    Mutes *mutes() const { return &m_session->mutes(); }
    ChatLog *chatLog() const { return &m_session->chatLog(); }
    ChatTemplate *chatTemplate() const { return &m_session->chatTemplate(); }

    // Set before a join
    void setOwnAvatar(const QString &address); // also in a room
    void setRoomDetails(bool isPremium, const QString &description);
    const QString &defaultAvatarUrl() const { return m_join.avatarUrl; }
    bool roomIsPremium() const { return m_roomIsPremium; }
    const QString &roomDescription() const { return m_roomDescription; }

    // Whether the user is in the room now; if not, the fields below say why. Leaves the room where he was, and ends
    // an older call that is still on the way.
    Task<bool> connectToRoom(QString displayName, QString roomName, qint64 roomNumber,
                             bool rejoinAfterRestart = false, bool keepFloor = false);

    // Done when the media room is closed, in three seconds at most. The service is told after that, by itself. Not for
    // code that belongs to the session: that says RoomSession::over.
    Eventual<> leaveRoom() { return leave(std::chrono::seconds(1)); }
    // The same by the user's own wish, with more patience for those reports.
    Q_INVOKABLE void exitRoom() { leave(std::chrono::seconds(3)); }

    // What the screen tells: it stands; its window was hidden; it is back.
    Q_INVOKABLE void reportRoomShown();
    void enterBackground();
    void resumeForeground();

    qint64 roomNumber() const { return m_join.roomNumber; } // 0 without a room
    const QString &roomName() const { return m_join.roomName; }
    QString currentRoomDisplayName() const;                         // "Room 77" when it has no name
    const QString &displayName() const { return m_join.displayName; } // stays after the room

    // What went wrong last, until the user has read it: in a join, or when the stay ended by itself.
    const QString &errorText() const { return m_errorText; }
    void setErrorText(const QString &text);

    // Of the last join that failed
    const QString &lastConnectErrorCode() const { return m_lastConnectErrorCode; }   // "W1105"
    const QString &lastConnectErrorNotes() const { return m_lastConnectErrorNotes; } // for the log
    const QDateTime &restrictionEndsAt() const { return m_restrictionEndsAt; }

    // Why the user was sent away, until he has read it.
    const QString &removalNotice() const { return m_removalNotice; }
    void setRemovalNotice(const QString &notice);

Q_SIGNALS:
    void changed();
    void sessionChanged();

private:
    struct Refusal;

    Task<> enter(RoomJoin join, Eventual<bool> joined);
    Task<> tryToEnter(RoomJoin join);
    Task<> connectMediaRoom(RoomJoin join);
    void giveUpAttempt();
    void fail(const Refusal &refusal, const RoomJoin &join);
    Eventual<> leave(Clock::Duration patience);
    void setSession(std::unique_ptr<RoomSession> session);
    void endSession(Clock::Duration patience);
    Task<> close(RoomSession::End end, Clock::Duration patience, Eventual<> closed);
    void forgetRoom();

    RoomNeeds m_needs;
    LeaveReports m_reports;

    RoomJoin m_join; // the present one, or the latest
    bool m_isEntering = false;
    bool m_isInBackground = false;
    bool m_roomIsPremium = false;
    QString m_roomDescription;

    QString m_errorText;
    QString m_lastConnectErrorCode;
    QString m_lastConnectErrorNotes;
    QDateTime m_restrictionEndsAt;
    QString m_removalNotice;

    std::unique_ptr<RoomSession> m_session;
    Eventual<bool> m_joined; // of the present attempt
    Eventual<> m_closed;     // the latest media room
    Scope m_leaving;
    Scope m_attempt;
};
