// The dialog with the user's own songs, and the one that he plays to the room.
#pragma once

#include "activities/OwnSong.h"
#include "activities/UserSongs.h"
#include "room/RoomFeature.h"
#include "room/Stay.h"
#include "ui/CardRows.h"

// Joins the account's songs, which don't depend on a room, with the parts made for one stay, and
// offers both to QML. A change of the list refills the rows before changed() goes out, so that a
// reader of playingRow finds the matching rows. The texts and flags are read through to the list
// or the current OwnSong and not stored here.
class SoundLibrary : public QObject, public AppWide<SoundLibrary>, public RoomFeature
{
    Q_OBJECT
    QML_ELEMENT
    QML_SINGLETON
    Q_PROPERTY(OwnSong *ownSong READ ownSong NOTIFY roomChanged)
    Q_PROPERTY(bool isKnown READ isKnown NOTIFY changed)
    Q_PROPERTY(QString errorText READ errorText NOTIFY changed)
    Q_PROPERTY(bool isUploading READ isUploading NOTIFY changed)
    Q_PROPERTY(bool isFull READ isFull NOTIFY changed)
    Q_PROPERTY(QString storage READ storage NOTIFY changed) // "1.0 MB / 50.0 MB"
    Q_PROPERTY(QString files READ files NOTIFY changed)     // "3 / 20"
    Q_PROPERTY(CardRows *rows READ rows CONSTANT)
    Q_PROPERTY(int playingRow READ playingRow NOTIFY changed) // -1 when none of the listed songs is playing
    Q_PROPERTY(bool canPlay READ canPlay NOTIFY changed)

public:
    SoundLibrary(const Ui &ui, ServiceApi &api, SecureSessionStore &sessionStore, FilePicker &files,
                 RoomController &room);

    OwnSong *ownSong() const { return &m_parts->ownSong; }
    bool isKnown() const { return m_songs.isKnown(); }
    const QString &errorText() const { return m_songs.errorText(); }
    bool isUploading() const { return m_songs.isUploading(); }
    bool isFull() const { return m_songs.isFull(); }
    QString storage() const;
    QString files() const;
    CardRows *rows() { return &m_rows; }
    int playingRow() const;
    bool canPlay() const { return ownSong()->canPlayOwnSong(); }

    Q_INVOKABLE void reload() { m_songs.loadUserSongs(); }
    Q_INVOKABLE void addSong() { m_songs.uploadUserSong(); }

    void leaving() override;

Q_SIGNALS:
    void roomChanged();
    void changed();

private:
    struct Parts {
        Parts(const Ui &ui, ServiceApi &api, RoomSession &session) : ownSong(ui, api, session) {}

        OwnSong ownSong;
        // Declared after ownSong, the two scopes are destroyed before it, while the song that
        // deleteSong() uses still exists.
        Scope showing;
        Scope deleting;
    };

    std::unique_ptr<Parts> makeParts(RoomSession &session);
    void onSongsChanged();
    Task<> showSoundLibrary();
    void choose(const Song &song, const QString &entry);
    Task<> deleteSong(Song song);
    Task<> stopSong(QString address, QJsonObject song, Clock::Duration end);

    // UserSongs keeps a reference to this copy, so it has to be declared before m_songs.
    const Ui m_ui;
    ServiceApi &m_api;
    UserSongs m_songs;
    CardList<Song> m_rows;
    const Stay<Parts> m_parts;
    // It stands outside Parts so that stopSong() can outlast the stay in which the song was
    // played. As the last member it is destroyed first, before the m_parts and m_ui which that
    // flow uses.
    Scope m_leaving;
};
