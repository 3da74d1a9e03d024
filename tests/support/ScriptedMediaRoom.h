// The media room as a test plays it: the test is the server, and sees what the program did.
//
//     ScriptedMediaRooms rooms; // a RoomController is given rooms.factory(), and then enters a room
//     rooms.last()->admit({.identity = "user_1_1"}, {{.identity = "user_2_1"}});
//     rooms.last()->receive({{"type", "floor_control"}, ...}, "floor_control", "user_2_1");
//     QCOMPARE(rooms.last()->sent.last().message["type"], "chat");
#pragma once

#include "base/Json.h"
#include "base/Roles.h"
#include "platform/MediaRoom.h"

#include <QJsonObject>
#include <QPointer>

// What the service tells everybody of a person with this role:
//     {.identity = "user_2_1", .metadata = metadataOf(roles::root)}
inline QString metadataOf(int role, QJsonObject more = {})
{
    more.insert("tp", role);
    return QString::fromUtf8(encodeJson(more));
}

class ScriptedMediaRoom : public MediaRoom
{
    Q_OBJECT

public:
    // What the program did
    struct Sent {
        QJsonObject message;
        QString topic;
        QStringList to;
        MediaMessage::Delivery delivery;
    };
    QUrl address;
    QString token;
    QList<Sent> sent;
    bool isLeaving = false;
    bool isMoved = false; // the computer has another address now
    bool isSoundOn = true;
    QStringList cameraViewers;
    QSet<QString> subscribed; // the tracks that it wants to have, by sid

    // How the server behaves
    std::optional<MediaParticipant> admitsAs; // as in ScriptedMediaRooms
    std::optional<Failure> failure; // every request from now on fails like this, except join and leave
    bool answersLeave = true; // else leave() waits for answerLeave()
    bool answersPublish = true; // else publish() never ends

    void admit(const MediaParticipant &self, const QList<MediaParticipant> &others = {});
    void refuse(const Failure &reason);
    void answerLeave() { m_left.set(); }
    void receive(const QJsonObject &message, const QString &topic = {}, const QString &sender = {});
    void receiveBytes(const QByteArray &payload, const QString &topic, const QString &sender);
    using MediaRoom::addParticipant;
    using MediaRoom::addTrack;
    using MediaRoom::becomeDisconnected;
    using MediaRoom::becomeReconnected;
    using MediaRoom::becomeReconnecting;
    using MediaRoom::change;
    using MediaRoom::changeTrack;
    using MediaRoom::removeParticipant;
    using MediaRoom::removeTrack;
    using MediaRoom::setKnown;
    using MediaRoom::setSpeakers;

    Task<> join(QUrl address, QString token) override;
    Eventual<> leave() override;
    bool hasMoved() const override { return isMoved; }
    Eventual<> send(const QByteArray &payload, const QString &topic, const QStringList &to,
                    MediaMessage::Delivery delivery) override;
    Eventual<> publish(MediaTrack::Source source, QSize size) override;
    Eventual<> unpublish(MediaTrack::Source source) override;
    void setMuted(MediaTrack::Source source, bool muted) override;
    void sendPicture(const QVideoFrame &) override {}
    void setSoundOn(bool on) override { isSoundOn = on; }
    void showCameraTo(const QStringList &identities) override { cameraViewers = identities; }
    std::shared_ptr<MediaSound> sound() override;

protected:
    void subscribe(const QString &identity, const QString &sid, bool wanted) override;

private:
    Eventual<> done() const;

    Eventual<> m_admitted;
    Eventual<> m_left;
};

// The rooms that the program has made, one for each join.
class ScriptedMediaRooms
{
public:
    MediaRooms factory();

    // Whoever joins is admitted at once, as this person; without an identity here, as the one whom his token names.
    // When this is empty, join() waits until the test calls admit().
    std::optional<MediaParticipant> admitsAs = {};

    ScriptedMediaRoom *last() const { return made.value(made.size() - 1); }

    QList<QPointer<ScriptedMediaRoom>> made = {}; // null where the program has deleted it
};
