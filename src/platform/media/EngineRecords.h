// Reads what the engine tells of a media room.
#pragma once

#include "Proto.h"

#include "base/Failure.h"
#include "platform/MediaRoom.h"

MediaParticipant participantOf(const ProtoReader &info);
QHash<QString, QString> attributesOf(const QList<ProtoReader> &entries);
bool mayPublish(const ProtoReader &permission);
MediaTrack trackOf(const ProtoReader &info);
MediaParticipant::Quality qualityOf(quint64 number);

// Why a room couldn't be entered. The engine tells only a text, and an address in it may hold a token: that is taken
// out.
Failure connectFailure(QString words);
