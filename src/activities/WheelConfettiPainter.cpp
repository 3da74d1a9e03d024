/*
 * Makes the confetti for two styles, each piece with a random shape, colour, start and motion.
 * setStyle() builds a whole new set, even for the style already shown, and hands it to the
 * Particles base. The constructor goes through it too, so there are pieces from the beginning.
 */
#include "WheelConfettiPainter.h"

#include <QRandomGenerator>

#include <cmath>

namespace {

constexpr QRgb colors[] = {0xFFD54F, 0xFFB300, 0xFF7043, 0x81C784, 0x4FC3F7, 0xCE93D8};

double chance()
{
    return QRandomGenerator::global()->generateDouble();
}

Particle anyShape(double size)
{
    // The last number is the corner radius. For a size of 10 the pieces are 10 by 13.5, 9 by 9
    // with radius 4.5, which is a circle, and 5.5 by 18.
    const std::pair<QSizeF, double> shapes[] = {
        {{size, 1.35 * size}, 1.5}, {{0.9 * size, 0.9 * size}, 0.45 * size}, {{0.55 * size, 1.8 * size}, 2}, // a ribbon
    };
    const auto &[box, radius] = shapes[QRandomGenerator::global()->bounded(int(std::size(shapes)))];
    return {.sway = 8,
            .slowsDown = true,
            .size = box,
            .radius = radius,
            .rotation = chance() * M_PI,
            .color = QColor::fromRgb(colors[QRandomGenerator::global()->bounded(int(std::size(colors)))])};
}

Particle makeScreenParticle()
{
    Particle particle = anyShape(4 + 5 * chance());
    // The start lies between 0.08 and 0.2 above the upper edge, so pieces enter from outside.
    particle.from = {chance(), -0.08 - 0.12 * chance()};
    particle.way = {(chance() - 0.5) * 0.12, 0.55 + 0.35 * chance()};
    particle.gravity = 0.08;
    particle.spin = (chance() - 0.5) * 4;
    particle.opacity = 0.75;
    particle.fades = 0.75;
    particle.delay = 0.35 * chance();
    return particle;
}

Particle makeCardParticle()
{
    const double angle = 0.7 * M_PI * chance() - 0.85 * M_PI;
    const double speed = 0.35 + 0.45 * chance();
    Particle particle = anyShape(5 + 5 * chance());
    particle.from = {0.18 + 0.64 * chance(), 0.12 + 0.08 * chance()};
    // The angle runs from -0.85 to -0.15 pi, where the sine is negative. Its absolute value turns
    // the motion downwards, and 0.35 keeps it flatter than it is wide.
    particle.way = {std::cos(angle) * speed, std::abs(std::sin(angle)) * speed * 0.35};
    particle.gravity = 0.75 + 0.35 * chance();
    particle.spin = (chance() - 0.5) * 8;
    particle.fades = 0.95;
    particle.delay = 0.18 * chance();
    return particle;
}

} // namespace

WheelConfettiPainter::WheelConfettiPainter(QQuickItem *parent) : Particles(parent)
{
    setStyle(ScreenBackdrop);
}

void WheelConfettiPainter::setStyle(Style style)
{
    m_style = style;
    const bool isOverAll = style == ScreenBackdrop;
    QList<Particle> particles;
    for (int i = 0; i < (isOverAll ? 32 : 24); ++i)
        particles << (isOverAll ? makeScreenParticle() : makeCardParticle());
    setParticles(particles, std::chrono::milliseconds(4200));
    Q_EMIT changed();
}
