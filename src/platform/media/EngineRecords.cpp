#include "EngineRecords.h"

#include <QRegularExpression>

MediaParticipant participantOf(const ProtoReader &info)
{
    MediaParticipant participant{
        .identity = info.text(3),
        .sid = info.text(1),
        .name = info.text(2),
        .metadata = info.text(5),
        .joinedAt = info.number(9) ? QDateTime::fromMSecsSinceEpoch(qint64(info.number(9))) : QDateTime(),
    };
    for (const ProtoReader &attribute : info.messages(6))
        participant.attributes.insert(attribute.text(1), attribute.text(2));
    if (info.has(11))
        participant.mayPublish = info.message(11).number(2);
    return participant;
}

MediaTrack trackOf(const ProtoReader &info)
{
    return {
        .sid = info.text(1),
        .source = MediaTrack::Source(info.number(4)),
        .isSound = info.number(3) == 1,
        .muted = info.number(9) != 0,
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
    static const QRegularExpression secret(R"(\?\S*|eyJ[\w.-]+)");
    static const QRegularExpression status(R"(\b([45]\d\d)\b)");
    words.remove(secret);
    if (const auto found = status.match(words); found.hasMatch()) {
        const int number = found.captured(1).toInt();
        return {failureKind(number, Failure::Refused), number, {}, words};
    }
    const auto speaksOf = [&](const char *pattern) {
        return words.contains(QRegularExpression(pattern, QRegularExpression::CaseInsensitiveOption));
    };
    if (speaksOf("pc_connection|peer ?connection|\\bice\\b"))
        return {Failure::RoomUnreachable, 0, {}, words};
    if (speaksOf("timeout|timed out"))
        return {Failure::TimedOut, 0, {}, words};
    if (speaksOf("tls|certificate"))
        return {Failure::InsecureConnection, 0, {}, words};
    // A server that refuses can be reached, so this isn't a broken network.
    if (speaksOf("refused"))
        return {Failure::Unavailable, 0, {}, words};
    if (speaksOf("lookup|dns|unreachable|io error|websocket"))
        return {Failure::Offline, 0, {}, words};
    return {Failure::RoomFailed, 0, {}, words};
}
