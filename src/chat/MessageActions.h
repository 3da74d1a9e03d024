// Menus for the chat's messages and conversations, and what happens when the user chooses something. All their dialogs
// close when he leaves the room.
#pragma once

#include "chat/Chat.h"
#include "services/ExternalLinks.h"
#include "services/ServiceAddresses.h"
#include "ui/MenuAction.h"

#include <QPointer>

class MessageActions : public QObject, public AppWide<MessageActions>
{
    Q_OBJECT
    QML_ELEMENT
    QML_SINGLETON

public:
    MessageActions(const ChatNeeds &needs, RoomController &room, Chat &chat, ExternalLinks &links,
                   const ServiceAddresses &addresses);

    // Opens the menu for a member's message, and carries out what the user chooses. The row is
    // `selected` while the menu is open.
    Q_INVOKABLE void openMessageMenu(const ChatMessage &message, QQuickItem *row)
    {
        run(askWhatToDo(message, row, {}));
    }
    Q_INVOKABLE void openMessageMenuAt(const ChatMessage &message, QQuickItem *row, const QPointF &at)
    {
        run(askWhatToDo(message, row, at));
    }

    void showClearLocalChatDialog() { run(clearHere()); }

    Q_INVOKABLE void copyText(const QString &text);
    Q_INVOKABLE void openLink(const QString &link);
    Q_INVOKABLE void showPicture(const QString &address);

    Q_INVOKABLE void togglePrivateChatBlock(const PrivateConversation &conversation);
    Q_INVOKABLE void stopIgnoring(const PrivateConversation &conversation);
    Q_INVOKABLE void deletePrivateConversation(const PrivateConversation &conversation); // asks the user first

Q_SIGNALS:
    void mentioned(const QString &name); // the user wants to mention this member in his message

private:
    static QList<MenuAction> offered(QList<MenuAction> actions);
    Task<> askWhatToDo(ChatMessage message, QPointer<QQuickItem> row, std::optional<QPointF> at);
    QList<MenuAction> quickActions(const ChatMessage &message);
    QList<MenuAction> senderActions(const ChatMessage &message, const QPointer<QQuickItem> &row);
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
