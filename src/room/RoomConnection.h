// The way to the media server during one stay: opens it, keeps it open, and tells who is there.
//
// The media room takes up a broken connection by itself. Here are the limits to that: after 30 seconds, or sooner
// when it has given up and the service still answers, or the service answers again after a silence, the room is
// entered anew with a fresh token, three times at most. For everybody else it stays the same connection. A media server
// that is away while the service answers is waited for: minutes, if need be.
//
// People are told one by one, also those who were there before the user, and those who came and went while the
// connection was broken. All of that happens before the state becomes Connected, so whoever announces people looks
// at the state first.
#pragma once

#include "base/Enumerations.h"
#include "room/LocalUser.h"
#include "room/RoomNeeds.h"
#include "room/Stopwatch.h"

class RoomConnection : public QObject
{
    Q_OBJECT

public:
    static constexpr int mostReconnectAttempts = 3;

    // `join` without a room number: no room, nobody there, nothing to send to.
    RoomConnection(RoomNeeds &needs, const RoomJoin &join, const RoomTokenResult &grant, LocalUser &user);
    ~RoomConnection() override;

    // The two steps of entering. Each throws a FailureError.
    void prepareMediaRoom();
    Task<> connectMediaRoom();

    // Hands the media room over to whoever closes it; nothing is heard of it any more.
    std::unique_ptr<MediaRoom> takeMediaRoom();

    RoomConnectionState state() const { return m_state; }
    bool wasConnected() const { return m_stay.isRunning(); } // also while the connection is broken
    bool isConnected() const { return m_state == RoomConnectionState::Connected; }
    int reconnectEpisodeCount() const { return m_reconnectEpisodeCount; } // "attempt 2 of 3"; 0 when connected
    QString mediaServer() const { return m_mediaServer.toString(); }
    qint64 roomSeconds() const { return m_stay.seconds(); }

    // The credential for the service's floor calls.
    const QString &roomToken() const { return m_roomToken; }
    const QString &entryToken() const { return m_entryToken; } // the one that opened the present connection

    // Asks the service anew what the user may do here, and whether he may be here at all.
    Task<> renewToken();

    // The service has answered, so a broken connection isn't for want of a network.
    void markLiveness();

    // When the connection was last seen to break, by Clock::elapsed(). What was sent up to 20 seconds before may be lost:
    // when only the media's way dies, nobody notices any sooner. Time in which the computer slept doesn't count.
    Clock::Duration brokenSince() const { return m_brokenSince; }
    Clock::Duration unsureSince() const { return m_unsureSince; }

    // Who was there when the user's connection broke and comes back only after it: he hasn't left, and is no newcomer.
    // To be asked when he is told to have joined.
    bool isReturning(const QString &identity) const { return m_awaited.contains(identity); }

    // Who is there. Pointers are valid until the next event.
    const MediaParticipant *find(const QString &identity) const;
    QList<const MediaParticipant *> others() const;
    QStringList activeSpeakers() const;

    // Use RoomMessages. Fails while there is no room.
    Eventual<> send(const QByteArray &payload, const QString &topic, const QStringList &to,
                    MediaMessage::Delivery delivery);

    // For microphone and cameras; null outside a room. After `reconnected(true)` it is another one, in which nothing
    // is published or watched yet.
    MediaRoom *media() const { return m_media.get(); }

    // The user may switch the room's sound off. That holds over every reconnection.
    bool roomAudioOff() const { return m_roomAudioOff; }
    void setRoomAudioOff(bool off);

Q_SIGNALS:
    void stateChanged();
    void connected(); // once
    void reconnected(bool isNewRoom);
    void lost(const QString &errorText); // for good; the session ends

    void participantJoined(const MediaParticipant &participant);
    void participantLeft(const MediaParticipant &participant);
    void participantRenewed(const MediaParticipant &participant); // he is there with another connection
    void participantChanged(const MediaParticipant &participant); // name, metadata or rights
    void tracksChanged(const MediaParticipant &participant);
    void activeSpeakersChanged();
    void messageReceived(const MediaMessage &message);
    void pictureArrived(const QString &identity, const QVideoFrame &picture); // of a camera that is watched
    void picturesRefused(const QString &identity); // they are too large, so it isn't watched any more
    void roomAudioOffChanged();

private:
    void setState(RoomConnectionState state, int episode = 0);
    void takeToken(const RoomTokenResult &grant);
    void takeAddresses(const RoomTokenResult &grant);
    void listenTo(MediaRoom &room);
    void onMediaStateChanged();
    void onRoomDisconnected(MediaRoom::End reason);
    void onRoomConnected(bool isNewRoom);
    void onParticipantJoined(const MediaParticipant &participant);
    void onParticipantLeft(const MediaParticipant &participant);
    void replaceMediaRoom(std::unique_ptr<MediaRoom> next);

    Task<> recover();
    Task<> waitForMediaRoom();
    Task<std::optional<QString>> reconnectWithFreshToken(int attempt);
    Task<std::optional<QString>> enterAnew();
    Task<RoomTokenResult> requestFreshToken();
    bool serviceAnswers() const;
    QString reasonOf(Failure failure) const;
    Task<> keepTokenFresh();
    Clock::Duration timeUntilRefresh() const;

    RoomNeeds &m_needs;
    Clock &m_clock;
    const RoomJoin m_join;
    LocalUser &m_user;

    std::unique_ptr<MediaRoom> m_media;
    QUrl m_mediaServer;
    QString m_roomToken;
    QString m_entryToken;
    RoomConnectionState m_state = RoomConnectionState::Disconnected;
    int m_reconnectEpisodeCount = 0;
    std::optional<Clock::Duration> m_lastLivenessAt;
    Clock::Duration m_brokenSince = {};
    Clock::Duration m_unsureSince = {};
    QList<Clock::Duration> m_beats; // when the last five were, five seconds apart while the program runs
    Clock::Timer m_beating;
    QHash<QString, Clock::Duration> m_awaited; // since when
    std::optional<Clock::Duration> m_lastReconnectAttemptAt;
    std::optional<Clock::Duration> m_mediaGaveUpAt;
    bool m_isNetworkBack = false; // while the connection is still broken
    Eventual<std::optional<RoomTokenResult>> m_fresh; // nothing: ask anew
    bool m_roomAudioOff = false;
    Stopwatch m_stay;

    Scope m_refreshing;
    Scope m_recovery; // while the connection is broken
};

// Leaves it, but waits no longer than the limit until the server knows.
Task<> disconnectMediaRoom(Clock &clock, std::unique_ptr<MediaRoom> room,
                           Clock::Duration limit = std::chrono::seconds(3));
