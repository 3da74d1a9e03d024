/*
 * Turns the engine's messages into the records of MediaRoom, and its error texts into a Failure.
 * The functions keep no state of their own. EngineRoom calls them when it enters a room and when
 * events arrive; attributesOf() and mayPublish() serve both participantOf() and the events that
 * report just that one change.
 */
#include "EngineRecords.h"

#include "EngineFields.h"
#include "EngineProtocol.h"

#include <QRegularExpression>

using namespace fields;

MediaParticipant participantOf(const ProtoReader &info)
{
    MediaParticipant participant{
        .identity = info.text(ParticipantInfo::Identity),
        .sid = info.text(ParticipantInfo::Sid),
        .name = info.text(ParticipantInfo::Name),
        .metadata = info.text(ParticipantInfo::Metadata),
        .attributes = attributesOf(info.messages(ParticipantInfo::Attributes)),
    };
    // Zero, also read as no time, leaves joinedAt unset instead of making it 1970.
    if (const quint64 joinedAt = info.number(ParticipantInfo::JoinedAt))
        participant.joinedAt = QDateTime::fromMSecsSinceEpoch(qint64(joinedAt));
    // Without this test, a missing permission would be read as a forbidden one.
    if (info.has(ParticipantInfo::Permission))
        participant.mayPublish = mayPublish(info.message(ParticipantInfo::Permission));
    return participant;
}

QHash<QString, QString> attributesOf(const QList<ProtoReader> &entries)
{
    QHash<QString, QString> attributes;
    // If a key comes twice, the later value wins.
    for (const ProtoReader &entry : entries)
        attributes.insert(entry.text(AttributesEntry::Key), entry.text(AttributesEntry::Value));
    return attributes;
}

bool mayPublish(const ProtoReader &permission)
{
    return permission.number(ParticipantPermission::CanPublish);
}

MediaTrack trackOf(const ProtoReader &info)
{
    return {
        .sid = info.text(TrackPublicationInfo::Sid),
        .source = MediaTrack::Source(info.number(TrackPublicationInfo::Source)),
        .isSound = info.number(TrackPublicationInfo::Kind) == engine::Sound,
        .muted = info.number(TrackPublicationInfo::Muted) != 0,
    };
}

MediaParticipant::Quality qualityOf(quint64 number)
{
    constexpr MediaParticipant::Quality qualities[] = {MediaParticipant::Poor, MediaParticipant::Good,
                                                       MediaParticipant::Excellent, MediaParticipant::Lost};
    return qualities[number % std::size(qualities)]; // a number from a newer engine stays within the list, too
}

Failure connectFailure(QString words)
{
    // Matches a question mark with all that follows up to a space, and words that begin like a
    // JWT: "/rtc?token=abc failed" becomes "/rtc failed".
    static const QRegularExpression secret(R"(\?\S*|eyJ[\w.-]+)");
    static const QRegularExpression status(R"(\b([45]\d\d)\b)");
    // Done before anything else, as each Failure below carries the text, and parts of a token
    // could be mistaken for a status.
    words.remove(secret);
    if (const auto found = status.match(words); found.hasMatch()) {
        // A status counts more than the words around it. With 400 to 499, EngineRoom::fail()
        // doesn't try again.
        const int number = found.captured(1).toInt();
        return {failureKind(number, Failure::Refused), number, {}, words};
    }
    const auto speaksOf = [&](const char *pattern) {
        return words.contains(QRegularExpression(pattern, QRegularExpression::CaseInsensitiveOption));
    };
    // The order of these tests matters: "ice timed out" must end here and not as TimedOut, since
    // EngineRoom::fail() looks for this kind to recognise a closed network. "ice" has to be a
    // whole word, else "service" would match.
    if (speaksOf("pc_connection|peer ?connection|\\bice\\b"))
        return {Failure::RoomUnreachable, 0, {}, words};
    if (speaksOf("timeout|timed out"))
        return {Failure::TimedOut, 0, {}, words};
    if (speaksOf("tls|certificate"))
        return {Failure::InsecureConnection, 0, {}, words};
    // A server that refuses can be reached, so this isn't a broken network.
    if (speaksOf("refused"))
        return {Failure::Unavailable, 0, {}, words};
    // Comes last because such general words also appear beside a clearer cause: "io error:
    // connection refused" is Unavailable.
    if (speaksOf("lookup|dns|unreachable|io error|websocket"))
        return {Failure::Offline, 0, {}, words};
    return {Failure::RoomFailed, 0, {}, words};
}
