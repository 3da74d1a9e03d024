/*
 * Sets up 18 circles once, in the constructor, by fixed arithmetic instead of chance, so each
 * burst looks the same.
 */
#include "CompetitionConfettiBurst.h"

using namespace std::chrono_literals;

CompetitionConfettiBurst::CompetitionConfettiBurst(QQuickItem *parent) : Particles(parent)
{
    static constexpr QRgb colors[] = {0xFFC107, 0xFF9800, 0xFFEB3B, 0xFFD740, 0xFFFFFF};
    QList<Particle> circles;
    for (int i = 0; i < 18; ++i) {
        // The radius runs through 6, 8, 10 and 12, while colour and delay repeat every five
        // circles, so no two of the 18 match in all three.
        const double radius = i % 4 * 2 + 6;
        circles << Particle{
            .from = {(i * 37 + 11) % 100 / 100.0, 0},
            .way = {0, 0.7},
            .fromPixels = {-15, -20},
            .wayPixels = {30, 0},
            .size = {2 * radius, 2 * radius},
            .radius = radius,
            .shrinks = 0.3,
            .color = QColor::fromRgb(colors[i % 5]),
            .opacity = 0.85,
            .fades = 0.85,
            .delay = i % 5 * 0.08,
        };
    }
    setParticles(circles, 2200ms);
}
