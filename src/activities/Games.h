// The service's games, in a panel over the room. This decides how the panel is shown, and which pages may open in it.
#pragma once

#include "platform/Preferences.h"
#include "room/RoomController.h"
#include "room/RoomFeature.h"
#include "services/ExternalLinks.h"
#include "services/ServiceAddresses.h"

class Games : public QObject, public RoomFeature, public AppWide<Games>
{
    Q_OBJECT
    QML_ELEMENT
    QML_SINGLETON
    Q_PROPERTY(bool isOpen READ isOpen NOTIFY changed)
    Q_PROPERTY(bool isMinimized READ isMinimized NOTIFY changed) // the panel is reduced to a bubble
    // The panel fills the room, or will do so when it is restored from its bubble.
    Q_PROPERTY(bool isMaximized READ isMaximized NOTIFY changed)
    Q_PROPERTY(bool isInBackground READ isInBackground NOTIFY changed) // the program's window is hidden

public:
    // Without a web view the games open in the browser instead.
    Games(const Ui &ui, Preferences &preferences, RoomController &room, const ServiceAddresses &addresses,
          ExternalLinks &links, bool hasWebView);

    // Somebody else sits down at this computer. The games' pages mustn't take him for the one before.
    void forgetPlayer();

    bool isOpen() const { return m_isOpen; }
    bool isMinimized() const { return m_isMinimized; }
    bool isMaximized() const { return m_isMaximized; }
    bool isInBackground() const { return m_isInBackground; }

    Q_INVOKABLE void toggleMaximized();
    Q_INVOKABLE void minimizeGamesPanel();
    Q_INVOKABLE void restoreGamesPanel();
    Q_INVOKABLE void closeGamesPanel();
    Q_INVOKABLE bool back(); // makes the panel one step smaller; false when there is none

    Q_INVOKABLE QUrl gameUrlWithCacheBuster() const; // differs with each call, so that no outdated page is loaded

    // A page wants to open a window. Addresses of the service are allowed in the panel, and the result is true. All
    // others open in the browser.
    Q_INVOKABLE bool openWindow(const QUrl &address);

    // Where the web view stores the games' scores and who plays. It is made with the first page and kept for as long as
    // the same user plays, as two of them would damage each other's files.
    Q_INVOKABLE QObject *profile(QQmlComponent *maker);

Q_SIGNALS:
    void changed();

private:
    void wentToBackground() override { setInBackground(true); }
    void returned() override { setInBackground(false); }
    void setInBackground(bool is);
    void open();
    void show(bool isMinimized, bool isMaximized);
    QString storageName() const;
    void removeFormerPlayers() const;

    const Ui &m_ui;
    Preferences &m_preferences;
    const ServiceAddresses &m_addresses;
    ExternalLinks &m_links;
    const bool m_hasWebView;
    QObject *m_profile = nullptr;
    bool m_isOpen = false;
    bool m_isMinimized = false;
    bool m_isMaximized = false;
    bool m_isInBackground = false;
};
