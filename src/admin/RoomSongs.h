// The songs that the service plays in the room, and whether it plays them. Staff add, sort and delete them.
//
// It belongs to the room's session, so an upload goes on when the panel closes.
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
    bool isUploading() const { return m_isUploading; }
    const QList<Song> &songs() const { return m_songs; }
    int maxSongs() const { return m_maxSongs; }

    void loadSongs(); // and whether the service plays them
    void setRoomMusicEnabled(bool isEnabled);
    void addRoomSong();
    void deleteRoomSong(const Song &song);
    void reorderRoomSongs(int song, int before); // as RoomSongList::moveSong()

Q_SIGNALS:
    void changed();

private:
    Task<> load();
    Task<> switchMusic(bool isEnabled);
    void applyRoomMusicEnabled(bool isEnabled);
    Task<> chooseSong();
    Task<Outcome> upload(QString path, QString title);
    Task<> askAndDelete(Song song);
    Task<> tellOrder();
    Task<ChangeResult> sendOrder(QList<Song> songs) const;
    void edit(const QList<Song> &songs);

    using Check = std::function<bool(const QList<Song> &)>;
    Task<std::optional<bool>> look(Check isSo) const; // asks the service for its present list

    const Ui &m_ui;
    PanelActions &m_actions;
    Floor &m_floor;
    FilePicker &m_files;
    QList<Song> m_songs;
    QList<Song> m_stored; // as the service has them
    int m_maxSongs = 20;
    QString m_errorText;
    bool m_isKnown = false;
    bool m_isMusicEnabled = false;
    bool m_isUploading = false;
    Scope m_loading;
    Scope m_switching;
    Scope m_ordering;
    Scope m_adding;
    Scope m_deleting;
};
