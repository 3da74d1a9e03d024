// The user's own stickers: kept by the service, sent with one press, and made of pictures that he pastes. They belong to
// his stay, as the rest of the chat does, so nobody sees those of another account.
#pragma once

#include "chat/OutgoingChat.h"
#include "ui/CopiedPicture.h"

#include <QStringListModel>

class Stickers : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("")
    Q_PROPERTY(QAbstractItemModel *list READ list CONSTANT) // the address of each as `display`
    Q_PROPERTY(State state READ state NOTIFY changed)
    Q_PROPERTY(bool isUploading READ isUploading NOTIFY changed)

public:
    enum State { RegisteredOnly, Loading, Ready, Failed };
    Q_ENUM(State)

    Stickers(const ChatNeeds &needs, RoomSession &session, Conversations &conversations, OutgoingChat &outgoing);

    QAbstractItemModel *list() { return &m_list; }
    State state() const;
    bool isUploading() const { return m_uploads > 0; }

    // Whoever opens the list: fetches it, unless there is one.
    Q_INVOKABLE void loadMyStickers();
    Q_INVOKABLE void refresh();

    // Into the open conversation.
    Q_INVOKABLE void sendStickerFromTab(const QString &address);
    // What lies on the clipboard becomes a sticker, and is sent where he pasted it.
    Q_INVOKABLE void paste();

    Q_INVOKABLE void openMenu(const QString &address); // of one of his own
    Q_INVOKABLE void openMenuAt(const QString &address, QQuickItem *item, const QPointF &at);
    Q_INVOKABLE void offerToSave(const QString &address); // somebody else's

Q_SIGNALS:
    void changed();

private:
    bool maySend();
    Task<> load();
    Task<> askWhatToDo(QString address);
    Task<> askWhatToDoAt(QString address, QPointer<QQuickItem> item, QPointF at);
    Task<> act(QString address, std::optional<QVariant> answer);
    Task<> askToSave(QString address);
    Task<> deleteSticker(QString address);
    Task<> saveSticker(QString address);
    Task<> uploadAndSendPastedSticker(CopiedPicture picture);
    Task<QString> upload(CopiedPicture picture);
    Task<> send(QString address, PrivateConversation to);
    Task<ApiReply> post(QString call, QString address = QString());
    void add(const QString &address);
    void tell(const QString &key, QColor color, Clock::Duration duration = std::chrono::seconds(2)) const;

    const ChatNeeds m_needs;
    RoomSession &m_session;
    Conversations &m_conversations;
    OutgoingChat &m_outgoing;
    QStringListModel m_list;
    bool m_isLoading = false;
    bool m_isLoaded = false;
    bool m_hasFailed = false; // to load them
    int m_uploads = 0;
    std::optional<Clock::Duration> m_lastSentAt;
    Scope m_flows;
};
