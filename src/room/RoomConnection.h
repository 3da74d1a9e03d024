// The connection to the media server during one stay. It opens the connection, keeps it open, and
// tells who is in the room.
//
// The media room first tries to repair a broken connection by itself. The room is entered anew when that has taken 30
// seconds; or sooner, when the media room has given up while the service still answers, or when the service answers again
// after a silence, or from another network. That needs a fresh token; but when the service has none to give, the latest one is tried. After some
// minutes and three attempts this gives up. The other parts see it all as the same connection.
//
// Every person is reported by a signal of his own, including those who were in the room before the user, and those who
// came or left while the connection was broken. These signals come before the state becomes Connected. So whoever
// announces people must check the state first.
#pragma once

#include "base/Enumerations.h"
#include "room/Patience.h"
#include "room/Standing.h"
#include "room/Stopwatch.h"

class RoomConnection : public QObject
{
    Q_OBJECT

public:
    static constexpr int mostReconnectAttempts = 3;

    // Outside of rooms nobody is there, and nothing can be sent.
    RoomConnection(RoomNeeds &needs, const RoomJoin &join, LocalUser &user, Standing &standing);
    ~RoomConnection() override;

    // The two steps of entering the room. Each throws a FailureError.
    void prepareMediaRoom();
    Task<> connectMediaRoom();

    // Gives the media room to the caller, who has to close it. Its signals no longer arrive here.
    std::unique_ptr<MediaRoom> takeMediaRoom();

    RoomConnectionState state() const { return m_state; }
    bool wasConnected() const { return m_stay.isRunning(); } // stays true while the connection is broken
    bool isConnected() const { return m_state == RoomConnectionState::Connected; }
    int reconnectAttempt() const { return m_reconnectAttempt; } // "attempt 2 of 3"; 0 while they aren't counted
    qint64 roomSeconds() const { return m_stay.seconds(); }

    const QString &entryToken() const { return m_entryToken; } // the token that opened the present connection

    // Enters once more, with the latest token, although the connection is well. Whoever listens sees a reconnection.
    void enterOnceMore();
    bool wasBroken() const { return m_wasBroken; } // before the latest reconnection; otherwise no message was lost

    // To be called when the service has answered. It proves that the network isn't the reason for a broken connection.
    // When the computer has moved into another network, this is where it gets noticed.
    void markLiveness();

    // When the latest break was noticed, and the time since when messages may have been lost, both by Clock::elapsed().
    // The second lies up to 20 seconds earlier, as it takes that long to notice when only the media connection is dead.
    // Time in which the computer slept doesn't count.
    Clock::Duration brokenSince() const { return m_brokenSince; }
    Clock::Duration unsureSince() const { return m_unsureSince; }

    // Whether a person who is just being reported as joined was in the room when the user's connection broke. He hasn't
    // left, so he isn't announced as a newcomer.
    bool isReturning(const QString &identity) const { return m_awaited.contains(identity); }

    // The people in the room. The pointers are valid until the next event.
    const MediaParticipant *find(const QString &identity) const;
    QList<const MediaParticipant *> others() const;
    QStringList activeSpeakers() const;

    // Only for RoomMessages; everything else sends through that. Fails outside of rooms.
    Eventual<> send(const QByteArray &payload, const QString &topic, const QStringList &to,
                    MediaMessage::Delivery delivery);

    // For the microphone and cameras; null outside of rooms. After `reconnected(true)` it is another object, in which
    // nothing is published or watched yet.
    MediaRoom *media() const { return m_media.get(); }

    // The user can switch off the room's sound. That survives reconnections.
    bool roomAudioOff() const { return m_roomAudioOff; }
    void setRoomAudioOff(bool off);

Q_SIGNALS:
    void stateChanged();
    void connected(); // once in each stay
    void reconnected(bool isNewRoom);
    void becameKnown(); // to the others, see MediaRoom
    // The computer has slept, and for longer than anybody waits for a connection. The user may have forgotten that he is
    // here, so he must not be heard or seen any more.
    void slept();
    void lost(const QString &errorText); // the connection can't be repaired, so the session ends

    void participantJoined(const MediaParticipant &participant);
    void participantLeft(const MediaParticipant &participant);
    // He is connected anew, for instance after a restart of his program.
    void participantRenewed(const MediaParticipant &participant);
    void participantChanged(const MediaParticipant &participant); // his name, metadata or rights
    void tracksChanged(const MediaParticipant &participant);
    void activeSpeakersChanged();
    void messageReceived(const MediaMessage &message);
    void pictureArrived(const QString &identity, const QVideoFrame &picture); // of a camera that the user watches
    void picturesRefused(const QString &identity); // they are too large, so the camera is no longer watched
    void roomAudioOffChanged();

private:
    void setState(RoomConnectionState state, int attempt = 0);
    void noticeSleep();
    void listenTo(MediaRoom &room);
    void onMediaStateChanged();
    void onBroken();
    void onRoomDisconnected(MediaRoom::End reason);
    void onRoomConnected(bool isNewRoom);
    void onParticipantJoined(const MediaParticipant &participant);
    void onParticipantLeft(const MediaParticipant &participant);
    void replaceMediaRoom(std::unique_ptr<MediaRoom> next);

    struct Setback {
        QString reason; // for the user
        bool isFinal = false; // the service doesn't let him in any more
    };

    Task<> recover(int attempt);
    Task<> changeMediaRoom();
    Task<std::optional<Setback>> enterAnew();
    Task<> closeMediaRoom();
    Task<> joinWithLatestToken();
    QString reasonOf(Failure failure) const;

    RoomNeeds &m_needs;
    Clock &m_clock;
    const RoomJoin m_join;
    LocalUser &m_user;
    Standing &m_standing;

    std::unique_ptr<MediaRoom> m_media;
    QString m_entryToken;
    RoomConnectionState m_state = RoomConnectionState::Disconnected;
    int m_reconnectAttempt = 0; // as shown
    int m_attempt = 1;
    bool m_wasBroken = false;
    Clock::Duration m_brokenSince = {};
    Clock::Duration m_unsureSince = {};
    // The times of the last five beats, which come every five seconds unless the computer sleeps
    QList<Clock::Duration> m_beats;
    Clock::Timer m_beating;
    qint64 m_awakeAt = 0; // in ms since the epoch
    std::optional<Clock::Duration> m_wokeAt; // from a long sleep
    QHash<QString, Clock::Duration> m_awaited; // when each of them was lost from sight
    Patience m_patience;
    bool m_roomAudioOff = false;
    Stopwatch m_stay;

    Scope m_recovery; // runs while the connection is broken or changed
};

// Leaves the media room. Waits for the server's confirmation no longer than `limit`.
Task<> disconnectMediaRoom(Clock &clock, std::unique_ptr<MediaRoom> room,
                           Clock::Duration limit = std::chrono::seconds(3));
