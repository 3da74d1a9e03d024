// The room that the user is in, for all screens.
//
// It is a front for the present session (RoomSession), whose parts hold all data of the room. Outside of rooms there
// is an empty session, so views can always bind to its parts. The controller itself only keeps what is set before
// entering or read after leaving.
#pragma once

#include "base/AppWide.h"
#include "room/RoomSession.h"

// Why the user couldn't enter a room: for himself, and for the service's records.
struct RoomRefusal {
    QString code = {}; // the program's own, such as "W1105"
    QString phase = {}; // what failed
    QString errorText = {};
    QString notes = {}; // for the log
    QString serviceCode = {}; // such as "room_full"
    QString detail = {}; // what people have written about it
    QDateTime restrictionEndsAt = {};
};

class RoomController : public QObject, public AppWide<RoomController>
{
    Q_OBJECT
    QML_ELEMENT
    QML_SINGLETON
    Q_PROPERTY(Tavu::RoomConnectionState connectionState READ connectionState NOTIFY changed)
    Q_PROPERTY(int reconnectAttempt READ reconnectAttempt NOTIFY changed)
    Q_PROPERTY(int mostReconnectAttempts READ mostReconnectAttempts CONSTANT)
    Q_PROPERTY(qint64 roomNumber READ roomNumber NOTIFY changed)
    Q_PROPERTY(QString roomName READ currentRoomDisplayName NOTIFY changed)

    // The parts of the present session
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

    // To be called at the program's start. From then on the feature is told of every room.
    void addFeature(RoomFeature &feature) { m_needs.features.append(&feature); }

    RoomConnectionState connectionState() const;
    bool isInRoom() const; // connected, or about to be so again
    int reconnectAttempt() const { return m_session->connection().reconnectAttempt(); }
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

    // Set before entering a room
    void setOwnAvatar(const QString &address); // can also be changed in the room
    void setRoomDetails(bool isPremium, const QString &description);
    const QString &defaultAvatarUrl() const { return m_join.avatarUrl; }
    bool roomIsPremium() const { return m_roomIsPremium; }
    const QString &roomDescription() const { return m_roomDescription; }

    // Enters a room. Returns whether the user is in it; if not, the properties below tell why. It leaves the previous
    // room first, and cancels an earlier call that is still running. RoomJoin.h tells what the last two mean.
    Task<bool> connectToRoom(QString displayName, QString roomName, qint64 roomNumber, bool isSilent = false,
                             bool wasHeard = false);

    // Leaves the room. The result is set when the media room is closed, after three seconds at most; the reports to the
    // service go on by themselves. Code that belongs to the session must not call this, as it would delete itself: it
    // emits RoomSession::over instead.
    Eventual<> leaveRoom() { return leave(std::chrono::seconds(1)); }
    // The same when the user himself wants to leave. The reports are then given more time.
    Q_INVOKABLE void exitRoom() { leave(std::chrono::seconds(3)); }
    // The same at the program's end. It also waits for the reports, and for those of rooms that he has left before.
    Task<> leaveAndReport();

    // The room's screen calls these: when it is shown, when its window was hidden, and when the window is back.
    Q_INVOKABLE void reportRoomShown();
    void enterBackground();
    void resumeForeground();

    qint64 roomNumber() const { return m_join.roomNumber; } // 0 outside of rooms
    const QString &roomName() const { return m_join.roomName; }
    QString currentRoomDisplayName() const; // "Room 77" when the room has no name
    const QString &displayName() const { return m_join.displayName; } // stays after leaving

    // The latest error, until the user has read it: why he couldn't enter, or why his stay has ended.
    const QString &errorText() const { return m_errorText; }
    void setErrorText(const QString &text);

    // Details of the latest attempt to enter, when that has failed
    const QString &lastConnectErrorCode() const { return m_refusal.code; }
    const QString &refusalCode() const { return m_refusal.serviceCode; }
    const QString &refusalDetail() const { return m_refusal.detail; }
    const QDateTime &restrictionEndsAt() const { return m_refusal.restrictionEndsAt; }

    // Why the staff have removed the user, until he has read it.
    const QString &removalNotice() const { return m_removalNotice; }
    void setRemovalNotice(const QString &notice);

Q_SIGNALS:
    void changed();
    void sessionChanged();

private:
    Task<> enter(RoomJoin join, Eventual<bool> joined);
    Task<> tryToEnter(RoomJoin join);
    Task<> connectMediaRoom(RoomJoin join);
    void giveUpAttempt();
    void fail(const RoomRefusal &refusal, const RoomJoin &join);
    Eventual<> leave(Clock::Duration patience);
    void setSession(std::unique_ptr<RoomSession> session);
    void endSession(Clock::Duration patience);
    Task<> close(RoomSession::End end, Clock::Duration patience, Eventual<> closed);
    void forgetRoom();

    RoomNeeds m_needs;
    LeaveReports m_reports;

    RoomJoin m_join; // of the present room, or of the latest one
    bool m_isEntering = false; // until the connection of the new session can tell its own state
    bool m_isInBackground = false;
    bool m_roomIsPremium = false;
    QString m_roomDescription;

    QString m_errorText;
    RoomRefusal m_refusal;
    QString m_removalNotice;

    std::unique_ptr<RoomSession> m_session;
    Eventual<bool> m_joined; // result of the running attempt
    Eventual<> m_closed; // set when the latest media room is closed
    Scope m_leaving;
    Scope m_attempt;
};
