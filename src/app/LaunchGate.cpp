#include "LaunchGate.h"

#include "platform/Preferences.h"
#include "ui/Navigator.h"

using namespace std::chrono_literals;

LaunchGate::LaunchGate(Clock &clock, Preferences &preferences, Navigator &navigator, LaunchSteps steps, QObject *parent)
    : QObject(parent), m_clock(clock), m_preferences(preferences), m_navigator(navigator), m_steps(std::move(steps))
{}

LaunchGate::Content LaunchGate::content() const
{
    if (m_updateRequirement.updateRequired)
        return Content::ForcedUpdate;
    return m_isPrepared ? Content::Application : Content::Nothing;
}

QString LaunchGate::initialRoute() const
{
    if (m_audioTransitionLaunch)
        return "/audio-transition";
    return m_needsLanguageScreen ? "/language" : Navigator::home;
}

void LaunchGate::beginLaunch()
{
    // The settings are read first, so that even the splash picture has the user's colours.
    m_flows.run(attempt(2s, m_steps.initChatSettings()));
    m_flows.run(launch());
}

void LaunchGate::requireUpdate(VersionCheckResult result)
{
    m_updateRequirement = std::move(result);
    m_updateRequirement.updateRequired = true;
    Q_EMIT changed();
}

Task<> LaunchGate::launch()
{
    if (m_steps.tryRejoinPendingRoom) {
        try {
            // An answer that comes later is ignored: by then the user is doing something else, which a return to the
            // room would interrupt.
            m_audioTransitionLaunch = co_await within(m_clock, 10s, m_steps.tryRejoinPendingRoom(), false);
        } catch (const std::exception &) {
        }
    }
    if (m_audioTransitionLaunch) {
        // Agreed: this start has no splash picture and doesn't ask whether the version will do. The home screen asks for
        // the service's settings itself.
        m_isPrepared = m_isOpen = m_splashDismissed = true;
        Q_EMIT changed();
    } else {
        co_await runStartupSequence();
    }
}

Task<> LaunchGate::runStartupSequence()
{
    m_flows.run(prefetchRoomList());
    m_flows.run(m_steps.refreshAppSettings());
    m_flows.run(applyVersionCheck());

    Preferences *preferences = co_await within(m_clock, 700ms, awaitPreferences(m_clock, m_preferences), nullptr);
    const auto isSettled = [preferences](const QString &flag) { return preferences->boolean(flag).value_or(false); };
    m_needsLanguageScreen = !preferences || !isSettled("terms_accepted") || !isSettled("app_language_selected");
    co_await attempt(800ms, m_steps.loadCachedAppSettings());
    m_flows.run(prepareFirstPage());
    co_await m_clock.sleep(1s);
    co_await attempt(2s, firstRooms());
    m_steps.startDeepLinks();
    m_isPrepared = m_isOpen = true;
    Q_EMIT changed();

    // The first page has changed since it was made. One more frame draws the change while the splash picture still
    // covers it.
    co_await m_steps.nextFrame();
    co_await m_steps.nextFrame();
    m_splashDismissed = true;
    Q_EMIT changed();
}

// Making the first page takes a while, so the window is shown first. Some systems show it only with the second frame.
Task<> LaunchGate::prepareFirstPage()
{
    co_await m_steps.nextFrame();
    co_await m_steps.nextFrame();
    m_isPrepared = true;
    Q_EMIT changed();
}

Task<> LaunchGate::prefetchRoomList()
{
    co_await m_steps.prefetchRoomList();
    m_firstRooms.set();
}

Task<> LaunchGate::firstRooms()
{
    co_await m_firstRooms;
}

Task<> LaunchGate::applyVersionCheck()
{
    const auto result = co_await within(m_clock, 6s, m_steps.checkAppVersion());
    if (result && result->updateRequired)
        requireUpdate(*result);
}

void LaunchGate::checkFromSplashRoute()
{
    m_flows.run(leaveSplashRoute());
}

Task<> LaunchGate::leaveSplashRoute()
{
    const Clock::Duration earliest = m_clock.elapsed() + 1s;
    const auto result = co_await within(m_clock, 8s, m_steps.checkAppVersion());
    co_await m_clock.sleep(earliest - m_clock.elapsed());
    if (result && result->updateRequired)
        requireUpdate(*result);
    else if (m_navigator.route() == "/splash")
        m_navigator.replace(Navigator::home);
}

Task<> LaunchGate::attempt(Clock::Duration limit, Task<> step)
{
    try {
        co_await within(m_clock, limit, std::move(step));
    } catch (const std::exception &) {
    }
}
