// What the staff and the service say to everybody, and warnings to the user alone. Each comes as a dialog.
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
        int senderTp;
        QString text;
        QString imageUrl;
        bool isBroadcast; // by the service
    };

    void addToChat(const Announcement &announcement);
    QString announcementCopyText(const Announcement &announcement) const;
    Task<> show(Announcement announcement);

    void receiveUserWarning(const RoomMessage &message);
    bool isSenderFlooding(const QString &sender);
    Task<> showWarning(QString senderLabel, QString text);

    const ChatNeeds m_needs;
    RoomSession &m_session;

    struct Warning {
        QString sender;
        qint64 atMs;
    };
    QList<Warning> m_latestWarnings;
    Turns m_warningTurns;
    Scope m_announcing;
    Scope m_warning;
};
