// Tells everybody in the room that somebody was muted or unmuted. The media server doesn't send the user his own
// messages, so the state is also set in this program.
#pragma once

#include "room/RoomSession.h"

// `span` holds `duration_minutes` and `expires_at`, as the room's members are sent them. An empty one means without an
// end.
void orderMute(RoomSession &session, const QString &identity, MuteType type, const QJsonObject &span = {});
void orderUnmute(RoomSession &session, const QString &identity, MuteType type);

// Tells the room which mutes of somebody are in force now, after one of the kind `lifted` was lifted or changed.
void orderMutesInForce(RoomSession &session, const QString &identity, const MuteStatus &now, MuteType lifted);
