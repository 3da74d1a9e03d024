// The control panel's tab with the room's songs. RoomSongs makes the changes, and goes on when the tab closes.
#pragma once

#include "admin/PanelNeeds.h"
#include "ui/CardRows.h"

class RoomSongList : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("tabs are made by AdminPanel")
    Q_PROPERTY(bool isKnown READ isKnown NOTIFY changed)
    Q_PROPERTY(QString errorText READ errorText NOTIFY changed)
    Q_PROPERTY(bool isMusicEnabled READ isMusicEnabled NOTIFY changed)
    Q_PROPERTY(bool isUploading READ isUploading NOTIFY changed)
    Q_PROPERTY(QString countText READ countText NOTIFY changed)
    Q_PROPERTY(CardRows *rows READ rows CONSTANT)

public:
    explicit RoomSongList(const PanelNeeds &needs);

    bool isKnown() const { return m_needs.songs->isKnown(); }
    QString errorText() const { return m_needs.songs->errorText(); }
    bool isMusicEnabled() const { return m_needs.songs->isMusicEnabled(); }
    bool isUploading() const { return m_needs.songs->isUploading(); }
    QString countText() const;
    CardRows *rows() { return &m_rows; }

    Q_INVOKABLE void reload() { m_needs.songs->loadSongs(); }
    Q_INVOKABLE void enableMusic(bool isEnabled) { m_needs.songs->setRoomMusicEnabled(isEnabled); }
    Q_INVOKABLE void addSong() { m_needs.songs->addRoomSong(); }
    // Puts a song in front of the row `before`, or at the end when `before` is the number of rows.
    Q_INVOKABLE void moveSong(int row, int before) { m_needs.songs->reorderRoomSongs(row, before); }

Q_SIGNALS:
    void changed();

private:
    void show();
    CardContent card(const Song &song) const;

    const PanelNeeds m_needs;
    CardList<Song> m_rows;
};
