// The room's menu.
//
// An entry that is a feature's own opens the door of the same name, and is left out while nobody offers it.
#pragma once

#include "base/AppWide.h"

#include <QVariantMap>

class AuthService;
class ExternalLinks;
class Notices;
class Openers;
class RoomController;
class ServiceAddresses;
class Translations;

class RoomMenu : public QObject, public AppWide<RoomMenu>
{
    Q_OBJECT
    QML_ELEMENT
    QML_SINGLETON
    Q_PROPERTY(QString localAccountNumber READ localAccountNumber NOTIFY accountChanged)

public:
    RoomMenu(const RoomController &room, const AuthService &auth, const Openers &openers, const Translations &texts,
             const ServiceAddresses &addresses, ExternalLinks &links, Notices &notices, QObject *parent = nullptr);

    // As they are now, as EntryMenu shows them. The screen itself answers "toggle_chat" and "disconnect".
    Q_INVOKABLE QVariantList buildRoomMenuEntries(bool isChatShown) const;
    Q_INVOKABLE void onRoomMenuSelected(const QString &id);

    // By which others find the user's account; "—" when he has none.
    QString localAccountNumber() const;
    Q_INVOKABLE void copyAccountNumber();
    Q_INVOKABLE void openAccountPortal();

Q_SIGNALS:
    void accountChanged();

private:
    void copy(const QString &text, const QString &noticeKey);

    const RoomController &m_room;
    const AuthService &m_auth;
    const Openers &m_openers;
    const Translations &m_texts;
    const ServiceAddresses &m_addresses;
    ExternalLinks &m_links;
    Notices &m_notices;
};
