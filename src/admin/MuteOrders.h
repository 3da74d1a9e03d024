// Tells the room from what somebody is muted, and from what no longer. Nobody hears his own commands, so the user's own
// program is told, too.
#pragma once

#include "room/RoomSession.h"

// `span` says until when, as a command does: `duration_minutes`, `expires_at`. An empty one is for ever.
void orderMute(RoomSession &session, const QString &identity, MuteType type, const QJsonObject &span = {});
void orderUnmute(RoomSession &session, const QString &identity, MuteType type);

// Tells it what holds for somebody now that his mute of that kind was lifted or changed.
void orderWhatHolds(RoomSession &session, const QString &identity, const MuteStatus &now, MuteType lifted);
