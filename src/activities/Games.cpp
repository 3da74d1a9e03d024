#include "Games.h"

#include <QDir>
#include <QQmlComponent>
#include <QStandardPaths>

// Each user gets a folder of his own for the web view's files: the former one may still be in use when it is left.
static const QString playerKey = "games_player";

Games::Games(const Ui &ui, Preferences &preferences, RoomController &room, const ServiceAddresses &addresses,
             ExternalLinks &links, bool hasWebView)
    : m_ui(ui), m_preferences(preferences), m_addresses(addresses), m_links(links), m_hasWebView(hasWebView)
{
    constexpr int order = 6; // among the layers above the chat, which RoomScreen.qml lists
    ui.openers.offerLayer(order, QUrl("qrc:/qt/qml/Tavu/Activities/GamesLayer.qml"));
    ui.openers.offer("games", {.icon = "sports-esports", .color = 0x3B82F6, .text = "room.drawer.games_short"},
                     [this](const QVariantMap &) { open(); });
    connect(&room, &RoomController::sessionChanged, this, &Games::closeGamesPanel);
}

void Games::setInBackground(bool is)
{
    m_isInBackground = is;
    Q_EMIT changed();
}

void Games::open()
{
    if (!m_hasWebView) {
        m_links.launchExternalUrl(gameUrlWithCacheBuster());
        return;
    }
    m_isOpen = true;
    restoreGamesPanel();
}

void Games::toggleMaximized()
{
    show(m_isMinimized, !m_isMaximized);
}

void Games::minimizeGamesPanel()
{
    show(true, m_isMaximized);
}

void Games::restoreGamesPanel()
{
    show(false, m_isMaximized);
}

void Games::closeGamesPanel()
{
    m_isOpen = false;
    show(false, false);
}

bool Games::back()
{
    const bool hasPanel = m_isOpen;
    if (m_isMinimized)
        closeGamesPanel();
    else if (m_isMaximized)
        toggleMaximized();
    else if (m_isOpen)
        minimizeGamesPanel();
    return hasPanel;
}

QUrl Games::gameUrlWithCacheBuster() const
{
    return QUrl(withQuery(m_addresses.gamesPage(), {{"_t", QString::number(m_ui.clock.msSinceEpoch())}}));
}

bool Games::openWindow(const QUrl &address)
{
    const bool isForPanel = m_addresses.isOwnPage(address);
    if (!isForPanel)
        m_links.launchExternalUrl(address);
    return isForPanel;
}

QObject *Games::profile(QQmlComponent *maker)
{
    if (!m_profile) {
        removeFormerPlayers();
        m_profile = maker->createWithInitialProperties({{"storageName", storageName()}});
        m_profile->setParent(this);
    }
    return m_profile;
}

QString Games::storageName() const
{
    const qint64 player = m_preferences.integer(playerKey).value_or(0);
    return player == 0 ? "games" : "games-" + QString::number(player);
}

void Games::forgetPlayer()
{
    closeGamesPanel();
    m_preferences.write(playerKey, m_preferences.integer(playerKey).value_or(0) + 1);
    if (!m_profile)
        return removeFormerPlayers();
    connect(m_profile, &QObject::destroyed, this, &Games::removeFormerPlayers);
    std::exchange(m_profile, nullptr)->deleteLater(); // after the page, which uses it until then
}

// What the web view still holds open can't be deleted on every system. Then this is done before the next page is made.
void Games::removeFormerPlayers() const
{
    for (const auto place : {QStandardPaths::AppDataLocation, QStandardPaths::CacheLocation}) {
        const QDir folder(QStandardPaths::writableLocation(place) + "/QtWebEngine");
        for (const QString &player : folder.entryList({"games*"}, QDir::Dirs)) {
            if (player != storageName())
                QDir(folder.filePath(player)).removeRecursively();
        }
    }
}

void Games::show(bool isMinimized, bool isMaximized)
{
    m_isMinimized = isMinimized;
    m_isMaximized = isMaximized;
    Q_EMIT changed();
}
