/*
 * Builds a fixed set of confetti pieces in two layers and hands them to Particles to be animated
 * in a loop. The front layer is larger, more opaque and falls further than the back one. While
 * `fades` is set, strength() dims the burst as time goes on.
 */
#include "ParticleBurst.h"

#include <QRandomGenerator>

using namespace std::chrono_literals;

namespace {

constexpr int pieces = 46;
constexpr int piecesInFront = 28;
constexpr QRgb colors[] = {0xF472B6, 0x818CF8, 0xFBBF24, 0x34D399, 0xFB7185, 0x60A5FA};

QList<Particle> confetti()
{
    QRandomGenerator random(42); // a fixed seed: the confetti falls the same way each time
    // Each piece draws its place, drift and colour in this order. Another draw in between would
    // change the look of the pieces that follow.
    QList<Particle> list;
    for (int i = 0; i < pieces; ++i) {
        const bool isInFront = i < piecesInFront;
        const double place = random.generateDouble();
        const double drift = random.generateDouble() * 2 - 1;
        // Widths go round in small steps: 6, 7.8, 9.6 and 11.4 in front, 4, 5.4 and 6.8 behind.
        const double width = isInFront ? i % 4 * 1.8 + 6 : i % 3 * 1.4 + 4;
        const double opacity = isInFront ? 0.92 : 0.92 * 0.75;
        list << Particle{
            .from = {isInFront ? 0.15 + 0.7 * place : place, 0},
            .way = {0, isInFront ? 0.92 : 0.78},
            .fromPixels = {0, isInFront ? -36.0 : -18.0},
            .wayPixels = {drift * (isInFront ? 32 : 20), 0},
            .size = {width, 0.55 * width},
            .radius = 1.5,
            .spin = 2 * M_PI,
            .color = QColor::fromRgb(colors[random.bounded(int(std::size(colors)))]),
            .opacity = opacity,
            .fades = opacity,
            .delay = isInFront ? i % 9 * 0.04 : i % 6 * 0.08,
        };
    }
    return list;
}

} // namespace

ParticleBurst::ParticleBurst(QQuickItem *parent) : Particles(parent)
{
    setParticles(confetti(), 2800ms, true); // it falls again and again
}

double ParticleBurst::strength(Clock::Duration time) const
{
    // One visible step down after 2.2 seconds, then the burst fades slowly.
    if (!m_fades || time < 2200ms)
        return 1;
    // In milliseconds, 2200 gives 0.8, 5500 gives 0.5, and from 9020 on the lower bound of 0.18
    // holds, so the confetti never vanishes entirely.
    return std::clamp(1 - double(time.count()) / 11'000, 0.18, 1.0);
}
