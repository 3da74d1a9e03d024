// Lets staff write an announcement to everybody in the room. Its dialog stays open until the
// announcement has been sent.
#pragma once

#include "chat/Chat.h"
#include "ui/Sending.h"

class AnnouncementComposer : public QObject, public AppWide<AnnouncementComposer>
{
    Q_OBJECT
    QML_ELEMENT
    QML_SINGLETON
    Q_PROPERTY(Sending *sending READ sending CONSTANT)
    Q_PROPERTY(int longest READ longestText CONSTANT)

public:
    AnnouncementComposer(const Ui &ui, RoomController &room, Chat &chat);

    static constexpr int longestText() { return 500; }
    Sending *sending() { return &m_sending; }

    Q_INVOKABLE static bool isValid(const QString &text);
    Q_INVOKABLE void submitAnnouncementDialog(const QString &text, bool sendAsChat);

private:
    bool maySpeakToAll() const;
    Task<> compose();
    Task<> sendPublicAnnouncement(QString text, bool sendAsChat);

    const Ui &m_ui;
    RoomController &m_room;
    Chat &m_chat;
    Sending m_sending;
};
