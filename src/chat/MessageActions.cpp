/*
 * Collects the actions that fit a message, shows them as a sheet or a menu, and runs the chosen
 * one; it also serves clicks on links and pictures and the actions for private conversations.
 * askWhatToDo() joins the lists from quickActions() and senderActions(), and the dialog's answer
 * is an index into the joined list. What has to wait for the user is a coroutine, started through
 * run() in the session's flows. Those coroutines take messages and conversations by value, because
 * a caller's reference may be gone when they go on after a co_await.
 */
#include "MessageActions.h"

#include "base/ChatText.h"
#include "chat/ChatLinks.h"

#include <QClipboard>
#include <QGuiApplication>

using namespace std::chrono_literals;

// Only `needs` is copied. The other objects are kept as references and must outlive this one.
MessageActions::MessageActions(const ChatNeeds &needs, RoomController &room, Chat &chat, ExternalLinks &links,
                               const ServiceAddresses &addresses)
    : m_needs(needs), m_room(room), m_chat(chat), m_links(links), m_addresses(addresses)
{}

// Opens a sheet, or at the place `at` a menu.
Task<> MessageActions::askWhatToDo(ChatMessage message, QPointer<QQuickItem> row, std::optional<QPointF> at)
{
    // The quick actions must stand first, since the sheet's two parts are cut from the joined list
    // by their number.
    const QList<MenuAction> quick = quickActions(message);
    const QList<MenuAction> actions = quick + senderActions(message, row);
    QVariantList shown;
    for (const MenuAction &action : actions) {
        // The id is the action's index, as shown.size() is read before the row is added: the first
        // gets "0", the next "1".
        shown << QVariantMap{{"id", QString::number(shown.size())},
                             {"icon", action.icon},
                             {"color", action.color},
                             {"iconColor", action.color},
                             {"text", m_needs.text(action.text)}};
    }

    if (row)
        row->setProperty("selected", true);
    // With four quick actions, the second part begins with id "4". The ids go on counting across
    // both parts, so either part's answer finds its action.
    const QVariantMap values{{"quickActions", shown.mid(0, quick.size())}, {"actions", shown.mid(quick.size())}};
    std::optional<QVariant> chosen;
    if (at)
        chosen = co_await m_needs.dialogs.showMenu(shown, row, *at);
    else
        chosen = co_await m_needs.dialogs.showAppDialog("MessageMenuSheet", values);
    // The list may have destroyed the row while the menu was open; the QPointer is null then.
    if (row)
        row->setProperty("selected", false);
    // Without a choice nothing runs. Otherwise the id is turned back into the index.
    if (chosen)
        actions[chosen->toInt()].run();
}

// Takes out what isn't offered before askWhatToDo() numbers the actions, so ids and visible
// entries agree.
QList<MenuAction> MessageActions::offered(QList<MenuAction> actions)
{
    actions.removeIf([](const MenuAction &action) { return !action.isOffered; });
    return actions;
}

QList<MenuAction> MessageActions::quickActions(const ChatMessage &message)
{
    // Each action that needs the message captures a copy of it, as it runs long after this method
    // has returned. Reacting and deleting ask further questions and so start flows of their own.
    return offered({
        {"content-copy", 0x2196F3, "msg.menu.copy_tooltip",
         [=, this] { copyText(message.senderLabel + ": " + message.text); }},
        {"add-reaction", 0xFF9800, "msg.menu.emoji_tooltip", [=, this] { run(react(message)); }},
        {"reply", 0x43A047, "msg.menu.reply_tooltip", [=, this] { m_chat.outgoing()->reply(message); }},
        {"delete", 0xE53935, message.isLocal ? "msg.menu.delete_own_tooltip" : "msg.menu.delete_tooltip",
         [=, this] { run(deleteMessage(message)); }, m_chat.outgoing()->canDelete(message)},
    });
}

QList<MenuAction> MessageActions::senderActions(const ChatMessage &message, const QPointer<QQuickItem> &row)
{
    const QString identity = message.senderIdentity;
    const QString name = message.senderLabel;
    // A message without an identity counts as nobody else's, so actions that need to know the
    // person are left out. Mentioning needs just the name and is offered for it all the same.
    const bool isOther = !message.isLocal && !identity.isEmpty();
    const QVariantMap who{{"identity", identity}, {"name", name}};
    QVariantMap whoAtRow = who;
    whoAtRow.insert("anchor", QVariant::fromValue(row.data())); // the menu opens beside the message
    // These actions belong to other features.
    const auto door = [&](const QString &name, const QVariantMap &values, const QString &text = {}) {
        // In here `name` is the feature's name and hides the member's. For one's own messages the
        // result is an entry that offered() removes again.
        return isOther ? MenuAction::door(m_needs, name, values, text) : MenuAction{.isOffered = false};
    };
    return offered({
        {"alternate-email", 0x009688, u'@' + name, [=, this] { Q_EMIT mentioned(name); }, !message.isLocal},
        door("send_gift", who),
        door("member_showcase", who, "msg.menu.gift_showcase"),
        {"cleaning-services", 0x607D8B, "msg.menu.clear_text", [this] { run(clearHere()); }},
        door("profile", who, "msg.menu.view_profile"),
        // Agreed: here staff need no right for it, unlike in the person's own menu.
        {"forum", 0x42A5F5, "msg.menu.private_chat", [=, this] { m_chat.conversations()->openPrivateChat(identity); },
         isOther && !m_room.mutes()->localPrivateMuted()},
        {"person-off", 0x607D8B, "msg.menu.ignore_user",
         [=, this] {
             m_needs.privacy.setUserIgnored(identity, true);
             m_needs.tell("msg.menu.ignore_done", {{"name", name}});
         },
         isOther && !m_needs.privacy.isUserIgnored(identity)},
        door("participant_admin", whoAtRow, "msg.menu.admin_options"),
    });
}

