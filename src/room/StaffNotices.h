// Lines that the service and the room's staff put into everybody's chat: who was muted or kicked, and alerts
// that only staff get. The service writes its texts itself. What staff send is a known sentence's key, and
// each member reads it in his own language, with the names that he knows, so nobody can put words into the
// system's mouth.
#pragma once

#include "room/ChatLog.h"
#include "room/ParticipantNames.h"
#include "room/RoomMessages.h"

class StaffNotices
{
public:
    StaffNotices(const Translations &texts, const ParticipantNames &names, RoomMessages &messages,
                 ChatLog &chatLog);

private:
    QString formatSystemNotification(const RoomMessage &message) const; // empty: nothing to tell
    QVariantMap argumentsOf(const RoomMessage &message) const;

    const Translations &m_texts;
    const ParticipantNames &m_names;
};
