// The room's menu, the tools of its staff, and the drawer's buttons for features.
//
// An entry that belongs to another feature opens the door of the same name. It is left out while that door is closed.
#pragma once

#include "account/AuthService.h"
#include "base/AppWide.h"
#include "chat/MessageActions.h"

class RoomMenu : public QObject, public AppWide<RoomMenu>
{
    Q_OBJECT
    QML_ELEMENT
    QML_SINGLETON
    Q_PROPERTY(QString localAccountNumber READ localAccountNumber NOTIFY accountChanged)

public:
    RoomMenu(const ChatNeeds &needs, RoomController &room, Chat &chat, MessageActions &messageActions,
             const AuthService &auth, const ServiceAddresses &addresses, ExternalLinks &links);

    // The menu's present entries, as EntryMenu shows them. The screen itself handles "toggle_chat" and "disconnect".
    Q_INVOKABLE QVariantList buildRoomMenuEntries(bool isChatShown) const;
    Q_INVOKABLE void onRoomMenuSelected(const QString &id);

    // The features that can be opened from the drawer, each {door, text, icon, colors, tip, staysHere}. Those with a
    // `tip` also have a button in the drawer's bar. With `staysHere`, the drawer stays open.
    Q_INVOKABLE QVariantList shortcuts() const;

    // The number by which others find the user's account; "—" when he has none.
    QString localAccountNumber() const;
    Q_INVOKABLE void copyAccountNumber();
    Q_INVOKABLE void openAccountPortal();

Q_SIGNALS:
    void accountChanged();

private:
    QStringList adminTools() const;
    Task<> showAdminToolsSheet();
    Task<> showClearChatForAllDialog();
    void copy(const QString &text, const QString &noticeKey);

    const ChatNeeds m_needs;
    RoomController &m_room;
    Chat &m_chat;
    MessageActions &m_messageActions;
    const AuthService &m_auth;
    const ServiceAddresses &m_addresses;
    ExternalLinks &m_links;
};
