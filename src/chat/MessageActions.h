// What the user can do with the chat's rows and conversations. Each question is a dialog of the room and
// closes with it.
#pragma once

#include "chat/Chat.h"
#include "services/ExternalLinks.h"
#include "services/ServiceAddresses.h"

#include <QPointer>

class MessageActions : public QObject, public AppWide<MessageActions>
{
    Q_OBJECT
    QML_ELEMENT
    QML_SINGLETON

public:
    MessageActions(const ChatNeeds &needs, RoomController &room, Chat &chat, ExternalLinks &links,
                   const ServiceAddresses &addresses);

    // Asks what to do with a member's message, and does it. Meanwhile the row is `selected`.
    Q_INVOKABLE void openMessageMenu(const ChatMessage &message, QQuickItem *row) { run(askWhatToDo(message, row, {})); }
    Q_INVOKABLE void openMessageMenuAt(const ChatMessage &message, QQuickItem *row, const QPointF &at)
    {
        run(askWhatToDo(message, row, at));
    }

    void showClearLocalChatDialog() { run(clearHere()); }

    Q_INVOKABLE void copyText(const QString &text);
    Q_INVOKABLE void openLink(const QString &link);
    Q_INVOKABLE void showPicture(const QString &address);

    Q_INVOKABLE void togglePrivateChatBlock(const PrivateConversation &conversation);
    Q_INVOKABLE void deletePrivateConversation(const PrivateConversation &conversation); // after a question

Q_SIGNALS:
    void mentioned(const QString &name); // the user wants to write to him

private:
    struct Action;

    static QList<Action> offered(QList<Action> actions);
    Task<> askWhatToDo(ChatMessage message, QPointer<QQuickItem> row, std::optional<QPointF> at);
    QList<Action> quickActions(const ChatMessage &message);
    QList<Action> senderActions(const ChatMessage &message, const QPointer<QQuickItem> &row);
    Task<> react(ChatMessage message);
    Task<> deleteMessage(ChatMessage message);
    Task<> clearHere();
    Task<> askToDelete(PrivateConversation conversation);

    void run(Task<> flow) { m_room.session().flows().run(std::move(flow)); }

    const ChatNeeds m_needs;
    RoomController &m_room;
    Chat &m_chat;
    ExternalLinks &m_links;
    const ServiceAddresses &m_addresses;
};