Task<> MessageActions::react(ChatMessage message)
{
    // The picker is told which emoji the message already has, as it stood when the menu was
    // opened.
    QStringList given;
    for (const MessageReaction &reaction : message.reactions)
        given << reaction.emoji;
    const QVariantMap values{{"given", given}};
    // Empty when the user closes the picker without a choice; then nothing is sent.
    const auto emoji = co_await m_needs.dialogs.showAppDialog("ReactionPickerSheet", values);
    if (emoji)
        m_chat.outgoing()->sendChatReaction(message, emoji->toString());
}

Task<> MessageActions::deleteMessage(ChatMessage message)
{
    // Completes the text keys below, for example "chat.delete.title_private".
    const QString kind = message.isPrivate ? "private" : "public";
    const QString beginning = sanitizeSingleLine(message.text);
    const auto apart = [](const QString &text) { // each keeps its own direction in the sentence
        return QChar(0x2068) + text + QChar(0x2069);
    };
    // If no text is left after cleaning, the question names the message with the word for an image
    // instead.
    const Question question{.title = "chat.delete.title_" + kind,
                            .text = "chat.delete.confirm_" + kind,
                            .cancel = "chat.delete.cancel",
                            .confirm = "chat.delete.confirm_btn",
                            .values = {{"name", apart(message.senderLabel)},
                                       {"text", apart(beginning.isEmpty() ? m_needs.text("common.image") : beginning)}},
                            .icon = "delete",
                            .isDangerous = true};
    // A function and not a value, because the right to clear the chat can change while the
    // question is open. One's own messages need no such right.
    const auto isMeant = [this, isOwn = message.isLocal] { return isOwn || m_room.localUser()->mayClearChat(); };
    // The menu may have stood open for a while, so the right is checked again before the question
    // appears.
    if (!isMeant()) {
        m_needs.refuse("common.forbidden");
        co_return;
    }
    const bool isSure = co_await m_needs.askWhile(isMeant, question);
    if (!isSure)
        co_return;
    // Success is told only if the message really was deleted; otherwise this method stays silent.
    if (m_chat.outgoing()->deleteChatMessage(message))
        m_needs.tell("chat.delete.success_" + kind, {}, 1s);
}

// Reached from a message's menu and from showClearLocalChatDialog(). No right is checked, unlike
// in deleteMessage(), so a plain ask() is enough.
Task<> MessageActions::clearHere()
{
    const Question question{.title = "msg.clear.title_local",
                            .text = "msg.clear.confirm_local",
                            .cancel = "msg.clear.cancel",
                            .confirm = "msg.clear.button",
                            .icon = "cleaning-services",
                            .iconColor = 0x2196F3};
    const bool isSure = co_await m_needs.ask(question);
    if (!isSure)
        co_return;
    m_chat.outgoing()->clearPublicChatMessages();
    m_needs.tell("msg.clear.success_local");
}

// Copies the text just as given. The menu puts the sender before it, as in "Ann: Hello", while
// other callers decide for themselves.
void MessageActions::copyText(const QString &text)
{
    QGuiApplication::clipboard()->setText(text);
    m_needs.tell("msg.copy.success", {}, 1s);
}

// The link is normalized first, and the result is both checked and opened, so the check applies to
// the very address that is launched. A link that fails it is dropped without a message.
void MessageActions::openLink(const QString &link)
{
    const QString address = normalizeChatLink(link, QUrl(m_addresses.serviceOrigin()).host());
    if (isOpenableLink(address))
        m_links.launchExternalUrl(QUrl(address));
}

void MessageActions::showPicture(const QString &address)
{
    // A coroutine lambda reads its captures from the lambda object. Therefore the lambda itself is
    // handed over: called here as a temporary, it would be gone while the viewer is still open.
    m_room.session().flows().run([this, address]() -> Task<> {
        const QVariantMap values{{"address", address}};
        co_await m_needs.dialogs.showAppDialog("ChatImageViewer", values);
    });
}

void MessageActions::togglePrivateChatBlock(const PrivateConversation &conversation)
{
    m_chat.conversations()->togglePrivateChatBlock(conversation.peerIdentity);
    // isBlocked must still be the state before the toggle: true leads to the "unblocked" notice.
    // So a caller mustn't pass a reference to an entry that the toggle itself changes.
    m_needs.tell(conversation.isBlocked ? "chat.private.unblocked" : "chat.private.blocked",
                 {{"name", conversation.peerName}}, 5s);
}

// Undoes the "ignore" action of senderActions(), by the same identity. The name serves only for
// the notice.
void MessageActions::stopIgnoring(const PrivateConversation &conversation)
{
    m_needs.privacy.setUserIgnored(conversation.peerIdentity, false);
    m_needs.tell("participants.quick.unignore_done", {{"name", conversation.peerName}});
}

void MessageActions::deletePrivateConversation(const PrivateConversation &conversation)
{
    // Returns at once; the conversation is copied into the flow, which waits for the answer.
    run(askToDelete(conversation));
}

Task<> MessageActions::askToDelete(PrivateConversation conversation)
{
    const Question question{.title = "chat.private.delete_title",
                            .text = "chat.private.delete_confirm",
                            .cancel = "chat.private.delete_cancel",
                            .confirm = "chat.private.delete_button",
                            .values = {{"name", conversation.peerName}},
                            .icon = "delete",
                            .isDangerous = true};
    const bool isSure = co_await m_needs.ask(question);
    // Only the identity is used for deleting, so it doesn't matter if the name in this copy has
    // become outdated meanwhile.
    if (isSure)
        m_chat.conversations()->deletePrivateConversation(conversation.peerIdentity);
}
