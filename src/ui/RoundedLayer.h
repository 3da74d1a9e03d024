// Draws the layer of an item with round corners. Qt's software renderer draws no such layer, so the item is better
// without one there:
//
//     layer.enabled: GraphicsInfo.api !== GraphicsInfo.Software
//     layer.effect: RoundedLayer { radius: 12 }
#pragma once

#include <QPointer>
#include <QQuickItem>

class RoundedLayer : public QQuickItem
{
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(QQuickItem *source READ source WRITE setSource NOTIFY changed) // set by the layer
    Q_PROPERTY(double radius MEMBER m_radius NOTIFY changed)

public:
    explicit RoundedLayer(QQuickItem *parent = nullptr);

    QQuickItem *source() const { return m_source; }
    void setSource(QQuickItem *source);

Q_SIGNALS:
    void changed();

protected:
    QSGNode *updatePaintNode(QSGNode *old, UpdatePaintNodeData *) override;

private:
    QPointer<QQuickItem> m_source;
    double m_radius = 0;
};
