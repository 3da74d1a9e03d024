/*
 * Draws a list of particles as one scene graph node, with each place worked out from the time
 * since the flight began, not from the step before. setParticles() sets what flies, restart() sets
 * the beginning, and fly() asks for a repaint at each beat until the flight is over.
 * updatePaintNode() then turns each particle into a Piece and writes its points into the node's
 * vertices. The indices that join the points are laid once, when the node is made.
 */
#include "Particles.h"

#include "Beat.h"
#include "Pictures.h"
#include "Sight.h"

#include <QSGGeometryNode>
#include <QSGVertexColorMaterial>

#include <cmath>

namespace {

constexpr int cornerSteps = 4;
constexpr int ringPoints = 4 * cornerSteps;
constexpr int points = 2 * ringPoints; // the second ring fades out, which makes the edge smooth
// 14 triangles fill the inner ring of 16 points and 32 join it to the outer one: 46 triangles, 138
// indices.
constexpr int indices = 3 * (ringPoints - 2) + 6 * ringPoints; // three for each triangle, see connectPoints()
constexpr double softEdge = 1;

// Where a particle is at a moment of the flight.
struct Piece {
    QPointF middle;
    QSizeF size;
    double radius = 0;
    double rotation = 0;
    QColor color;
    double opacity = 0;
};

Piece pieceAt(const Particle &particle, double progress, const QSizeF &area)
{
    // Time within the particle's own part of the flight: with a delay of 0.5, a progress of 0.75
    // gives 0.5. The lower bound keeps a delay of 1 from dividing by zero.
    const double time = std::clamp((progress - particle.delay) / std::max(0.05, 1 - particle.delay), 0.0, 1.0);
    // Not there yet. The empty piece is still written, without opacity, so that each particle
    // keeps its share of the points.
    if (time <= 0)
        return {};
    // At half the time, a particle that slows down has made 1 - 0.125 = 0.875 of its way.
    const double way = particle.slowsDown ? 1 - std::pow(1 - time, 3) : time;
    const QPointF place = particle.from + particle.way * way + QPointF(0, particle.gravity * way * way);
    const QPointF swaying(particle.sway * std::sin(4 * M_PI * way), 0);
    const double scale = 1 - particle.shrinks * time;
    return {
        .middle = QPointF(place.x() * area.width(), place.y() * area.height()) + particle.fromPixels +
                  particle.wayPixels * way + swaying,
        .size = particle.size * scale,
        .radius = particle.radius * scale,
        .rotation = particle.rotation + particle.spin * way,
        .color = particle.color,
        .opacity = std::clamp(particle.opacity - particle.fades * time, 0.0, 1.0),
    };
}

// Writes a box with round corners as two rings of points, the second one further out.
void write(const Piece &piece, QSGGeometry::ColoredPoint2D *point)
{
    const double sine = std::sin(piece.rotation);
    const double cosine = std::cos(piece.rotation);
    for (const double beyond : {0.0, softEdge}) {
        const double shade = beyond > 0 ? 0 : piece.opacity * piece.color.alphaF();
        // Colour values are multiplied by the opacity, as QSGVertexColorMaterial expects.
        const auto channel = [shade](float value) { return uchar(std::lround(255 * double(value) * shade)); };
        // At most half the shorter side, or the centres of the corners would cross over.
        const double radius = std::min({piece.radius, piece.size.width() / 2, piece.size.height() / 2});
        const QPointF inner(piece.size.width() / 2 - radius, piece.size.height() / 2 - radius);
        for (int step = 0; step < ringPoints; ++step) {
            const int corner = step / cornerSteps;
            // Each corner has its 4 points at 0, 30, 60 and 90 degrees from its start: step 5 lies
            // in corner 1, at 120 degrees.
            const double angle = (corner + double(step % cornerSteps) / (cornerSteps - 1)) * M_PI_2;
            const QPointF at((corner == 0 || corner == 3 ? inner.x() : -inner.x()) +
                                 (radius + beyond) * std::cos(angle),
                             (corner < 2 ? inner.y() : -inner.y()) + (radius + beyond) * std::sin(angle));
            point++->set(float(piece.middle.x() + at.x() * cosine - at.y() * sine),
                         float(piece.middle.y() + at.x() * sine + at.y() * cosine), channel(piece.color.redF()),
                         channel(piece.color.greenF()), channel(piece.color.blueF()), uchar(std::lround(255 * shade)));
        }
    }
}

void connectPoints(quint16 *index, int first)
{
    const auto triangle = [&index, first](int a, int b, int c) {
        for (const int point : {a, b, c})
            *index++ = quint16(first + point);
    };
    // The ring is convex, so a fan from its first point fills it.
    for (int step = 1; step + 1 < ringPoints; ++step)
        triangle(0, step, step + 1);
    for (int step = 0; step < ringPoints; ++step) {
        const int next = (step + 1) % ringPoints;
        triangle(step, ringPoints + step, ringPoints + next);
        triangle(step, ringPoints + next, next);
    }
}

QSGGeometryNode *newNode(int pieces)
{
    auto *geometry = new QSGGeometry(QSGGeometry::defaultAttributes_ColoredPoint2D(), pieces * points, pieces * indices,
                                     QSGGeometry::UnsignedShortType);
    geometry->setDrawingMode(QSGGeometry::DrawTriangles);
    for (int piece = 0; piece < pieces; ++piece)
        connectPoints(geometry->indexDataAsUShort() + piece * indices, piece * points);
    auto *node = new QSGGeometryNode;
    node->setGeometry(geometry);
    node->setMaterial(new QSGVertexColorMaterial);
    node->setFlags(QSGNode::OwnsGeometry | QSGNode::OwnsMaterial);
    return node;
}

} // namespace

