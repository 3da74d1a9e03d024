#include "MessageActions.h"

#include "base/Identity.h"
#include "chat/ChatLinks.h"

#include <QClipboard>
#include <QGuiApplication>

using namespace std::chrono_literals;

struct MessageActions::Action {
    QString icon;
    QColor color;
    QString text;
    std::function<void()> run;
    bool isOffered = true;
};

MessageActions::MessageActions(const ChatServices &services, RoomController &room, Chat &chat,
                               ExternalLinks &links, const ServiceAddresses &addresses)
    : m_services(services), m_room(room), m_chat(chat), m_links(links), m_addresses(addresses)
{
}

void MessageActions::tell(const QString &key, Clock::Duration duration, const QVariantMap &values)
{
    m_services.notices.showSnackBar(m_services.texts.text(key, values), QColor(), duration);
}

void MessageActions::openMessageMenu(const ChatMessage &message, QQuickItem *row)
{
    run(askWhatToDo(message, row));
}

Task<> MessageActions::askWhatToDo(ChatMessage message, QPointer<QQuickItem> row)
{
    const QList<Action> quick = quickActions(message);
    const QList<Action> actions = quick + senderActions(message, row);
    QVariantList shown;
    for (const Action &action : actions)
        shown << QVariantMap{{"icon", action.icon}, {"color", action.color}, {"text", action.text}};

    if (row)
        row->setProperty("selected", true);
    const QVariantMap values{{"quickActions", shown.mid(0, quick.size())},
                             {"actions", shown.mid(quick.size())}};
    const auto chosen = co_await m_services.dialogs.showAppDialog("MessageMenuSheet", values);
    if (row)
        row->setProperty("selected", false);
    if (chosen)
        actions[chosen->toInt()].run();
}

QList<MessageActions::Action> MessageActions::offered(QList<Action> actions)
{
    actions.removeIf([](const Action &action) { return !action.isOffered; });
    return actions;
}

QList<MessageActions::Action> MessageActions::quickActions(const ChatMessage &message)
{
    const auto text = [this](const QString &key) { return m_services.texts.text(key); };
    return offered({
        {"content-copy", 0x2196F3, text("msg.menu.copy_tooltip"),
         [=, this] { copyText(message.senderLabel + ": " + message.text); }},
        {"add-reaction", 0xFF9800, text("msg.menu.emoji_tooltip"), [=, this] { run(react(message)); }},
        {"reply", 0x43A047, text("msg.menu.reply_tooltip"), [=, this] { m_chat.outgoing()->reply(message); }},
        {"delete", 0xE53935,
         text(message.isLocal ? "msg.menu.delete_own_tooltip" : "msg.menu.delete_tooltip"),
         [=, this] { run(deleteMessage(message)); }, m_chat.outgoing()->canDelete(message)},
    });
}

QList<MessageActions::Action> MessageActions::senderActions(const ChatMessage &message,
                                                            const QPointer<QQuickItem> &row)
{
    const auto text = [this](const QString &key) { return m_services.texts.text(key); };
    const auto door = [this](const QString &name, const QVariantMap &values) {
        return [=, this] { m_services.openers.open(name, values); };
    };
    const QString identity = message.senderIdentity;
    const QString name = message.senderLabel;
    const bool isOther = !message.isLocal && !identity.isEmpty();
    const bool hasAccount = isOther && userIdFromIdentity(identity);
    const ParticipantView *sender = m_room.participants()->find(identity);
    const bool isModerator = m_room.localUser()->hasPermissionBit(
        Permission::CanViewUserInfo | Permission::CanKick | Permission::CanMute);

    const QVariantMap who{{"identity", identity}, {"name", name}};
    QVariantMap beside = who;
    beside.insert("anchor", QVariant::fromValue(row.data()));
    const Openers &doors = m_services.openers;
    return offered({
        {"alternate-email", 0x009688, u'@' + name, [=, this] { Q_EMIT mentioned(name); }, !message.isLocal},
        {"card-giftcard", 0xE91E63, text("msg.menu.send_gift"), door("send_gift", who),
         hasAccount && doors.offers("send_gift")},
        {"photo-library", 0xE91E63, text("msg.menu.gift_showcase"), door("member_showcase", who),
         hasAccount && doors.offers("member_showcase")},
        {"cleaning-services", 0x607D8B, text("msg.menu.clear_text"), [this] { run(clearHere()); }},
        {"account-circle", sender && sender->isPremium() ? 0xFFA000 : 0x1565C0, text("msg.menu.view_profile"),
         door("profile", who), isOther && sender && sender->isRegistered() && doors.offers("profile")},
        {"forum", 0x42A5F5, text("msg.menu.private_chat"),
         [=, this] { m_chat.conversations()->openPrivateChat(identity); },
         isOther && !m_room.mutes()->localPrivateMuted()},
        {"person-off", 0x607D8B, text("msg.menu.ignore_user"),
         [=, this] {
             m_services.privacy.setUserIgnored(identity, true);
             tell("msg.menu.ignore_done", 2s, {{"name", name}});
         },
         isOther && !m_services.privacy.isUserIgnored(identity)},
        {"admin-panel-settings", 0xFF9800, text("msg.menu.admin_options"), door("participant_admin", beside),
         isOther && sender && isModerator && doors.offers("participant_admin")},
    });
}

