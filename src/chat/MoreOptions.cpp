#include "MoreOptions.h"

Task<> MoreOptions::ask()
{
    QVariantList tiles;
    for (const char *door : {"camera", "voice_note", "chat_photo", "saved_messages"}) {
        if (const auto entry = m_ui.openers.entry(door)) {
            tiles << QVariantMap{
                {"door", door}, {"icon", entry->icon}, {"color", entry->color}, {"text", m_ui.text(entry->text)}};
        }
    }
    const QVariantMap values{{"tiles", tiles}};
    const auto door = co_await m_ui.dialogs.showAppDialog("MoreOptionsSheet", values);
    if (door)
        m_ui.openers.open(door->toString());
}
