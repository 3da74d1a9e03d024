/*
 * Builds the tiles of the sheet and acts on the answer: open() runs ask(), which fills m_tiles,
 * waits for the dialog, and then opens or holds the chosen door. The emoji tile has no opener
 * behind it and leads to emojiChosen() instead. A change of the openers goes through refresh().
 */
#include "MoreOptions.h"

#include "ui/MenuEntries.h"

MoreOptions::MoreOptions(const Ui &ui, RoomController &room) : m_ui(ui), m_room(room)
{
    connect(&ui.openers, &Openers::changed, this, &MoreOptions::refresh);
}

void MoreOptions::open(bool withEmoji)
{
    m_hasEmoji = withEmoji;
    m_room.session().flows().run(ask());
}

void MoreOptions::refresh()
{
    // Nothing to update before the first ask() has filled the tiles.
    if (m_tiles.isEmpty())
        return;
    m_tiles = keepEntries(m_tiles, offered(), "door");
    Q_EMIT changed();
}

QVariantList MoreOptions::offered() const
{
    QVariantList tiles;
    if (m_hasEmoji)
        tiles << QVariantMap{
            {"door", "emoji"}, {"icon", "mood"}, {"color", QColor(0xFF8F00)}, {"text", m_ui.text("chat.input.emoji")}};
    for (const char *door : {"camera", "voice_note", "chat_photo", "saved_messages"}) {
        // A door without an entry is left out; the others keep the order of this list.
        if (const auto entry = m_ui.openers.entry(door)) {
            tiles << QVariantMap{{"door", door},
                                 {"icon", entry->icon},
                                 {"color", entry->color},
                                 {"text", m_ui.text(entry->text)},
                                 {"active", entry->state == DoorEntry::Active},
                                 {"muted", entry->state == DoorEntry::Muted},
                                 {"canBeHeld", bool(entry->hold)}};
        }
    }
    return tiles;
}

Task<> MoreOptions::ask()
{
    m_tiles = offered();
    Q_EMIT changed();
    const auto answer = co_await m_ui.dialogs.showAppDialog("MoreOptionsSheet");
    if (!answer)
        co_return;
    const QVariantMap chosen = answer->toMap();
    const QString door = chosen["door"].toString();
    if (door == "emoji")
        Q_EMIT emojiChosen();
    else if (chosen["held"].toBool())
        m_ui.openers.hold(door);
    else
        m_ui.openers.open(door);
}
