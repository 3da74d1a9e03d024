// Lines that the staff and the service write into everybody's chat, such as who was muted or removed, and
// alerts that only staff get.
//
// Staff send the key of a known sentence, not its text. Each program shows it in its user's language and with the names
// that it knows, so nobody can make the room say something else. The service sends whole texts, but nothing proves that
// such a message is the service's. So it is shown as a notice of unknown origin.
#pragma once

#include "base/Enumerations.h"
#include "room/ChatLog.h"
#include "room/ParticipantNames.h"
#include "room/RoomMessages.h"
#include "room/RoomRoles.h"

// How a mute is called in sentences about what was done: "all chats".
QString muteRestrictionText(const Translations &texts, MuteType type);

class StaffNotices
{
public:
    StaffNotices(const Clock &clock, const Translations &texts, const RoomConnection &connection, const LocalUser &user,
                 const RoomRoles &roles, const ParticipantNames &names, RoomMessages &messages, ChatLog &chatLog);

    struct Notice {
        QString key; // the key of one of the sentences in formatSystemNotification()
        QString target; // identity of the member concerned
        QVariantMap values; // of the sentence; a mute's kind is "muteType", and each program has its own words for it
        QString type = "admin_alert";
        QString prefix = {}; // an emoji and a blank
    };
    // Tells everybody in the room, the user included. Only for staff.
    void broadcastSystemNotification(const Notice &notice);

    // Tells the other staff, and the user if he is one of them.
    void broadcastAdminAlert(const QString &text);

private:
    QString formatSystemNotification(const RoomMessage &message) const; // empty when there is nothing to show
    QString nameOf(const RoomMessage &message) const; // of its sender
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
