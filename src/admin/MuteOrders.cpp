#include "MuteOrders.h"

#include "base/Times.h"

static void show(RoomSession &session, const QString &identity, MuteType type, const Mute &mute)
{
    const auto kinds = MuteStatus::kindsNamed(memberName(type));
    if (identity == session.localUser().localIdentity())
        session.mutes().setOwn(kinds, mute);
    else
        session.mutes().decide(identity, kinds, mute);
}

void orderMute(RoomSession &session, const QString &identity, MuteType type, const QJsonObject &span)
{
    session.commands().sendFloorControl("MUTE_" + memberName(type).toUpper(), identity, span);
    show(session, identity, type, {.isOn = true, .expiresAt = tryParseDateTime(span["expires_at"].toString())});
}

void orderUnmute(RoomSession &session, const QString &identity, MuteType type)
{
    session.commands().sendFloorControl("UNMUTE_" + memberName(type).toUpper(), identity);
    show(session, identity, type, {});
}
