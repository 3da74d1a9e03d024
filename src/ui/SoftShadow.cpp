#include "SoftShadow.h"

#include <QSGGeometryNode>
#include <QSGVertexColorMaterial>

#include <cmath>

namespace {

constexpr int cornerSteps = 6;
constexpr int ringPoints = 4 * (cornerSteps + 1);

// Rings of points, from within the box outwards. It is drawn as one strip, as boxes are: what is drawn alike shares a
// program of the graphics card.
void allocate(QSGGeometry &geometry, int rings)
{
    geometry.allocate(rings * ringPoints, ringPoints + 2 + (rings - 1) * 2 * (ringPoints + 1));
    quint16 *index = geometry.indexDataAsUShort();
    // Within the first ring it is even. A box that isn't opaque would show a hole there.
    for (int point = 0; point < ringPoints; ++point)
        *index++ = quint16(point % 2 ? (point + 1) / 2 : (ringPoints - point / 2) % ringPoints);
    *index++ = ringPoints / 2; // points that are named twice take the strip to the next place
    *index++ = 0;
    for (int ring = 0; ring + 1 < rings; ++ring) {
        for (int point = 0; point <= ringPoints; ++point) {
            const int inner = ring * ringPoints + point % ringPoints;
            *index++ = quint16(inner);
            *index++ = quint16(inner + ringPoints);
        }
    }
}

} // namespace

SoftShadow::SoftShadow(QQuickItem *parent) : QQuickItem(parent)
{
    setFlag(ItemHasContents);
    setZ(-1); // below the box that it belongs to
    connect(this, &SoftShadow::changed, this, &QQuickItem::update);
}

void SoftShadow::geometryChange(const QRectF &now, const QRectF &before)
{
    QQuickItem::geometryChange(now, before);
    update();
}

QSGNode *SoftShadow::updatePaintNode(QSGNode *old, UpdatePaintNodeData *)
{
    if (width() <= 0 || height() <= 0 || m_color.alpha() == 0) {
        delete old;
        return nullptr;
    }
    auto *node = static_cast<QSGGeometryNode *>(old);
    if (!node) {
        auto *geometry =
            new QSGGeometry(QSGGeometry::defaultAttributes_ColoredPoint2D(), 0, 0, QSGGeometry::UnsignedShortType);
        geometry->setDrawingMode(QSGGeometry::DrawTriangleStrip);
        node = new QSGGeometryNode;
        node->setGeometry(geometry);
        node->setMaterial(new QSGVertexColorMaterial);
        node->setFlags(QSGNode::OwnsGeometry | QSGNode::OwnsMaterial);
    }

    const double within = std::min(m_blur / 2 + m_drop, std::min(width(), height()) / 2);
    // Four pixels between them look even. More would cost much, as lists have dozens of shadows.
    const int rings = std::clamp(int((within + m_blur) / 4) + 2, 4, 9);
    if (node->geometry()->vertexCount() != rings * ringPoints)
        allocate(*node->geometry(), rings);
    auto *point = node->geometry()->vertexDataAsColoredPoint2D();
    for (int ring = 0; ring < rings; ++ring) {
        const double distance = -within + (within + m_blur) * ring / (rings - 1); // from the box's edge
        const double shade = ring == rings - 1 ? 0 : std::erfc(distance * 2 / m_blur) / 2 * m_color.alphaF();
        const auto channel = [shade](float value) { return uchar(std::lround(255 * double(value) * shade)); };
        const double radius = std::max(0.0, std::min(m_radius, std::min(width(), height()) / 2) + distance);
        const double left = -distance + radius;
        const double top = -distance + radius;
        const QPointF middles[] = {
            {width() - left, height() - top}, {left, height() - top}, {left, top}, {width() - left, top}};
        for (int corner = 0; corner < 4; ++corner) {
            for (int step = 0; step <= cornerSteps; ++step) {
                const double angle = (corner + double(step) / cornerSteps) * M_PI_2;
                const QPointF at = middles[corner] + radius * QPointF(std::cos(angle), std::sin(angle));
                point++->set(float(at.x()), float(at.y() + m_drop), channel(m_color.redF()), channel(m_color.greenF()),
                             channel(m_color.blueF()), uchar(std::lround(255 * shade)));
            }
        }
    }
    node->markDirty(QSGNode::DirtyGeometry);
    return node;
}
