// A media room: who is in it, who speaks, and the messages, sound and pictures that go through it.
//
// Each object is one stay. Connect to its signals, then join(). When the object goes, the room is left and
// nothing more is heard of it. All of it, signals too, belongs to the thread that made it; only MediaSound
// may be used on another.
//
// A connection that breaks is taken up again without being asked (Reconnecting, then Connected). Members who
// stayed meanwhile are not reported as gone and back, and what the user published, muted, watched or switched
// off stays so.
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
    enum Source { Other, Camera, Microphone, Screen, ScreenSound };

    QString sid = {};
    Source source = Other;
    bool isSound = true; // else it is a picture
    bool muted = false;
    bool arrives = false; // its sound or picture reaches us; for the user's own: the others can have it

    bool operator==(const MediaTrack &) const = default;
};

struct MediaParticipant {
    enum Quality { Lost, Poor, Good, Excellent };

    QString identity = {};
    QString sid = {}; // of his connection: whose program comes in anew has another one
    QString name = {};
    QString metadata = {}; // stamped by the service; a member can't change it
    QHash<QString, QString> attributes = {};
    QDateTime joinedAt = {}; // invalid when the server doesn't tell
    bool mayPublish = true;
    Quality quality = Excellent;
    QList<MediaTrack> tracks = {};

    bool operator==(const MediaParticipant &) const = default;
    const MediaTrack *track(MediaTrack::Source source) const;
    bool hasOpen(MediaTrack::Source source) const; // published and not muted
    bool hasOpenSound() const;                     // of any source
};

struct MediaMessage {
    enum Delivery { Reliable, Lossy };

    QByteArray payload;
    QString topic;
    QString sender; // the identity as the server stamped it; empty: the service itself
};

class MediaRoom : public QObject
{
    Q_OBJECT

public:
    enum State { Disconnected, Connecting, Connected, Reconnecting };
    enum End { JoinedElsewhere, ServerStopped, Removed, RoomClosed, ConnectionLost };

    using QObject::QObject;

    // Once per object. Throws a FailureError: its kind tells what went wrong (status 401: the token was
    // refused), its message holds no token. A flow that ends while it waits here gives the attempt up.
    virtual Task<> join(QUrl address, QString token) = 0;

    // Leaves, also in the middle of a join, which then fails with RoomDisconnected. Awaiting it tells when
    // the server knows. Deleting the object leaves as well.
    virtual Eventual<> leave() = 0;

    State state() const { return m_state; }

    // Whether the connection that was taken up again is another one: what the others sent into the old one is lost, also
    // what they sent before it was seen to be broken.
    bool hasBegunAnew() const { return m_hasBegunAnew; }
    const MediaParticipant &self() const { return m_self; }
    const MediaParticipant *
    find(const QString &identity) const;            // also the user himself; valid until the next event
    QList<const MediaParticipant *> others() const; // in the order of their coming
    const QStringList &speakers() const { return m_speakers; } // who is heard right now

    // Each of these starts at once; awaiting it tells when it is done, and throws a FailureError if it
    // wasn't.
    virtual Eventual<> send(const QByteArray &payload, const QString &topic = {}, const QStringList &to = {},
                            MediaMessage::Delivery delivery = MediaMessage::Reliable) = 0;
    virtual Eventual<> publish(MediaTrack::Source source,
                               QSize size = {1280, 720}) = 0; // microphone or camera
    virtual Eventual<> unpublish(MediaTrack::Source source) = 0;

    virtual void setMuted(MediaTrack::Source source, bool muted) = 0; // of a published one
    virtual void sendPicture(const QVideoFrame &picture) = 0;         // of the published camera

    // How long it may take until the others know of somebody who has just come in. What he sends before reaches them
    // without a sender.
    virtual std::chrono::milliseconds introductionDelay() const = 0;

    // The sound of all members; on at the start.
    virtual void setSoundOn(bool on) = 0;

    // Cameras arrive only when they are watched, also those that go on later. See pictureArrived. One whose pictures
    // are longer than this on a side isn't watched any more; see picturesRefused.
    static constexpr int longestPicture = 4096;
    void watch(const QString &identity, bool wanted = true);

    // Who gets the pictures of the user's camera: the server keeps them from all others. Nobody, until this is said.
    virtual void showCameraTo(const QStringList &identities) = 0;

    // What microphone and loudspeaker are connected to.
    virtual std::shared_ptr<MediaSound> sound() = 0;

Q_SIGNALS:
    void stateChanged();
    void ended(MediaRoom::End reason); // not by our leave; the state is Disconnected
    void participantJoined(const MediaParticipant &participant);
    void participantLeft(const MediaParticipant &participant);
    // He has come in anew before he was seen to go: after a break, or because his program was started again. Whatever
    // was agreed with the one before is over.
    void participantRenewed(const MediaParticipant &participant);
    void
    participantChanged(const MediaParticipant &participant); // name, metadata, attributes, rights or quality
    void tracksChanged(const MediaParticipant &participant);
    void speakersChanged();
    void messageReceived(const MediaMessage &message);
    void pictureArrived(const QString &identity, const QVideoFrame &picture);
    void picturesRefused(const QString &identity);

protected:
    // What the server tells. Each changes the state first and sends the signals last, since whoever hears one
    // may delete the room. While the connection is broken nobody is reported to come or go; the difference is
    // when it is back, and only then the new state.
    void becomeConnecting();
    void becomeConnected(const MediaParticipant &self, const QList<MediaParticipant> &others);
    void becomeReconnecting();
    void becomeReconnected();
    void becomeDisconnected(std::optional<End> reason = {}); // none: the user left, or never was in
    void addParticipant(const MediaParticipant &participant);
    void removeParticipant(const QString &identity);
    void addTrack(const QString &identity, const MediaTrack &track);
    void changeTrack(const QString &identity, const QString &sid,
                     const std::function<void(MediaTrack &)> &edit);
    void removeTrack(const QString &identity, const QString &sid);
    void change(const QString &identity, const std::function<void(MediaParticipant &)> &edit);
    void setSpeakers(const QStringList &identities);
    void refusePictures(const QString &identity);

    // Asks the server for somebody's track, or no longer.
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
    MediaParticipant m_self;
    std::unordered_map<QString, Other> m_others;
    int m_lastPlace = 0;
    QStringList m_speakers;
    QSet<QString> m_watched;
};

// Makes a room for the next join. Throws a FailureError when there is nothing to make it with.
using MediaRooms = std::function<std::unique_ptr<MediaRoom>()>;
