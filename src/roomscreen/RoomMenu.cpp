/*
 * Builds the entries of the room's menu and the drawer's shortcuts as lists of maps for the
 * screen, and carries out a chosen menu entry by its id. Rights are tested twice:
 * buildRoomMenuEntries() leaves out the staff entries that the user may not use, and
 * onRoomMenuSelected() tests them again, as the menu may have been open for a while. Ids without a
 * branch of their own go to the openers, so the name of a door also serves as its id. The dialogs
 * for staff run in the flows of the session and depend on the right for as long as they are open.
 */
#include "RoomMenu.h"

#include "base/Identity.h"
#include "ui/Theme.h"

#include <QClipboard>
#include <QGuiApplication>

RoomMenu::RoomMenu(const ChatNeeds &needs, RoomController &room, Chat &chat, MessageActions &messageActions,
                   const AuthService &auth, const ServiceAddresses &addresses, ExternalLinks &links)
    : m_needs(needs), m_room(room), m_chat(chat), m_messageActions(messageActions), m_auth(auth),
      m_addresses(addresses), m_links(links)
{
    // The account number comes from the account or, without one, from the identity in the room, so
    // a change of either has to be announced.
    connect(&auth, &AuthService::changed, this, &RoomMenu::accountChanged);
    connect(&room, &RoomController::sessionChanged, this, &RoomMenu::accountChanged);
}

QVariantList RoomMenu::buildRoomMenuEntries(bool isChatShown) const
{
    QVariantList entries;
    const auto add = [&](const QString &id, const QString &key, const QString &icon, const QColor &color = {}) {
        QVariantMap entry{{"id", id}, {"text", m_needs.text(key)}, {"icon", icon}, {"danger", id == "disconnect"}};
        // Without a colour of its own, an entry has no "iconColor" at all, rather than an invalid
        // one.
        if (color.isValid())
            entry.insert("iconColor", color);
        entries << entry;
    };
    // Adds nothing when the openers have no entry for the door. The name gives both the id and the
    // text: "chat_settings" gets the text "room.menu.chat_settings", and its id later opens the
    // same door.
    const auto addDoor = [&](const QString &door) {
        if (const auto entry = m_needs.openers.entry(door))
            add(door, "room.menu." + door, entry->icon);
    };
    addDoor("running_poll");
    if (!adminTools().isEmpty())
        add("admin_tools", "room.menu.admin_tools", "admin-panel-settings");
    if (m_room.localUser()->mayClearChat())
        add("clear_chat_all", "room.admin_tools.clear_chat", "delete-sweep");
    // Tested only after the entries above were added, so the menu never begins with a line.
    if (!entries.isEmpty())
        entries << QVariantMap{{"id", ""}, {"text", ""}, {"icon", ""}}; // a line below the entries for staff
    addDoor("chat_settings");
    addDoor("sound_library");
    if (isChatShown)
        add("toggle_chat", "room.menu.hide_chat", "speaker-notes-off");
    else
        add("toggle_chat", "room.menu.show_chat", "chat");
    add("clear_chat_local", "msg.menu.clear_text", "cleaning-services");
    // The icon's colour shows the present state, while the text names what a click will do: when
    // private messages are rejected, the colour is that of danger and the text offers to allow
    // them.
    if (m_chat.privacy()->rejectPrivateMessages())
        add("toggle_reject_pm", "room.menu.allow_pm", "mail-lock", Theme::dangerColor());
    else
        add("toggle_reject_pm", "room.menu.reject_pm", "mail", Theme::successColor());
    if (m_chat.privacy()->readReceipts())
        add("toggle_read_receipts", "room.menu.hide_read_receipts", "done-all", 0x2196F3);
    else
        add("toggle_read_receipts", "room.menu.show_read_receipts", "done-all", 0x9E9E9E);
    add("share_room", "room.menu.share_room", "share");
    add("disconnect", "room.menu.exit", "logout");
    return entries;
}

void RoomMenu::onRoomMenuSelected(const QString &id)
{
    ChatPrivacy &privacy = *m_chat.privacy();
    // The dialogs are run by the session's scope, not by one of this object, which isn't bound to
    // a single session.
    Scope &flows = m_room.session().flows();
    const bool isForbidden = (id == "admin_tools" && adminTools().isEmpty()) ||
                             (id == "clear_chat_all" && !m_room.localUser()->mayClearChat());
    if (isForbidden) { // he has lost the right while the menu was open
        m_needs.refuse("common.forbidden");
    } else if (id == "admin_tools") {
        flows.run(showAdminToolsSheet());
    } else if (id == "clear_chat_all") {
        flows.run(showClearChatForAllDialog());
    } else if (id == "clear_chat_local") {
        m_messageActions.showClearLocalChatDialog();
    } else if (id == "toggle_reject_pm") {
        privacy.setRejectPrivateMessages(!privacy.rejectPrivateMessages());
        // Reads the setting again after the change, so the notice tells the new state.
        m_needs.tell(privacy.rejectPrivateMessages() ? "room.menu.pm_reject_enabled" : "room.menu.pm_reject_disabled");
    } else if (id == "toggle_read_receipts") {
        privacy.setReadReceipts(!privacy.readReceipts());
        m_needs.tell(privacy.readReceipts() ? "room.menu.read_receipts_enabled" : "room.menu.read_receipts_disabled");
    } else if (id == "share_room") {
        // Room 42 gives the service's origin followed by "/42".
        copy(m_addresses.serviceOrigin() + u'/' + QString::number(m_room.roomNumber()), "room.menu.room_link_copied");
    } else {
        // Besides the doors, this also passes on "toggle_chat" and "disconnect".
        m_needs.openers.open(id);
    }
}

