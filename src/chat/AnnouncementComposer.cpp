/*
 * Gives staff a door to the announcement dialog and sends what they write there. The dialog hands
 * its text to submitAnnouncementDialog(), which starts a task, and m_sending carries the outcome
 * back to the dialog. The right to speak is checked for the door and again just before sending.
 * After success the announcement also goes through the user's own Announcements, as if it had been
 * received.
 */
#include "AnnouncementComposer.h"

#include "base/ChatText.h"

AnnouncementComposer::AnnouncementComposer(const Ui &ui, RoomController &room, Chat &chat)
    : m_ui(ui), m_room(room), m_chat(chat)
{
    ui.openers.offer("public_message",
                     {.icon = "campaign",
                      .color = 0xE64A19,
                      .text = "room.admin_tools.public_message",
                      .isOpen = [this](const QVariantMap &) { return maySpeakToAll(); }},
                     [this](const QVariantMap &) { m_room.session().flows().run(compose()); });
}

// Only staff with this right can write announcements, and not while they are muted; the other programs ignore any from
// somebody else.
bool AnnouncementComposer::maySpeakToAll() const
{
    const LocalUser &user = m_room.session().localUser();
    return !m_room.mutes()->localChatMuted() && m_room.session().roles().isStaff(user.localIdentity()) &&
           user.hasPermissionBit(Permission::CanSendMessage);
}

// The size counts UTF-16 units after trimming: 500 letters with spaces around them pass, 501
// letters don't, and an emoji outside the basic plane counts as two.
bool AnnouncementComposer::isValid(const QString &text)
{
    return text.trimmed().size() <= longestText() && !isVisuallyBlank(text);
}

Task<> AnnouncementComposer::compose()
{
    // Clears the outcome of an earlier attempt, which the new dialog would otherwise show.
    m_sending.reset();
    co_await m_ui.dialogs.showAppDialog("NewAnnouncementDialog");
}

void AnnouncementComposer::submitAnnouncementDialog(const QString &text, bool sendAsChat)
{
    // A second press during a sending is ignored, so one text can't go out twice. The text is
    // checked here again, whatever the dialog has allowed.
    if (m_sending.isRunning() || !isValid(text))
        return;
    m_sending.begin();
    m_room.session().flows().run(sendPublicAnnouncement(text, sendAsChat));
}

// Every return here must be preceded by fail() or succeed(), because the dialog learns only from
// m_sending that the attempt is over.
Task<> AnnouncementComposer::sendPublicAnnouncement(QString text, bool sendAsChat)
{
    if (!maySpeakToAll()) { // he may have lost the right while he was writing
        m_sending.fail(m_ui.text("public_msg.forbidden"));
        co_return;
    }
    if (m_room.session().messages().isTooMuch("public_message")) {
        m_sending.fail(m_ui.text("warning.rate_limited"));
        co_return;
    }
    const LocalUser &user = m_room.session().localUser();
    // Lone surrogates are removed before the other cleaning, and emoticons are replaced last, in
    // the text that is left.
    const QJsonObject announcement{{"type", "public_message"},
                                   {"text", replaceEmoticonsWithEmoji(sanitizeChatText(removeLoneSurrogates(text)))},
                                   {"senderName", sanitizeSingleLine(user.displayName())},
                                   {"senderTp", user.localRole()},
                                   {"sendAsChat", sendAsChat},
                                   {"ts", m_ui.clock.msSinceEpoch()}};
    const Eventual<> sent = m_room.session().messages().send(announcement);
    try {
        co_await sent;
    } catch (const FailureError &) {
        m_sending.fail(m_ui.text("public_msg.not_sent"));
        co_return;
    }
    m_sending.succeed();
    // Comes only after the sending has succeeded, so a failed announcement appears nowhere. The
    // same JSON is passed on, so "sendAsChat" works here too, and the user's own identity as
    // sender makes the dialog open at once.
    m_chat.announcements().handlePublicAnnouncement({.type = "public_message",
                                                     .content = JsonRecord(announcement),
                                                     .sender = user.localIdentity(),
                                                     .senderName = user.displayName()});
}
