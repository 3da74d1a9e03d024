// Runs the whole program in a test, which uses it as a person does: by what is on the screen.
//
//     DevService service;
//     Walk walk(service);
//     walk.start();
//     walk.clock.advance(1s);
//     walk.click("العربية");
//     walk.click(walk.text("lang.continue"));
//
// Its clock stands still until the test advances it. After end() and start() the program finds what it has stored.
#pragma once

#include "app/TavuApplication.h"
#include "engine/Messenger.h"
#include "support/Browser.h"
#include "support/DevService.h"
#include "support/RoomWorld.h"
#include "support/ScriptedFilePicker.h"
#include "support/ScriptedMediaDevices.h"
#include "support/ScriptedVoice.h"
#include "support/SignInWorld.h"

#include <QQuickView>
#include <QTemporaryDir>

// The settings that change how the program looks.
struct Look {
    QString locale = "en";
    bool isDark = false;
    QSize windowSize{1280, 720};
};

class Walk
{
public:
    explicit Walk(DevService &service) : m_service(service) {}
    ~Walk() { end(); }

    // Called before start(): stores the settings of somebody who has already seen the first screens.
    void beHereBefore(const Look &look = {});
    qint64 beSignedIn(const Look &look = {}, const QString &account = "layla"); // returns the account's number

    void start(const QStringList &arguments = {});
    qint64 startSignedIn(const Look &look = {}, const QString &account = "layla"); // up to the first screen
    void changeAccount(const QString &account); // signs out, and in again as somebody else
    void end(); // ends the program at once, as when its process is killed
    int timesInFront() const { return m_timesInFront; } // how often the program has brought its window to the front
    bool hasEnded() const { return m_hasEnded; } // by itself
    void openLink(const QString &link); // as when the user opens a link while the program is running
    void closeWindow(); // as when the user clicks its close button
    void endSession();  // the user logs out of his computer
    void minimize(bool minimized = true) { m_application->setWindowMinimized(minimized); }

    // Runs the program until this holds.
    void waitUntil(const std::function<bool()> &condition, const QString &what);

    // The topmost visible item with that text: what it shows, or what a screen reader says.
    QQuickItem *find(const QString &text) const;
    bool shows(const QString &part) const; // whether it stands anywhere on the screen, also within a longer text
    QString folder() const { return m_cache.path(); } // where the program keeps its files
    void see(const QString &text); // waits until this text is on the screen
    // Advances the clock until this text is on the screen, and not further, as it may disappear by itself.
    void seeInTime(const QString &text);
    void seeNoMore(const QString &text); // waits until it is gone
    void pass(Clock::Duration time); // advances the clock in small steps, so that what moves is drawn on its way
    // Many people double-click everything but switches, so half of all walks do, too: those in Arabic, and all if
    // TAVU_DOUBLE_CLICKS is set. They end where the others do.
    void click(const QString &text, int times = 1);
    void clickAt(const QPointF &place, int times = 1);
    void turnWheel(int notches); // in the middle of the window: down, or up when the number is below zero
    void press(Qt::Key key, Qt::KeyboardModifiers with = {});
    void type(const QString &text);
    void writeOn(const QString &text); // into whatever has the keyboard, as somebody who doesn't look
    void enterRoom(const QString &name = "ليلى"); // from the list of rooms
    void enterRoomAndOpenOmarsMenu(); // Omar has an account, and enters after the user
    void save(const QString &name); // a picture, to look at: into the folder TAVU_PICTURES, if that is set

    // One of the program's texts, in the language that it shows.
    QString text(const QString &key, const QVariantMap &values = {}) const;

    ManualClock clock{QDateTime::currentMSecsSinceEpoch()}; // the service has the real time
    MemoryPreferences preferences;
    MemoryStorage secureStorage;
    NetworkHttpClient http;
    Browser browser;
    ListedSounds soundPlayer;
    ScriptedMediaDevices mediaDevices;
    ScriptedFilePicker files;
    ScriptedVoiceRecorder voiceRecorder;
    ScriptedAudioPlayers audioPlayers;
    ScriptedMediaRooms mediaRooms{.admitsAs = MediaParticipant()};
    // Some tests use the real media room and the real player in place of the scripted ones.
    MediaRooms makeMediaRoom = mediaRooms.factory();
    AudioPlayers makeAudioPlayer = audioPlayers.factory();

private:
    void tellLifecycle(const char *event);
    void seeNextPictures();
    void turnWheel(const QPointF &place, int notches);
    struct Turn {
        QPointF place;
        int notches; // of the wheel
    };
    static std::optional<Turn> turnTo(const QQuickItem *item);

    DevService &m_service;
    QSize m_windowSize = Look().windowSize;
    QTemporaryDir m_cache;
    std::unique_ptr<QQuickView> m_view;
    QPointer<QQuickItem> m_field; // where he has written last
    std::unique_ptr<Messenger> m_messenger;
    std::unique_ptr<TavuApplication> m_application;
    int m_timesInFront = 0;
    bool m_hasEnded = false;
};
