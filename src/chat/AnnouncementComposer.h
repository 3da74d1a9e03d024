// Lets staff write an announcement to everybody in the room. Its dialog stays open until the
// announcement has been sent.
#pragma once

#include "chat/Chat.h"

class AnnouncementComposer : public QObject, public AppWide<AnnouncementComposer>
{
    Q_OBJECT
    QML_ELEMENT
    QML_SINGLETON
    Q_PROPERTY(bool isSending READ isSending NOTIFY changed)
    Q_PROPERTY(QString errorText READ errorText NOTIFY changed)
    Q_PROPERTY(int longest READ longestText CONSTANT)

public:
    AnnouncementComposer(const Ui &ui, RoomController &room, Chat &chat);

    static constexpr int longestText() { return 500; }
    bool isSending() const { return m_isSending; }
    const QString &errorText() const { return m_errorText; }

    Q_INVOKABLE static bool isPublicMessageValid(const QString &text);
    Q_INVOKABLE void submitAnnouncementDialog(const QString &text, bool sendAsChat);
    Q_INVOKABLE void forgetError() { show(m_isSending, {}); }

Q_SIGNALS:
    void changed();
    void sent();

private:
    bool maySpeakToAll() const;
    Task<> compose();
    Task<> sendPublicAnnouncement(QString text, bool sendAsChat);
    void show(bool isSending, const QString &errorText);

    const Ui &m_ui;
    RoomController &m_room;
    Chat &m_chat;
    bool m_isSending = false;
    QString m_errorText;
};
