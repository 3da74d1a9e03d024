/*
 * Leads to one dialog in two ways: at once through the door "rate_app", or from the home screen
 * after a check of the saved times. Both run in m_asking: the door restarts it, whereas the check
 * starts only when nothing runs there. The answers and times are kept in the preferences, so the
 * intervals outlast the program's end.
 */
#include "AppRatingPrompter.h"

#include "services/ExternalLinks.h"

using namespace std::chrono_literals;

static const QString firstSeenKey = QStringLiteral("app_rating_first_seen_ms");
static const QString lastPromptKey = QStringLiteral("app_rating_last_prompt_ms");
static const QString completedKey = QStringLiteral("app_rating_completed");

AppRatingPrompter::AppRatingPrompter(const Ui &ui, Preferences &preferences, ExternalLinks &links,
                                     const ServiceAddresses &addresses)
    : m_ui(ui), m_preferences(preferences), m_links(links), m_addresses(addresses)
{
    m_ui.openers.offer("rate_app", {.icon = "star-rate", .text = "login.menu.rate_app"},
                       [this](const QVariantMap &) { m_asking.restart(showAppRatingDialog(true)); });
}

bool AppRatingPrompter::isHome() const
{
    return m_ui.navigator.route() == Navigator::home;
}

void AppRatingPrompter::maybeShowAppRatingPrompt()
{
    if (!m_asking.isRunning())
        m_asking.run(askWhenDue());
}

Task<> AppRatingPrompter::askWhenDue()
{
    co_await m_ui.clock.sleep(2s);
    // The user may leave the home screen during any of the waits, so this is asked again after
    // each.
    if (!isHome())
        co_return;
    const bool isDue = co_await isRatingPromptDue();
    // No card tells of this question meanwhile (Ui::waitUntilFree), as nobody waits for it.
    while (isDue && isHome() && m_ui.dialogs.isBusy())
        co_await m_ui.clock.sleep(1s);
    constexpr bool isExpected = false;
    if (isDue && isHome())
        co_await showAppRatingDialog(isExpected);
}

Task<bool> AppRatingPrompter::isRatingPromptDue()
{
    Preferences *store = co_await awaitPreferences(m_ui.clock, m_preferences);
    if (!store || store->boolean(completedKey).value_or(false))
        co_return false;
    const qint64 now = m_ui.clock.msSinceEpoch();
    const auto firstSeen = store->integer(firstSeenKey);
    if (!firstSeen)
        store->write(firstSeenKey, now);
    // At the first check the time is only noted, and known is 0. If that was Monday at noon, the
    // question can come from Thursday at noon.
    const Clock::Duration known(now - firstSeen.value_or(now));
    // Without an earlier question this counts from 1970, so the seven days are long over.
    const Clock::Duration quiet(now - store->integer(lastPromptKey).value_or(0));
    co_return known >= 72h && quiet >= 7 * 24h;
}

Task<> AppRatingPrompter::showAppRatingDialog(bool isExpected)
{
    // Noted before the answer, so a refusal counts too, and so does opening the dialog through the
    // door: either way the next seven days are quiet.
    m_preferences.write(lastPromptKey, m_ui.clock.msSinceEpoch());
    const QVariantMap values{{"focus", isExpected}}; // else the keyboard stays with what the user is doing
    const bool rates = co_await m_ui.dialogs.confirm("AppRatingDialog", values);
    // If the page can't be opened, the rating isn't completed and the question returns later.
    if (rates && m_links.openIfLaunchable(m_addresses.downloadPage()))
        m_preferences.write(completedKey, true);
}
