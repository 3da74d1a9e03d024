// The user's own stickers. The service stores them, and he can make new ones from pictures that he pastes. The list
// belongs to his stay in the room, so after a change of account nobody sees the previous user's stickers. What he changes
// in it belongs to his account, and goes on without the room.
#pragma once

#include "chat/OutgoingChat.h"
#include "chat/StickerCalls.h"

#include <QStringListModel>

class Stickers : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("")
    Q_PROPERTY(QAbstractItemModel *list READ list CONSTANT) // its rows have the sticker's address as `display`
    Q_PROPERTY(State state READ state NOTIFY changed)
    Q_PROPERTY(bool isUploading READ isUploading NOTIFY changed)

public:
    enum State { RegisteredOnly, Loading, Ready, Failed };
    Q_ENUM(State)

    Stickers(const ChatNeeds &needs, RoomSession &session, Conversations &conversations, OutgoingChat &outgoing);

    QAbstractItemModel *list() { return &m_list; }
    State state() const;
    bool isUploading() const { return m_uploads > 0; }

    // To be called when the list is opened. Loads it unless it is already there.
    Q_INVOKABLE void loadMyStickers();
    Q_INVOKABLE void refresh();

    // Sends the sticker into the open conversation.
    Q_INVOKABLE void sendSticker(const QString &address);
    // Makes a sticker of the picture on the clipboard, and sends it into the open conversation.
    Q_INVOKABLE void paste();

    Q_INVOKABLE void openMenu(const QString &address); // for one of the user's own stickers
    Q_INVOKABLE void openMenuAt(const QString &address, QQuickItem *item, const QPointF &at);
    Q_INVOKABLE void offerToSave(const QString &address); // for a sticker that somebody else has sent

Q_SIGNALS:
    void changed();

private:
    bool takeTurn();
    Task<> load();
    Task<bool> fetch();
    Task<> askWhatToDo(QString address);
    Task<> askWhatToDoAt(QString address, QPointer<QQuickItem> item, QPointF at);
    Task<> act(QString address, std::optional<QVariant> answer);
    Task<> askToSave(QString address);
    Task<> deleteSticker(QString address);
    Task<> saveSticker(QString address);
    Task<> uploadAndSendPastedSticker(CopiedPicture picture);
    Task<> send(QString address, PrivateConversation to);
    void add(const QString &address);
    Task<StickerCalls> calls() const;
    Task<StickerCalls> callsToChange() const; // the user is told when he must sign in again

    const ChatNeeds m_needs;
    RoomSession &m_session;
    Conversations &m_conversations;
    OutgoingChat &m_outgoing;
    QStringListModel m_list;
    bool m_isLoading = false;
    bool m_isLoaded = false;
    bool m_isUpToDate = false; // false when the list couldn't be loaded again, as after a lost answer
    bool m_hasFailed = false; // loading the list has failed
    int m_uploads = 0;
    std::optional<Clock::Duration> m_lastSentAt;
    Scope m_flows;
};
