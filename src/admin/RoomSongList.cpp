#include "RoomSongList.h"

#include "base/Numbers.h"
#include "base/Times.h"

RoomSongList::RoomSongList(const PanelNeeds &needs)
    : m_needs(needs),
      m_rows([this](const RoomSong &song) { return card(song); },
             [this](const RoomSong &song, const QString &) { m_needs.songs->deleteRoomSong(song); })
{
    connect(needs.songs.get(), &RoomSongs::changed, this, &RoomSongList::show);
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

CardContent RoomSongList::card(const RoomSong &song) const
{
    CardContent card{.name = song.title};
    if (song.seconds > 0)
        card.addFact("schedule", formatMinutesSeconds(song.seconds * 1000));
    if (song.bytes > 0)
        card.addFact("storage", formatByteSize(song.bytes));
    card.addEntry("delete", "delete", m_needs.ui.text("admin.songs.delete"), Outcome::red);
    return card;
}
