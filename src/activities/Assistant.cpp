/*
 * Starts and ends the assistant's chat and puts its texts on the clipboard. The constructor gives
 * m_chat the function that builds a chat from a session, and offers an opener that takes the same
 * path as the view, through setAssistantChatOpen. Copying a whole text first asks in a sheet,
 * while copying a selection happens at once.
 */
#include "Assistant.h"

#include "ui/Clipboard.h"

Assistant::Assistant(const AssistantNeeds &needs, RoomController &room)
    : m_needs(needs), m_room(room),
      m_chat(
          room, [this](RoomSession &session) { return std::make_unique<AssistantChat>(m_needs, session); },
          [this] { Q_EMIT roomChanged(); })
{
    needs.openers.offer("assistant", {.icon = "smart-toy", .color = 0x7C3AED, .text = "ai.title"},
                        [this](const QVariantMap &) { setAssistantChatOpen(true); });
}

void Assistant::setAssistantChatOpen(bool open)
{
    // A guest who asks to close still reaches the last branch, as just opening is diverted.
    if (open && m_room.localUser()->isGuestAccount())
        m_needs.openers.open("guest_sign_in", {{"feature", memberName(GuestSignInFeature::AiChat)}});
    else if (open && !m_chat->isOpen())
        m_chat->open(m_room.currentRoomDisplayName());
    else if (!open && m_chat->isOpen())
        m_chat->close();
}

void Assistant::showAssistantCopySheet(const QString &text)
{
    m_copying.restart(offerToCopy(text));
}

// Takes the text by value, as the caller's reference may be gone when the sheet is answered.
Task<> Assistant::offerToCopy(QString text)
{
    const auto answer = co_await m_needs.dialogs.showAppDialog("AssistantCopySheet");
    if (answer)
        Clipboard::present().copy(text, "ai.copied");
}

// Copies the text without the invisible marks that keep foreign words in order, and with ordinary line breaks.
void Assistant::copySelection(QString text) const
{
    static const QRegularExpression marks("[\\x{2068}\\x{2069}]"), lineEnds("[\\x{2028}\\x{2029}]");
    Clipboard::present().copy(text.remove(marks).replace(lineEnds, "\n"), "ai.copied");
}
