// The songs that the service plays in the room, and whether it plays them. Staff add, sort and delete them.
//
// What the user changes belongs to his account, and goes on when the panel closes or he leaves the room.
#pragma once

#include "admin/PanelActions.h"
#include "ui/Songs.h"

class RoomSongs : public QObject
{
    Q_OBJECT

public:
    RoomSongs(const Ui &ui, PanelActions &actions, Floor &floor, FilePicker &files);

    bool isKnown() const { return m_isKnown; }
    const QString &errorText() const { return m_errorText; } // of the latest attempt to load the songs
    bool isMusicEnabled() const { return m_isMusicEnabled; }
    bool isUploading() const;
    const QList<Song> &songs() const { return m_songs; }
    int maxSongs() const { return m_maxSongs; }

    void setView(QObject *view) { m_view = view; } // the tab, until it closes
    void loadSongs(); // and whether the service plays them
    void setRoomMusicEnabled(bool isEnabled);
    void addRoomSong();
    void deleteRoomSong(const Song &song);
    void reorderRoomSongs(int song, int before); // as RoomSongList::moveSong()

    using Telling = std::function<void(const Ui &, const ChangeResult &)>;

Q_SIGNALS:
    void changed();

private:
    Eventual<ChangeResult> send(const char *what, const Change &change, const Telling &tell) const;
    Telling onlyUnseen(const char *refused) const;
    Task<> load();
    Task<> switchMusic(bool isEnabled);
    void applyRoomMusicEnabled(bool isEnabled);
    Task<> chooseSong();
    Task<> askAndDelete(Song song);
    Task<> tellOrder();
    void edit(const QList<Song> &songs);

    const Ui &m_ui;
    PanelActions &m_actions;
    Floor &m_floor;
    FilePicker &m_files;
    QPointer<QObject> m_view;
    QList<Song> m_songs;
    QList<Song> m_stored; // as the service has them
    int m_maxSongs = 20;
    QString m_errorText;
    bool m_isKnown = false;
    bool m_isMusicEnabled = false;
    const std::shared_ptr<int> m_orders = std::make_shared<int>(0); // how often he has sorted the songs
    Turns m_turns; // one order at a time
    Scope m_loading;
    Scope m_switching;
    Scope m_ordering;
    Scope m_adding;
    Scope m_deleting;
};
