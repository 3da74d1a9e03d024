// Lines that the service and the room's staff put into everybody's chat: who was muted or kicked, and alerts
// that only staff get. What staff send is a known sentence's key, and each member reads it in his own language, with the
// names that he knows, so nobody can put words into the system's mouth. The service writes its texts itself, but what it
// says in the room bears no signature: anybody could write the same, so it is shown as what it is.
#pragma once

#include "base/Enumerations.h"
#include "room/ChatLog.h"
#include "room/ParticipantNames.h"
#include "room/RoomMessages.h"
#include "room/RoomRoles.h"

// How a mute is called in sentences about what was done: "public chat".
QString muteRestrictionText(const Translations &texts, MuteType type);

class StaffNotices
{
public:
    StaffNotices(const Clock &clock, const Translations &texts, const RoomConnection &connection, const LocalUser &user,
                 const RoomRoles &roles, const ParticipantNames &names, RoomMessages &messages, ChatLog &chatLog);

    struct Notice {
        QString key; // one of the sentences that every program knows
        QString target; // whom it is about
        QVariantMap values; // of the sentence; a mute's kind is "muteType", and each program has its own words for it
        QString type = "admin_alert";
        QString prefix = {};
    };
    // As staff: to everybody, the user included.
    void broadcastSystemNotification(const Notice &notice);

    // To the rest of the staff, and to the user if he belongs to it.
    void broadcastAdminAlert(const QString &text);

private:
    QString formatSystemNotification(const RoomMessage &message) const; // empty: nothing to tell
    QVariantMap argumentsOf(const RoomMessage &message) const;
    void nameMute(QVariantMap &values) const;

    const Clock &m_clock;
    const Translations &m_texts;
    const RoomConnection &m_connection;
    const LocalUser &m_user;
    const RoomRoles &m_roles;
    const ParticipantNames &m_names;
    RoomMessages &m_messages;
    ChatLog &m_chatLog;
};
