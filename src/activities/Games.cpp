#include "Games.h"

#include <QQmlComponent>

Games::Games(const Ui &ui, RoomController &room, const ServiceAddresses &addresses, ExternalLinks &links,
             bool hasWebView)
    : m_ui(ui), m_addresses(addresses), m_links(links), m_hasWebView(hasWebView)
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
        m_profile = maker->create();
        m_profile->setParent(this);
    }
    return m_profile;
}

void Games::show(bool isMinimized, bool isMaximized)
{
    m_isMinimized = isMinimized;
    m_isMaximized = isMaximized;
    Q_EMIT changed();
}
