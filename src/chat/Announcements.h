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
    Task<> waitForTurns();
    // `isExpected`: the user has asked for it, so its dialog may take the keyboard.
    Task<> show(Announcement announcement, bool isExpected);

    void receiveUserWarning(const RoomMessage &message);
    Task<> showWarning(QString senderLabel, QString text);

    const ChatNeeds m_needs;
    RoomSession &m_session;

    Allowances m_warnings; // counts the warnings of all senders together
    Turns m_warningTurns;
    QList<Announcement> m_late; // those that wait until the user is free
    Scope m_waiting;
    bool m_isOpen = false;
    Scope m_announcing;
    Scope m_warning;
};
