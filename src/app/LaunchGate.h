// The start, from the splash picture to the first page.
//
// The first page is made while the splash picture is shown, which lasts a second at least. Each step has a time limit,
// so that neither a slow network nor a slow disk keeps the user waiting for more than a few seconds. When a step fails
// or takes too long, the program goes on with the defaults.
#pragma once

#include "base/AppWide.h"
#include "base/Clock.h"
#include "services/VersionCheck.h"

class Navigator;
class Preferences;

// The steps of the start. Each is done by the part of the program to which it belongs.
struct LaunchSteps {
    std::function<Task<VersionCheckResult>()> checkAppVersion;
    std::function<Task<>()> initChatSettings;
    std::function<void()> startDeepLinks;
    std::function<Task<>()> loadCachedAppSettings;
    std::function<Task<>()> refreshAppSettings;
    std::function<Task<>()> prefetchRoomList;
    std::function<Task<>()> nextFrame;

    // Returns whether this start leads the user back into a room.
    std::function<Task<bool>()> tryRejoinPendingRoom = {};
};

class LaunchGate : public QObject, public AppWide<LaunchGate>
{
    Q_OBJECT
    QML_ELEMENT
    QML_SINGLETON
    Q_PROPERTY(Content content READ content NOTIFY changed)
    Q_PROPERTY(bool open READ isOpen NOTIFY changed)
    Q_PROPERTY(bool splashVisible READ isSplashVisible NOTIFY changed)

public:
    enum class Content { Nothing, Application, ForcedUpdate };
    Q_ENUM(Content)

    LaunchGate(Clock &clock, Preferences &preferences, Navigator &navigator, LaunchSteps steps,
               QObject *parent = nullptr);

    void beginLaunch();

    // Shows only the request to update from now on.
    void requireUpdate(VersionCheckResult result);

    // Called by the page `/splash`: checks the version again and opens the home screen.
    Q_INVOKABLE void checkFromSplashRoute();

    Content content() const;
    // Until this is true, the splash picture covers the first page, which must not ask the user anything.
    bool isOpen() const { return m_isOpen; }
    bool isSplashVisible() const { return !m_updateRequirement.updateRequired && !m_splashDismissed; }

    // The page that the application opens with.
    Q_INVOKABLE QString initialRoute() const;

    const VersionCheckResult &updateRequirement() const { return m_updateRequirement; }

Q_SIGNALS:
    void changed();

private:
    Task<> launch();
    Task<> runStartupSequence();
    Task<> prepareFirstPage();
    Task<> prefetchRoomList();
    Task<> firstRooms();
    Task<> applyVersionCheck();
    Task<> leaveSplashRoute();
    Task<> attempt(Clock::Duration limit, Task<> step);

    Clock &m_clock;
    Preferences &m_preferences;
    Navigator &m_navigator;
    const LaunchSteps m_steps;
    VersionCheckResult m_updateRequirement;
    Eventual<> m_firstRooms;
    bool m_isPrepared = false;
    bool m_isOpen = false;
    bool m_needsLanguageScreen = false;
    bool m_audioTransitionLaunch = false; // this start leads back into a room (entry/SoundRestart.h)
    bool m_splashDismissed = false;
    Scope m_flows;
};
