// This computer's own addresses. Nobody tells a program that its connections have died with the address that they began
// at: because the computer has moved into another network, or into or out of a VPN.
#pragma once

#include "base/Clock.h"

#include <QHostAddress>
#include <QUrl>

class OwnAddresses
{
public:
    explicit OwnAddresses(const Clock &clock) : m_clock(clock) {}

    // Looked up once a second at most, which takes Windows some milliseconds.
    const QList<QHostAddress> &present();

    // The one that leads to a server. There are others, such as those of virtual networks within this computer. Null when no
    // way leads there.
    static Task<QHostAddress> towards(QUrl server);

private:
    const Clock &m_clock;
    QList<QHostAddress> m_present;
    std::optional<Clock::Duration> m_lookedAt;
};
