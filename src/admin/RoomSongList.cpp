/*
 * Turns the songs that RoomSongs holds into card rows with a delete entry, and refreshes them
 * whenever RoomSongs reports a change.
 */
#include "RoomSongList.h"

#include "ui/Theme.h"

RoomSongList::RoomSongList(const PanelNeeds &needs)
    : m_needs(needs), m_rows([this](const Song &song) { return card(song); },
                             [this](const Song &song, const QString &) { m_needs.songs->deleteRoomSong(song); })
{
    connect(needs.songs.get(), &RoomSongs::changed, this, &RoomSongList::show);
    // While this tab exists, RoomSongs leaves out the messages for successes that the tab shows
    // itself.
    needs.songs->setView(this);
    // Songs loaded earlier appear at once, before reload() has its answer.
    show();
    reload();
}

void RoomSongList::show()
{
    m_rows.show(m_needs.songs->songs());
    Q_EMIT changed();
}

QString RoomSongList::countText() const
{
    return m_needs.ui.text("admin.songs.count", {{"count", m_rows.count()}, {"max", m_needs.songs->maxSongs()}});
}

CardContent RoomSongList::card(const Song &song) const
{
    CardContent card = song.card();
    card.addEntry("delete", "delete", m_needs.ui.text("admin.songs.delete"), Theme::dangerColor());
    return card;
}
