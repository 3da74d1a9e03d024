// Swells and fades as long as it can be seen. Items that glow or breathe bind to its strength:
//
//     Pulse { id: pulse; anchors.fill: parent }
//     Rectangle { opacity: 0.5 + 0.3 * pulse.strength }
//
// All pulses take the same slow steps, so the window is drawn once for all of them.
#pragma once

#include "base/Task.h"

#include <QQuickItem>

class Pulse : public QQuickItem
{
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(double strength READ strength NOTIFY stepped) // from 0 to 1
    Q_PROPERTY(int rise MEMBER m_rise)                       // how many ms it swells, and then fades as long
    // For what only tells that something goes on: after ten seconds it takes one step a second, later one in five.
    Q_PROPERTY(bool tires MEMBER m_tires)
    Q_PROPERTY(double time READ time NOTIFY stepped)         // in ms, for what has a rhythm of its own

public:
    explicit Pulse(QQuickItem *parent = nullptr) : QQuickItem(parent) {}

    double strength() const { return m_strength; }
    double time() const { return m_time; }

Q_SIGNALS:
    void stepped();

protected:
    void componentComplete() override;

private:
    Task<> swell();

    double m_strength = 0;
    int m_rise = 2200;
    bool m_tires = false;
    double m_time = 0;
    Scope m_flow;
};
