// Many small pieces in flight: confetti, sparks, ribbons. All of them are one node of the scene, drawn from coloured
// points, and take their steps in the beat of everything that moves (Beat.h).
//
// Who wants some derives an item that makes them:
//
//     class Confetti : public Particles { QML_ELEMENT ... Confetti() { setParticles(pieces(), 2200ms); } };
//     Confetti { anchors.fill: parent }
//
// A flight begins with the item, and anew with restart().
#pragma once

#include "base/Clock.h"

#include <QQuickItem>

// Places and ways are fractions of the item's size, unless they are told in pixels.
struct Particle {
    QPointF from = {};
    QPointF way = {};       // how far it flies until the flight's end
    QPointF fromPixels = {};
    QPointF wayPixels = {};
    double gravity = 0;     // how much further it has fallen by then, faster and faster
    double sway = 0;        // to both sides, in pixels
    bool slowsDown = false; // else it flies evenly

    QSizeF size;            // in pixels
    double radius = 0;      // of its corners; half the size makes it round
    double shrinks = 0;     // by which share, until the end
    double rotation = 0;    // in radians
    double spin = 0;        // the same, until the end

    QColor color;
    double opacity = 1;     // at the beginning
    double fades = 1;       // by how much, until the end
    double delay = 0;       // which share of the flight has passed when it appears
};

class Particles : public QQuickItem
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("derive an item that has particles")

public:
    explicit Particles(QQuickItem *parent = nullptr);

    Q_INVOKABLE void restart();

protected:
    void setParticles(const QList<Particle> &particles, Clock::Duration flight, bool repeats = false);

    // How strong all of them are, by the time since the beginning.
    virtual double strength(Clock::Duration) const { return 1; }

    void componentComplete() override;
    QSGNode *updatePaintNode(QSGNode *old, UpdatePaintNodeData *) override;

private:
    Task<> fly();

    QList<Particle> m_particles;
    Clock::Duration m_duration{1}; // of a flight
    bool m_repeats = false;
    Clock::Duration m_since{0}; // the beginning
    Scope m_flight;
};
