/*
 * Turns "public_message" and "user_warning" messages into dialogs. Announcements wait in m_unread,
 * which a single showAll() task works through from the front; handlePublicAnnouncement() adds to
 * the list and decides whether that task must start again. Warnings have a path of their own, with
 * a limit on their number and turns instead of a list. Texts are cleaned on arrival, before
 * anything is shown or added to the chat.
 */
#include "Announcements.h"

#include "base/ChatText.h"
#include "chat/ChatLinks.h"
#include "ui/Theme.h"

static const QString view = QStringLiteral("AnnouncementDialog");

Announcements::Announcements(const ChatNeeds &needs, RoomSession &session)
    : m_needs(needs), m_session(session), m_warnings(needs.clock)
{
    // The mute is checked only on this way in. AnnouncementComposer calls
    // handlePublicAnnouncement() directly for the user's own announcements.
    session.messages().on("public_message", [this](const RoomMessage &message) {
        if (!m_session.mutes().of(message.sender).chat.isOn)
            handlePublicAnnouncement(message);
    });
    session.messages().on("user_warning", [this](const RoomMessage &message) { receiveUserWarning(message); });
}

void Announcements::handlePublicAnnouncement(const RoomMessage &message)
{
    const QString imageUrl = message.content.text("imageUrl");
    // The role comes from the session's own knowledge of the sender, not from the "senderTp" in
    // the message. An address that isPictureAddress() refuses is dropped, while the text is still
    // shown.
    const Announcement announcement{.senderName =
                                        m_session.names().participantDisplayLabel(message.sender, message.senderName),
                                    .senderRole = m_session.roles().participantRole(message.sender),
                                    .text = sanitizeChatText(removeLoneSurrogates(message.content.text("text"))),
                                    .imageUrl = isPictureAddress(imageUrl) ? imageUrl : QString()};
    // Tested after the cleaning: what has neither text nor picture left makes no sound and no row
    // in the chat.
    if (announcement.text.isEmpty() && announcement.imageUrl.isEmpty())
        return;
    if (message.content.truth("sendAsChat"))
        addToChat(announcement);
    m_needs.sounds.playSoundEffect("mention.wav", SoundEffectsPlayer::CallsTheUser);
    const bool isOwn = message.sender == m_session.localUser().localIdentity();
    // An entry in m_unread alone doesn't prove that a dialog is open, as the first one may still
    // be waiting until the user is free.
    const bool isOneOpen = !m_unread.isEmpty() && m_needs.dialogs.shows(view);
    if (isOneOpen) // Agreed: a new announcement replaces the one that is still open.
        m_unread.removeFirst();
    // If A is open and B arrives, A is removed, B goes to the front and is shown at once. If A is
    // only waiting, B goes behind it, the size is 2, and the running task reaches B later. The
    // user's own announcement goes in front of a waiting A, which then follows it.
    const bool isAwaited = isOwn || isOneOpen;
    m_unread.insert(isAwaited ? 0 : m_unread.size(), announcement);
    // Only one showAll() may work on the list, since each removes the first entry when its dialog
    // ends. Size 1 means that the list was empty before, so no task was at work.
    if (isAwaited || m_unread.size() == 1)
        m_announcing.restart(showAll(isAwaited));
}

// An entry stays in the list until its dialog has ended; this is how handlePublicAnnouncement()
// knows that one is open or waiting. Only the first round can be awaited, and later entries wait
// until the user is free.
Task<> Announcements::showAll(bool isAwaited)
{
    for (; !m_unread.isEmpty(); isAwaited = false) {
        co_await show(m_unread.first(), isAwaited);
        m_unread.removeFirst();
    }
}

void Announcements::addToChat(const Announcement &announcement)
{
    ChatMessage row = m_session.chatLog().newSystemMessage(announcement.text, "public_message");
    row.senderLabel = announcement.senderName;
    row.imageUrl = announcement.imageUrl;
    m_session.chatLog().append(row);
}

// Empty parts leave no gap: with a text alone the lines are title, text, an empty line and the
// footer. A sender's name adds itself and an empty line after the title.
QString Announcements::announcementCopyText(const Announcement &announcement) const
{
    const Translations &texts = m_needs.texts;
    QStringList lines{"📢 " + texts.text("public_msg.title")};
    if (!announcement.senderName.isEmpty())
        lines << announcement.senderName << QString();
    if (!announcement.text.isEmpty())
        lines << announcement.text;
    if (!announcement.imageUrl.isEmpty())
        lines << texts.text("public_msg.copy_image", {{"url", announcement.imageUrl}});
    lines << QString() << texts.text("public_msg.copy_footer");
    return lines.join(u'\n');
}

// Takes a copy, because the list that the announcement comes from can change while the dialog is
// open.
Task<> Announcements::show(Announcement announcement, bool isAwaited)
{
    const Arrival arrival{.icon = "campaign", .text = m_needs.text("public_msg.is_here"), .isAwaited = isAwaited};
    const QVariantMap values{{"senderName", announcement.senderName},
                             {"accent", Theme::roleColor(announcement.senderRole)},
                             {"text", announcement.text},
                             {"imageUrl", announcement.imageUrl},
                             {"copyText", announcementCopyText(announcement)}};
    co_await m_needs.showWhenFree(arrival, view, values);
}

// A warning counts only when its sender's role allows him to warn the user.
void Announcements::receiveUserWarning(const RoomMessage &message)
{
    const QString &sender = message.sender;
    const QString &self = m_session.localUser().localIdentity();
    const QString to = message.content.text("to");
    const RoomRoles &roles = m_session.roles();
    const QString text = sanitizeMultilineText(removeLoneSurrogates(message.content.text("text")));
    // A warning without "to" is meant for everybody and counts for this user as well. take() must
    // stay last: it is reached only by warnings that pass all other tests, so the dropped ones
    // don't use up the eight allowed per minute.
    if (sender == self || (!to.isEmpty() && to != self) || text.isEmpty() || m_needs.privacy.isUserIgnored(sender) ||
        m_session.mutes().of(sender).chat.isOn ||
        !RoomRoles::canRoleActOn(roles.participantRole(sender), roles.participantRole(self)) ||
        !m_warnings.take({}, {8, std::chrono::minutes(1)}))
        return;
    // Sounds at once, even if the dialog has to wait behind an earlier warning.
    m_needs.sounds.playSoundEffect("mention.wav", SoundEffectsPlayer::CallsTheUser);
    m_warning.run(showWarning(m_session.names().participantDisplayLabel(sender, message.senderName), text));
}

// Warnings are shown one after the other. Each stays open until the user confirms it.
Task<> Announcements::showWarning(QString senderLabel, QString text)
{
    // The turn is held until this task ends, so the next warning can't open before this dialog is
    // closed.
    const auto turn = co_await m_warningTurns.next();
    const Arrival arrival{.icon = "warning", .text = m_needs.text("warning.is_here")};
    const QVariantMap values{{"senderLabel", senderLabel}, {"text", text}};
    co_await m_needs.showWhenFree(arrival, "ReceivedWarningDialog", values);
}