// The tools that the user has the right to use.
QStringList RoomMenu::adminTools() const
{
    // The order here is the order of the tools in the sheet.
    QStringList doors{"admin_panel", "new_poll", "competitions", "public_message"};
    doors.removeIf([this](const QString &door) { return !m_needs.openers.offers(door); });
    return doors;
}

Task<> RoomMenu::showAdminToolsSheet()
{
    QVariantList tools;
    // This list stays as it was when the sheet opened, and the test below compares it with the
    // rights of the moment.
    const QStringList doors = adminTools();
    for (const QString &door : doors) {
        const DoorEntry entry = m_needs.openers.entry(door).value_or(DoorEntry());
        tools << QVariantMap{{"id", door},
                             {"text", m_needs.text("room.admin_tools." + door)},
                             {"icon", entry.icon},
                             {"color", entry.color}};
    }
    const QVariantMap values{{"tools", tools}};
    // It closes when he loses the right to use one of them.
    const auto isMeant = [this, doors] {
        // Only a loss counts. If the sheet opened with "admin_panel" and "new_poll", gaining
        // "competitions" changes nothing, but losing "new_poll" makes the test fail.
        const QStringList open = adminTools();
        return std::ranges::all_of(doors, [&](const QString &door) { return open.contains(door); });
    };
    const auto chosen =
        co_await during(m_needs.clock, isMeant, m_needs.dialogs.showAppDialog("AdminToolsSheet", values));
    // There are two layers: the outer value comes from during(), the inner one from the dialog.
    // Both must be there before a door can be opened.
    if (chosen && *chosen)
        m_needs.openers.open((*chosen)->toString());
}

Task<> RoomMenu::showClearChatForAllDialog()
{
    const Question question{.title = "room.clear_chat.title",
                            .text = "room.clear_chat.confirm",
                            .cancel = "room.clear_chat.cancel",
                            .confirm = "room.clear_chat.clear_button",
                            .icon = "delete-sweep",
                            .iconColor = Theme::warningColor(),
                            .confirmColor = Theme::warningColor()};
    // The same right that the menu tests before it starts this dialog, now watched while the
    // question is open.
    const auto isMeant = [this] { return m_room.localUser()->mayClearChat(); };
    const bool isSure = co_await m_needs.askWhile(isMeant, question);
    if (isSure)
        m_chat.outgoing()->clearAllChatMessages();
}

// A shortcut needs both the user's setting and a door that the openers have an entry for. With the
// games switched on but no entry for "games", it is left out. Shortcuts without a setting count as
// wanted.
QVariantList RoomMenu::shortcuts() const
{
    struct Shortcut {
        QString door;
        QString key;
        QColor from;
        QColor to;
        bool isWanted = true;
        QString tipKey = {}; // the key of the tip on its button in the drawer's bar; empty when it has no button there
    };
    const UserSettings &settings = m_needs.settings;
    const QList<Shortcut> all{
        {"gift_leaderboard", "leaderboard_short", 0xF59E0B, 0xD97706, settings.showSupportersInDrawer()},
        {"assistant", "ai_short", 0x7C3AED, 0xEC4899, settings.showAiFriendInDrawer(), "ai_tooltip"},
        {"games", "games_short", 0x3B82F6, 0x06B6D4, settings.showGamesInDrawer(), "games_tooltip"},
        {"gift_showcase", "showcase_short", 0xF48FB1, 0xE91E63},
        {"room_status", "status_short", 0x43A047, 0x2E7D32},
    };
    // The assistant only tells a guest that he needs an account, so the drawer stays open.
    const auto staysHere = [this](const QString &door) {
        return door == "assistant" && m_room.localUser()->isGuestAccount();
    };
    const auto text = [this](const QString &key) {
        // An empty key means that there is no tip, so it must not be looked up as "room.drawer.".
        return key.isEmpty() ? QString() : m_needs.text("room.drawer." + key);
    };
    QVariantList shown;
    for (const Shortcut &shortcut : all) {
        const auto entry = m_needs.openers.entry(shortcut.door);
        if (shortcut.isWanted && entry) {
            shown << QVariantMap{{"door", shortcut.door},
                                 {"text", text(shortcut.key)},
                                 {"tip", text(shortcut.tipKey)},
                                 {"icon", entry->icon},
                                 {"staysHere", staysHere(shortcut.door)},
                                 {"colors", QVariantList{shortcut.from, shortcut.to}}};
        }
    }
    return shown;
}

QString RoomMenu::localAccountNumber() const
{
    // The account's id comes first. If it is missing or below 1, the number is taken from the
    // identity in the room, and if that has none either, the result is a dash. An account with the
    // id 1234 gives "1234" without a look at the identity.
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

// Shared by the room's link and the account number. The second parameter is the key of the notice,
// not its text.
void RoomMenu::copy(const QString &text, const QString &noticeKey)
{
    QGuiApplication::clipboard()->setText(text);
    m_needs.tell(noticeKey);
}
