#include "RoundedLayer.h"

#include <QSGGeometryNode>
#include <QSGTextureMaterial>
#include <QSGTextureProvider>

#include <cmath>
#include <numbers>

namespace {

constexpr int steps = 8; // of each corner

// Writes the points in pairs, left and right, from the top down.
void fill(QSGGeometry &geometry, const QSizeF &size, double radius, const QRectF &texture)
{
    auto *point = geometry.vertexDataAsTexturedPoint2D();
    const auto add = [&](double x, double y) {
        (point++)->set(float(x), float(y), float(texture.x() + texture.width() * x / size.width()),
                       float(texture.y() + texture.height() * y / size.height()));
    };
    const auto corner = [&](int step, double from) {
        const double angle = from + step * std::numbers::pi / 2 / steps;
        const double inset = radius * (1 - std::sin(angle));
        const double y = radius * (1 - std::cos(angle));
        const double down = angle <= std::numbers::pi / 2 ? y : size.height() - 2 * radius + y;
        add(inset, down);
        add(size.width() - inset, down);
    };
    for (int step = 0; step <= steps; ++step)
        corner(step, 0);
    for (int step = 1; step <= steps; ++step)
        corner(step, std::numbers::pi / 2);
}

class Node : public QSGGeometryNode
{
public:
    Node() : m_geometry(QSGGeometry::defaultAttributes_TexturedPoint2D(), 2 * (2 * steps + 1))
    {
        m_geometry.setDrawingMode(QSGGeometry::DrawTriangleStrip);
        setGeometry(&m_geometry);
        setMaterial(&m_material);
        setFlag(UsePreprocess);
        m_material.setFiltering(QSGTexture::Linear);
    }

    void show(QSGTexture *texture, const QSizeF &size, double radius)
    {
        m_material.setTexture(texture);
        fill(m_geometry, size, radius, texture->normalizedTextureSubRect());
        markDirty(DirtyGeometry | DirtyMaterial);
    }

    // Without this call the layer's picture would stay as it is.
    void preprocess() override
    {
        if (auto *layer = qobject_cast<QSGDynamicTexture *>(m_material.texture()); layer && layer->updateTexture())
            markDirty(DirtyMaterial);
    }

private:
    QSGGeometry m_geometry;
    QSGTextureMaterial m_material;
};

} // namespace

RoundedLayer::RoundedLayer(QQuickItem *parent) : QQuickItem(parent)
{
    setFlag(ItemHasContents);
    connect(this, &RoundedLayer::changed, this, &QQuickItem::update);
}

void RoundedLayer::setSource(QQuickItem *source)
{
    m_source = source;
    Q_EMIT changed();
}

QSGNode *RoundedLayer::updatePaintNode(QSGNode *old, UpdatePaintNodeData *)
{
    QSGTextureProvider *provider = m_source ? m_source->textureProvider() : nullptr;
    QSGTexture *texture = provider ? provider->texture() : nullptr;
    if (texture) {
        // Each frame draws the layer's changes by itself (see preprocess()). Left connected, Qt would order another
        // frame after each, which is twice the work for a camera.
        disconnect(texture, nullptr, m_source, nullptr);
    } else if (provider) {
        // Queued, as the texture lives on the drawing thread.
        const auto how = Qt::ConnectionType(Qt::QueuedConnection | Qt::SingleShotConnection);
        connect(provider, &QSGTextureProvider::textureChanged, this, &QQuickItem::update, how);
    }
    if (!texture || size().isEmpty()) {
        delete old;
        return nullptr;
    }
    auto *node = old ? static_cast<Node *>(old) : new Node;
    node->show(texture, size(), std::min(m_radius, std::min(width(), height()) / 2));
    return node;
}
