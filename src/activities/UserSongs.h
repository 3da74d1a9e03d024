// The user's own songs, which the service stores and which he can play in any room.
//
// There is one list for the whole run, so an upload goes on when he closes the panel or leaves the room.
#pragma once

#include "services/Change.h"
#include "services/SecureSessionStore.h"
#include "ui/Songs.h"

class UserSongs : public QObject
{
    Q_OBJECT

public:
    UserSongs(const Ui &ui, ServiceApi &api, SecureSessionStore &sessionStore, FilePicker &files);

    bool isKnown() const { return m_isKnown; }
    const QString &errorText() const { return m_errorText; } // of the latest attempt to load the songs
    const QList<Song> &songs() const { return m_songs; }
    int maxSongs() const { return m_maxSongs; } // 0 when the service sets no limit, or doesn't tell it
    qint64 usedBytes() const { return m_usedBytes; }
    qint64 maxBytes() const { return m_maxBytes; }
    bool isUploading() const;
    bool isFull() const { return m_maxSongs > 0 && m_songs.size() >= m_maxSongs; }

    void loadUserSongs();
    void uploadUserSong(); // asks the user for the file and its title
    Task<> deleteUserSong(Song song);

Q_SIGNALS:
    void changed();

private:
    Task<bool> load();
    Task<> chooseSong();
    Task<ApiReply> ask(QString token);
    Task<std::optional<bool>> has(QString token, std::function<bool(const Song &)> isIt);
    Task<ChangeResult> upload(QString token, QString path, QString title, QList<Song> before);
    void takeUploaded(const ChangeResult &result);
    Task<ChangeResult> erase(QString token, Song song);
    void setSongs(const QList<Song> &songs, qint64 usedBytes);

    const Ui &m_ui;
    ServiceApi &m_api;
    SecureSessionStore &m_sessionStore;
    FilePicker &m_files;

    QString m_owner; // the session token with which the songs were loaded
    QList<Song> m_songs;
    int m_maxSongs = 0;
    qint64 m_usedBytes = 0;
    qint64 m_maxBytes = 0;
    QString m_errorText;
    bool m_isKnown = false;
    Scope m_loading;
    Scope m_adding; // asks for the file and its title
};

// The service's reason for a refusal. When it gives none that people can read, the text with the key `otherwise`.
QString userSongsErrorText(const Ui &ui, const ApiReply &reply, const QString &otherwise = "user_songs.server_error");
