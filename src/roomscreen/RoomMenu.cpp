#include "RoomMenu.h"

#include "base/Identity.h"
#include "room/RoomController.h"
#include "services/AuthService.h"
#include "services/ExternalLinks.h"
#include "ui/Notices.h"
#include "ui/Openers.h"

#include <QClipboard>
#include <QGuiApplication>

RoomMenu::RoomMenu(const RoomController &room, const AuthService &auth, const Openers &openers,
                   const Translations &texts, const ServiceAddresses &addresses, ExternalLinks &links,
                   Notices &notices, QObject *parent)
    : QObject(parent), m_room(room), m_auth(auth), m_openers(openers), m_texts(texts), m_addresses(addresses),
      m_links(links), m_notices(notices)
{
    connect(&auth, &AuthService::changed, this, &RoomMenu::accountChanged);
    connect(&room, &RoomController::sessionChanged, this, &RoomMenu::accountChanged);
}

QVariantList RoomMenu::buildRoomMenuEntries(bool isChatShown) const
{
    QVariantList entries;
    const auto add = [&](const QString &id, const QString &text, const QString &icon) {
        entries << QVariantMap{{"id", id}, {"text", m_texts.text(text)}, {"icon", icon}, {"danger", id == "disconnect"}};
    };
    const auto addDoor = [&](const QString &door, const QString &text, const QString &icon) {
        if (m_openers.offers(door))
            add(door, text, icon);
    };
    addDoor("chat_settings", "room.menu.chat_settings", "settings");
    addDoor("sound_library", "room.menu.sound_library", "library-music");
    add("toggle_chat", isChatShown ? "room.menu.hide_chat" : "room.menu.show_chat",
        isChatShown ? "speaker-notes-off" : "chat");
    add("share_room", "room.menu.share_room", "share");
    add("disconnect", "room.menu.exit", "logout");
    return entries;
}

void RoomMenu::onRoomMenuSelected(const QString &id)
{
    if (id == "share_room")
        copy(m_addresses.serviceOrigin() + u'/' + QString::number(m_room.roomNumber()), "room.menu.room_link_copied");
    else
        m_openers.open(id);
}

QString RoomMenu::localAccountNumber() const
{
    qint64 number = m_auth.currentAccount() ? m_auth.currentAccount()->id : 0;
    if (number < 1)
        number = userIdFromIdentity(m_room.localUser()->localIdentity()).value_or(0);
    return number < 1 ? "—" : QString::number(number);
}

void RoomMenu::copyAccountNumber()
{
    copy(localAccountNumber(), "room.menu.account_number_copied");
}

void RoomMenu::openAccountPortal()
{
    m_links.launchExternalUrl(QUrl(m_addresses.accountPage()));
}

void RoomMenu::copy(const QString &text, const QString &noticeKey)
{
    QGuiApplication::clipboard()->setText(text);
    m_notices.showSnackBar(m_texts.text(noticeKey), {}, std::chrono::seconds(2));
}