Task<> MessageActions::react(ChatMessage message)
{
    QStringList given;
    for (const MessageReaction &reaction : message.reactions)
        given << reaction.emoji;
    const QVariantMap values{{"given", given}};
    const auto emoji = co_await m_services.dialogs.showAppDialog("ReactionPickerSheet", values);
    if (emoji)
        m_chat.outgoing()->sendChatReaction(message, emoji->toString());
}

Task<> MessageActions::deleteMessage(ChatMessage message)
{
    const QString kind = message.isPrivate ? "private" : "public";
    const QVariantMap question{{"icon", "delete"},
                               {"title", m_services.texts.text("chat.delete.title_" + kind)},
                               {"text", m_services.texts.text("chat.delete.confirm_" + kind)},
                               {"cancelText", m_services.texts.text("chat.delete.cancel")},
                               {"confirmText", m_services.texts.text("chat.delete.confirm_btn")},
                               {"danger", true}};
    const bool isSure = co_await m_services.dialogs.confirm("ConfirmDialog", question);
    if (!isSure)
        co_return;
    if (m_chat.outgoing()->deleteChatMessage(message))
        tell("chat.delete.success_" + kind, 1s);
}

Task<> MessageActions::clearHere()
{
    const QVariantMap question{{"icon", "cleaning-services"},
                               {"iconColor", QColor(0x2196F3)},
                               {"title", m_services.texts.text("msg.clear.title_local")},
                               {"text", m_services.texts.text("msg.clear.confirm_local")},
                               {"cancelText", m_services.texts.text("msg.clear.cancel")},
                               {"confirmText", m_services.texts.text("msg.clear.button")}};
    const bool isSure = co_await m_services.dialogs.confirm("ConfirmDialog", question);
    if (!isSure)
        co_return;
    m_chat.outgoing()->clearPublicChatMessages();
    tell("msg.clear.success_local", 2s);
}

void MessageActions::copyText(const QString &text)
{
    QGuiApplication::clipboard()->setText(text);
    tell("msg.copy.success", 1s);
}

void MessageActions::openLink(const QString &link)
{
    const QString address = normalizeChatLink(link, QUrl(m_addresses.serviceOrigin()).host());
    if (isOpenableLink(address))
        m_links.launchExternalUrl(QUrl(address));
}

void MessageActions::showPicture(const QString &address)
{
    m_room.session().flows().run([this, address]() -> Task<> {
        const QVariantMap values{{"address", address}};
        co_await m_services.dialogs.showAppDialog("ChatImageViewer", values);
    });
}

void MessageActions::togglePrivateChatBlock(const PrivateConversation &conversation)
{
    m_chat.conversations()->togglePrivateChatBlock(conversation.peerIdentity);
    tell(conversation.isBlocked ? "chat.private.unblocked" : "chat.private.blocked", 2s,
         {{"name", conversation.peerName}});
}

void MessageActions::deletePrivateConversation(const PrivateConversation &conversation)
{
    run(askToDelete(conversation));
}

Task<> MessageActions::askToDelete(PrivateConversation conversation)
{
    const QVariantMap name{{"name", conversation.peerName}};
    const QVariantMap question{{"icon", "delete"},
                               {"title", m_services.texts.text("chat.private.delete_title")},
                               {"text", m_services.texts.text("chat.private.delete_confirm", name)},
                               {"cancelText", m_services.texts.text("chat.private.delete_cancel")},
                               {"confirmText", m_services.texts.text("chat.private.delete_button")},
                               {"danger", true}};
    const bool isSure = co_await m_services.dialogs.confirm("ConfirmDialog", question);
    if (isSure)
        m_chat.conversations()->deletePrivateConversation(conversation.peerIdentity);
}
