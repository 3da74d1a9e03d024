/*
 * Plays the media server for one room, without a network. join() waits on m_admitted, which
 * admit() fulfils and refuse() or leave() fails. Requests of the program are noted or applied to
 * the room's own tracks at once, and most of them answer through done(), which looks at `failure`.
 * What the server would tell the program comes in through receive() and receiveBytes().
 */
#include "ScriptedMediaRoom.h"

#include "platform/MediaSound.h"

#include <QJsonDocument>

void ScriptedMediaRoom::admit(const MediaParticipant &self, const QList<MediaParticipant> &others)
{
    // The room is connected before m_admitted is set, because whoever waits in join() may go on
    // within set() and must find the participants there.
    becomeConnected(self, others);
    m_admitted.set();
}

void ScriptedMediaRoom::refuse(const Failure &reason)
{
    becomeDisconnected();
    m_admitted.fail(std::make_exception_ptr(FailureError(reason)));
}

void ScriptedMediaRoom::receive(const QJsonObject &message, const QString &topic, const QString &sender)
{
    receiveBytes(QJsonDocument(message).toJson(QJsonDocument::Compact), topic, sender);
}

void ScriptedMediaRoom::receiveBytes(const QByteArray &payload, const QString &topic, const QString &sender)
{
    Q_EMIT messageReceived({payload, topic, sender});
}

// The person for whom the service has made this room token.
static MediaParticipant bearer(const QString &token)
{
    // The claims are the middle one of the token's three parts, in URL-safe Base64. A made-up
    // token such as "a.b.c" holds no JSON there, which gives empty strings and no error.
    const QByteArray part = token.section(u'.', 1, 1).toLatin1();
    const QJsonObject claims =
        QJsonDocument::fromJson(QByteArray::fromBase64(part, QByteArray::Base64UrlEncoding)).object();
    return {.identity = claims["sub"].toString(),
            .name = claims["name"].toString(),
            .metadata = claims["metadata"].toString()};
}

Task<> ScriptedMediaRoom::join(QUrl to, QString with)
{
    address = to;
    token = with;
    becomeConnecting();
    // Admission before the wait means that the wait below finds its answer already there. An
    // admitsAs without an identity stands for the bearer of the token.
    if (admitsAs)
        admit(admitsAs->identity.isEmpty() ? bearer(with) : *admitsAs);
    co_await m_admitted;
}

Eventual<> ScriptedMediaRoom::leave()
{
    // Copies share their state with the members. After becomeDisconnected() only they are used, so
    // it does no harm if the room is deleted as a result.
    const auto admitted = m_admitted;
    const auto left = m_left;
    isLeaving = true;
    if (answersLeave)
        left.set();
    becomeDisconnected();
    // Ends a join() that is still waiting for admission.
    admitted.fail(std::make_exception_ptr(FailureError({Failure::RoomDisconnected, 0, {}, "left"})));
    return left;
}

// The result is settled before it is returned, so requests that use it never stay open.
Eventual<> ScriptedMediaRoom::done() const
{
    Eventual<> result;
    if (failure)
        result.fail(std::make_exception_ptr(FailureError(*failure)));
    else
        result.set();
    return result;
}

Eventual<> ScriptedMediaRoom::send(const QByteArray &payload, const QString &topic, const QStringList &to,
                                   MediaMessage::Delivery delivery)
{
    // Noted even when `failure` is set, so a test sees failed attempts too. A payload that is no
    // JSON object is listed with an empty message.
    sent.append({QJsonDocument::fromJson(payload).object(), topic, to, delivery});
    return done();
}

Eventual<> ScriptedMediaRoom::publish(MediaTrack::Source source, QSize)
{
    if (!answersPublish)
        return {};
    // The track is there before the answer is, and a failing request adds none. The sid is made
    // from the source, so it is the same each time that source is published.
    if (!failure) {
        addTrack(self().identity, {.sid = QString("TR_own_%1").arg(source),
                                   .source = source,
                                   .isSound = source == MediaTrack::Microphone,
                                   .arrives = true});
    }
    return done();
}

Eventual<> ScriptedMediaRoom::unpublish(MediaTrack::Source source)
{
    // The sid is copied, since `track` points into the data that removeTrack() changes. Without
    // such a track there is nothing to remove, and the request still succeeds.
    if (const MediaTrack *track = self().track(source); track && !failure)
        removeTrack(self().identity, QString(track->sid));
    return done();
}

void ScriptedMediaRoom::setMuted(MediaTrack::Source source, bool muted)
{
    if (const MediaTrack *track = self().track(source))
        changeTrack(self().identity, QString(track->sid), [muted](MediaTrack &own) { own.muted = muted; });
}

std::shared_ptr<MediaSound> ScriptedMediaRoom::sound()
{
    struct Silence : MediaSound {
        void speak(const Spoken &) override {}
        Heard hear() override { return {}; }
    };
    return std::make_shared<Silence>();
}

void ScriptedMediaRoom::subscribe(const QString &, const QString &sid, bool wanted)
{
    if (wanted)
        subscribed.insert(sid);
    else
        subscribed.remove(sid);
}

MediaRooms ScriptedMediaRooms::factory()
{
    // Holds a pointer to this object, which must outlive the factory. admitsAs is read anew for
    // each room, so a change applies to rooms made later.
    return [this] {
        auto room = std::make_unique<ScriptedMediaRoom>();
        room->admitsAs = admitsAs;
        made.append(room.get());
        return room;
    };
}
