#include "MuteOrders.h"

#include "base/Times.h"

static void setInThisProgram(RoomSession &session, const QString &identity, MuteType type, const Mute &mute)
{
    const auto kinds = MuteStatus::kindsNamed(memberName(type));
    if (identity == session.localUser().localIdentity())
        session.mutes().setOwn(kinds, mute);
    else // as an order of the staff, which his own reports can't lift
        session.mutes().decide(identity, kinds, mute);
}

void orderMute(RoomSession &session, const QString &identity, MuteType type, const QJsonObject &span)
{
    session.commands().sendFloorControl("MUTE_" + memberName(type).toUpper(), identity, span);
    setInThisProgram(session, identity, type,
                     {.isOn = true, .expiresAt = tryParseDateTime(span["expires_at"].toString())});
}

void orderUnmute(RoomSession &session, const QString &identity, MuteType type)
{
    session.commands().sendFloorControl("UNMUTE_" + memberName(type).toUpper(), identity);
    setInThisProgram(session, identity, type, {});
}

// The service and this program may compute slightly different ends for the same mute.
static bool isSame(const Mute &one, const Mute &other)
{
    const QDateTime &end = one.expiresAt, &otherEnd = other.expiresAt;
    return one.isOn == other.isOn && end.isValid() == otherEnd.isValid() &&
           (!end.isValid() || std::abs(end.secsTo(otherEnd)) < 60);
}

void orderMutesInForce(RoomSession &session, const QString &identity, const MuteStatus &now, MuteType lifted)
{
    const MuteStatus known = session.mutes().of(identity);
    const auto liftedKinds = MuteStatus::kindsNamed(memberName(lifted));
    if (!now.isAny() && lifted == MuteType::All) {
        orderUnmute(session, identity, lifted);
        return;
    }
    for (const auto &kind : MuteStatus::kinds) {
        const Mute &mute = now.*kind.mute;
        const auto type = *memberNamed<MuteType>(QLatin1String(kind.name));
        const bool wasLifted = std::any_of(liftedKinds.begin(), liftedKinds.end(),
                                           [&](const auto &each) { return each.mute == kind.mute; });
        if (mute.isOn && !isSame(mute, known.*kind.mute)) {
            const QString end = mute.expiresAt.toUTC().toString(Qt::ISODateWithMs);
            orderMute(session, identity, type, end.isEmpty() ? QJsonObject() : QJsonObject{{"expires_at", end}});
        } else if (!mute.isOn && (wasLifted || (known.*kind.mute).isOn)) {
            orderUnmute(session, identity, type);
        }
    }
}
