// Shows the staff's announcements to everybody, and their warnings to the user alone. Each opens a dialog when the user
// is free.
#pragma once

#include "chat/ChatNeeds.h"
#include "room/RoomSession.h"

class Announcements
{
public:
    Announcements(const ChatNeeds &needs, RoomSession &session);

    void handlePublicAnnouncement(const RoomMessage &message);

private:
    struct Announcement {
        QString senderName;
        int senderRole;
        QString text;
        QString imageUrl;
    };

    void addToChat(const Announcement &announcement);
    QString announcementCopyText(const Announcement &announcement) const;
    Task<> showAll(bool isAwaited); // the first one at once, if he awaits it
    Task<> show(Announcement announcement, bool isAwaited);

    void receiveUserWarning(const RoomMessage &message);
    Task<> showWarning(QString senderLabel, QString text);

    const ChatNeeds m_needs;
    RoomSession &m_session;

    Allowances m_warnings; // counts the warnings of all senders together
    Turns m_warningTurns;
    QList<Announcement> m_unread; // the first one is open, or waits until the user is free
    Scope m_announcing;
    Scope m_warning;
};
