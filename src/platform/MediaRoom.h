// A media room: who is in it, who speaks, and the messages, sound and pictures that go through it.
//
// Each object is one stay in a room. Connect to its signals, then join(). Deleting the object leaves the room.
// It may be used only on the thread that made it, which also gets the signals; MediaSound alone may be used
// on another.
//
// A connection that breaks is taken up again by itself (Reconnecting, then Connected). Members who stayed
// are not reported as gone and back. What the user published, muted, watched or switched off stays as it
// was.
#pragma once

#include "base/Failure.h"
#include "base/Task.h"

#include <QDateTime>
#include <QHash>
#include <QObject>
#include <QSet>
#include <QSize>
#include <QStringList>
#include <QUrl>

#include <functional>
#include <memory>
#include <unordered_map>

class MediaSound;
class QVideoFrame;

struct MediaTrack {
    enum Source { Other, Camera, Microphone, Screen, ScreenSound }; // the media engine's numbers: keep the order

    QString sid = {};
    Source source = Other;
    bool isSound = true; // otherwise pictures
    bool muted = false;
    bool arrives = false; // its sound or picture reaches us; for the user's own track: the others can get it

    bool operator==(const MediaTrack &) const = default;
};

struct MediaParticipant {
    enum Quality { Lost, Poor, Good, Excellent };

    QString identity = {};
    QString sid = {}; // of his connection: it changes when his program comes in again
    QString name = {};
    QString metadata = {}; // stamped by the service; a member can't change it
    QHash<QString, QString> attributes = {};
    QDateTime joinedAt = {}; // invalid when the server doesn't tell
    bool mayPublish = true;
    Quality quality = Excellent;
    QList<MediaTrack> tracks = {};
    bool hasHungUp = false; // he has left for good; who is gone without this may only have lost his connection

    bool operator==(const MediaParticipant &) const = default;
    const MediaTrack *track(MediaTrack::Source source) const;
    bool hasOpen(MediaTrack::Source source) const; // published and not muted
    bool hasOpenSound() const;                     // of any source
};

struct MediaMessage {
    enum Delivery { Reliable, Lossy };

    QByteArray payload;
    QString topic;
    QString sender; // the identity as the server stamped it; empty when the service itself sent it
};

class MediaRoom : public QObject
{
    Q_OBJECT

public:
    enum State { Disconnected, Connecting, Connected, Reconnecting };
    Q_ENUM(State)
    enum End { JoinedElsewhere, ServerStopped, Removed, RoomClosed, ConnectionLost };
    Q_ENUM(End)

    using QObject::QObject;

    // May be called once. Throws a FailureError whose kind tells what went wrong (status 401: the token was refused),
    // and whose message holds no token. Ending the waiting flow gives the attempt up.
    virtual Task<> join(QUrl address, QString token) = 0;

    // Leaves the room. A join that still runs then fails with RoomDisconnected. The answer comes when the
    // server knows.
    virtual Eventual<> leave() = 0;

    State state() const { return m_state; }

    // Whether this computer has lost the address from which it reaches the server. Then the connection is dead, though it
    // takes some 20 seconds until the state tells.
    virtual bool hasMoved() const = 0;

    // After a break: whether the new connection doesn't continue the old one. Then messages that others sent into the
    // old one are lost, also those from before anybody noticed the break.
    bool hasBegunAnew() const { return m_hasBegunAnew; }

    // Whether the others' programs know the user. The server announces a newcomer late, and messages that he sends
    // earlier reach the others without a sender. After a break this is right as soon as the room is Connected.
    bool isKnown() const { return m_isKnown; }
    const MediaParticipant &self() const { return m_self; }
    const MediaParticipant *find(const QString &identity) const; // also the user himself; valid until the next event
    QList<const MediaParticipant *> others() const; // in the order of their coming
    const QStringList &speakers() const { return m_speakers; } // who is heard right now

