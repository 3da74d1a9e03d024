// The song that the user plays to the room, during one stay. The service plays it but doesn't report its progress, so
// the position is computed from the requests that it has accepted.
//
// Only somebody who is alone on the stage can play a song. It stops when he leaves the stage, or when
// somebody joins him there.
#pragma once

#include "base/Times.h"
#include "room/RoomSession.h"
#include "services/Change.h"
#include "ui/Songs.h"

class OwnSong : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("")
    Q_PROPERTY(bool isShown READ isShown NOTIFY changed)
    Q_PROPERTY(bool isPaused READ isPaused NOTIFY changed)
    Q_PROPERTY(bool isBusy READ isBusy NOTIFY changed)
    Q_PROPERTY(double duration READ duration NOTIFY changed)

public:
    OwnSong(const Ui &ui, ServiceApi &api, RoomSession &session);

    bool canPlayOwnSong() const;
    bool isPlaying() const { return m_song.has_value(); } // a paused song counts as playing
    bool isPlaying(const Song &song) const { return m_song && m_song->id == song.id; }
    bool isShown() const { return isPlaying() && m_session.floor().isSelfSpeaker(); }
    bool isPaused() const { return m_progress.isPaused; }
    bool isBusy() const { return m_isBusy; }                                // a request to the service is running
    qint64 duration() const { return m_song ? m_song->seconds * 1000 : 0; } // in ms; 0 when it isn't known
    // In ms, computed for the moment of the call
    Q_INVOKABLE double position() const;
    Q_INVOKABLE static QString formatTime(double ms) { return formatMinutesSeconds(qint64(ms)); }

    // These do nothing while a request to the service is running.
    void playUserSong(const Song &song); // in place of another one; stops it when it is that one
    Q_INVOKABLE void stopUserSong();
    Q_INVOKABLE void toggleUserSongPaused();
    Q_INVOKABLE void seekRoomSong(double position);
    Q_INVOKABLE void seekRoomSongBy(double ms) { seekRoomSong(position() + ms); }

    Task<> stopBeforeDeletion(Song song);

    // The service goes on playing after the user has left the room. This is the request that stops it, or nothing when
    // there is nothing to stop.
    std::optional<QJsonObject> stopWhenLeaving() const;

Q_SIGNALS:
    void changed();

private:
    struct Progress {
        qint64 from = 0; // the position at that time
        Clock::Duration at{};
        bool isPaused = false;
    };

    void run(Task<> request);
    Task<> carryOut(Task<> request);
    Task<> begin(Song song);
    Task<> stop();
    Task<> silence();
    Task<> changeProgress(QString call, qint64 position, bool isPaused, QJsonObject more = {});
    // A request that may be sent only once is given more time for its answer.
    Task<ChangeResult> ask(QString call, QJsonObject more = {}, int tries = 5);
    Task<bool> askToStop();
    QJsonObject inRoom(QJsonObject more = {}) const;
    void setProgress(const Progress &progress);
    void waitForEnd();
    void clearRoomSongPlayback();
    void onStageChanged();
    void tellFailure(const QString &text) const;

    const Ui &m_ui;
    ServiceApi &m_api;
    RoomSession &m_session;

    std::optional<Song> m_song;
    Progress m_progress;
    Clock::Timer m_end;
    bool m_mayBeHeard = false; // the service was asked to play, and hasn't confirmed since that it has stopped
    bool m_mayHaveStopped = false; // the service was asked to stop, but its answer was lost
    bool m_isBusy = false;
    Scope m_asking;
};