Particles::Particles(QQuickItem *parent) : QQuickItem(parent)
{
    setFlag(ItemHasContents);
}

void Particles::setParticles(const QList<Particle> &particles, Clock::Duration flight, bool repeats)
{
    // Indices have 16 bits, which at 32 points each allows 2048 particles.
    Q_ASSERT(particles.size() * points <= 65536); // what an index can tell
    m_particles = particles;
    m_duration = flight;
    m_repeats = repeats;
    update();
}

void Particles::componentComplete()
{
    QQuickItem::componentComplete();
    restart();
}

void Particles::restart()
{
    reportNewMovement();
    m_since = Pictures::present().clock().elapsed();
    m_flight.restart([this] { return fly(); });
}

Task<> Particles::fly()
{
    Clock &clock = Pictures::present().clock();
    while (m_repeats || clock.elapsed() - m_since <= m_duration) {
        update();
        const Clock::Duration now = clock.elapsed();
        co_await clock.sleep(Beat::next(now + Clock::Duration(1)) - now);
        // However long this waits, the clock runs on: the flight resumes where it would have been
        // by then, not where it stopped.
        co_await seen(this);
    }
    // One more repaint, in which updatePaintNode() finds the flight over and removes the node.
    update();
}

QSGNode *Particles::updatePaintNode(QSGNode *old, UpdatePaintNodeData *)
{
    const Clock::Duration time = Pictures::present().clock().elapsed() - m_since;
    const bool isOver = !m_repeats && time > m_duration;
    if (m_particles.isEmpty() || size().isEmpty() || isOver) {
        delete old;
        return nullptr;
    }
    auto *node = static_cast<QSGGeometryNode *>(old);
    // The geometry was made for a fixed number of points, so another number of particles needs a
    // new node.
    if (node && node->geometry()->vertexCount() != m_particles.size() * points) {
        delete node;
        node = nullptr;
    }
    if (!node)
        node = newNode(int(m_particles.size()));
    const double flights = double(time.count()) / double(m_duration.count());
    // A repeating flight keeps only the fraction: after 2.5 flights it stands at 0.5.
    const double progress = m_repeats ? flights - std::floor(flights) : flights;
    auto *point = node->geometry()->vertexDataAsColoredPoint2D();
    for (const Particle &particle : std::as_const(m_particles)) {
        Piece piece = pieceAt(particle, progress, size());
        // Applied after pieceAt() has clamped the opacity, so strength() must stay within 0 and 1:
        // full opacity times 1.2 would make 306, more than the byte in write() holds.
        piece.opacity *= strength(time);
        write(piece, point);
        point += points;
    }
    node->markDirty(QSGNode::DirtyGeometry);
    return node;
}