    // Each of these starts at once. Its answer comes when it is done, and is a FailureError if it
    // failed.
    virtual Eventual<> send(const QByteArray &payload, const QString &topic = {}, const QStringList &to = {},
                            MediaMessage::Delivery delivery = MediaMessage::Reliable) = 0;
    virtual Eventual<> publish(MediaTrack::Source source, QSize size = {1280, 720}) = 0; // microphone or camera
    virtual Eventual<> unpublish(MediaTrack::Source source) = 0;

    virtual void setMuted(MediaTrack::Source source, bool muted) = 0; // of a published track
    virtual void sendPicture(const QVideoFrame &picture) = 0; // of the published camera

    // The sound of all members; on at the start.
    virtual void setSoundOn(bool on) = 0;

    // Pictures arrive only from cameras that are watched, also when they are opened later (pictureArrived). A camera
    // whose pictures are larger than this on a side isn't watched any more (picturesRefused).
    static constexpr int longestPicture = 4096;
    void watch(const QString &identity, bool wanted = true);

    // The server sends the user's camera to these members only. Until this is called, nobody gets it.
    virtual void showCameraTo(const QStringList &identities) = 0;

    // The sound that microphone and loudspeaker are connected to.
    virtual std::shared_ptr<MediaSound> sound() = 0;

Q_SIGNALS:
    void stateChanged();
    void becameKnown();
    void ended(MediaRoom::End reason); // the user didn't leave himself; the state is Disconnected
    void participantJoined(const MediaParticipant &participant);
    void participantLeft(const MediaParticipant &participant);
    // This member has come in again before the server noticed that he was gone: after a break, or because his program
    // was started again. Whatever his earlier program was told or granted is void.
    void participantRenewed(const MediaParticipant &participant);
    void participantChanged(const MediaParticipant &participant); // name, metadata, attributes, rights or quality
    void tracksChanged(const MediaParticipant &participant);
    void speakersChanged();
    void messageReceived(const MediaMessage &message);
    void pictureArrived(const QString &identity, const QVideoFrame &picture);
    void picturesRefused(const QString &identity);

protected:
    // Called with what the server tells. Each changes the state first and sends the signals last, as a listener may
    // delete the room. While the connection is broken nobody is reported to come or go. When it is back the differences
    // are reported first, and the new state after them.
    void becomeConnecting();
    void becomeConnected(const MediaParticipant &self, const QList<MediaParticipant> &others);
    void becomeReconnecting();
    void becomeReconnected();
    void setKnown(bool known);
    void becomeDisconnected(std::optional<End> reason = {}); // without a reason: the user left, or was never in
    void addParticipant(const MediaParticipant &participant);
    void removeParticipant(const QString &identity, bool hasHungUp = false);
    void addTrack(const QString &identity, const MediaTrack &track);
    void changeTrack(const QString &identity, const QString &sid, const std::function<void(MediaTrack &)> &edit);
    void removeTrack(const QString &identity, const QString &sid);
    void change(const QString &identity, const std::function<void(MediaParticipant &)> &edit);
    void setSpeakers(const QStringList &identities);
    void refusePictures(const QString &identity);

    // Asks the server to send somebody's track, or to stop sending it.
    virtual void subscribe(const QString &identity, const QString &sid, bool wanted) = 0;

private:
    struct Other {
        enum Presence { Present, Away, Unannounced }; // the last two only while the connection is broken

        MediaParticipant participant;
        int place; // in the order of coming
        Presence presence;
    };

    void setState(State state);
    void subscribeAsWanted(const QString &identity, const MediaTrack &track);

    State m_state = Disconnected;
    bool m_hasBegunAnew = false;
    bool m_isKnown = true;
    MediaParticipant m_self;
    std::unordered_map<QString, Other> m_others;
    int m_lastPlace = 0;
    QStringList m_speakers;
    QSet<QString> m_watched;
};

// Makes a room for the next join. Throws a FailureError when there is nothing to make it with.
using MediaRooms = std::function<std::unique_ptr<MediaRoom>()>;
