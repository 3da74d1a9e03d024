// The service's games beside the chat: in which form their panel is there, and where their pages may lead.
#pragma once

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
    Q_PROPERTY(bool isMinimized READ isMinimized NOTIFY changed) // to a bubble
    Q_PROPERTY(bool isMaximized READ isMaximized NOTIFY changed) // it fills the room, or will when it is no bubble any more
    Q_PROPERTY(bool isInBackground READ isInBackground NOTIFY changed) // with the program's window

public:
    // Without a web view the games open in the browser.
    Games(const Ui &ui, RoomController &room, const ServiceAddresses &addresses, ExternalLinks &links, bool hasWebView);

    bool isOpen() const { return m_isOpen; }
    bool isMinimized() const { return m_isMinimized; }
    bool isMaximized() const { return m_isMaximized; }
    bool isInBackground() const { return m_isInBackground; }

    Q_INVOKABLE void toggleMaximized();
    Q_INVOKABLE void minimizeGamesPanel();
    Q_INVOKABLE void restoreGamesPanel();
    Q_INVOKABLE void closeGamesPanel();
    Q_INVOKABLE bool back(); // one step; nothing when there is no panel

    Q_INVOKABLE QUrl gameUrlWithCacheBuster() const; // each call another, so the page is always fresh

    // A page wants a window. The service's own are for the panel, then it answers yes; others open in the browser.
    Q_INVOKABLE bool openWindow(const QUrl &address);

    // Where the web view keeps the games' scores, made with the first page. There is one as long as the program runs:
    // two would spoil each other's files.
    Q_INVOKABLE QObject *profile(QQmlComponent *maker);

Q_SIGNALS:
    void changed();

private:
    void wentToBackground() override { setInBackground(true); }
    void returned() override { setInBackground(false); }
    void setInBackground(bool is);
    void open();
    void show(bool isMinimized, bool isMaximized);

    const Ui &m_ui;
    const ServiceAddresses &m_addresses;
    ExternalLinks &m_links;
    const bool m_hasWebView;
    QObject *m_profile = nullptr;
    bool m_isOpen = false;
    bool m_isMinimized = false;
    bool m_isMaximized = false;
    bool m_isInBackground = false;
};
