/*
 * Warns of texts in a window that are cut, out of sight, too high or too faint. All of it happens
 * in the constructor: one picture is grabbed, then the item tree is walked, with the visible area
 * narrowed on the way down, and each text found is measured against that area and the picture.
 */
#include "TextCheck.h"

#include "base/Colors.h"

TextCheck::TextCheck(const QString &name, QQuickWindow &window) : m_name(name), m_picture(window.grabWindow())
{
    QQuickItem *top = window.contentItem();
    const QList<QQuickItem *> layers = top->childItems();
    for (const QQuickItem *layer : layers) {
        const QList<QQuickItem *> popups =
            layer->inherits("QQuickOverlay") ? layer->childItems() : QList<QQuickItem *>();
        // The last visible popup wins and is checked alone, without the window behind it.
        for (QQuickItem *popup : popups) {
            if (popup->isVisible() && popup->inherits("QQuickPopupItem"))
                top = popup;
        }
    }
    look(*top, window.contentItem()->boundingRect());
}

void TextCheck::look(const QQuickItem &item, QRectF sight) const
{
    // Returning here leaves out the children too, so nothing inside a faded or disabled item is
    // judged.
    if (!item.isVisible() || !item.isEnabled() || item.opacity() < 0.9)
        return;
    const QRectF place = item.mapRectToScene(item.boundingRect());
    if (item.inherits("QQuickFlickable") && item.property("contentWidth").toDouble() > item.width() + 1)
        return; // texts that scroll sideways may be cut off
    // sight is this call's own copy, so the narrowing reaches the children but not the siblings.
    if (item.clip())
        sight &= place;
    if (sight.isEmpty())
        return;
    if (item.inherits("QQuickText") && item.property("text").toString().size() > 2)
        read(item, place, sight);
    const QList<QQuickItem *> children = item.childItems();
    for (const QQuickItem *child : children)
        look(*child, sight);
}

void TextCheck::read(const QQuickItem &text, QRectF place, const QRectF &sight) const
{
    const double width = text.property("contentWidth").toDouble();
    const int side = text.property("effectiveHorizontalAlignment").toInt();
    const double rest = place.width() - width;
    // Moves the left edge to where the glyphs start. In an item 200 wide with text 120 wide, rest
    // is 80: the shift is 0 at the left, 80 at the right and 40 in the centre.
    place.adjust(side == Qt::AlignLeft ? 0 : side == Qt::AlignRight ? rest : rest / 2, 0, 0, 0);
    place.setWidth(width);
    if (place.bottom() < sight.top() || place.top() > sight.bottom())
        return; // the user can scroll to this text
    if (text.property("truncated").toBool())
        tell("cut short", text);
    if (place.left() < sight.left() - 1 || place.right() > sight.right() + 1)
        tell("beyond the edge", text);
    if (text.property("contentHeight").toDouble() > text.height() + 4)
        tell("too high", text);
    // Just left of the glyphs at half height, where the picture shows the ground and not the text.
    const QPoint beside = QPointF(place.left() - 2, place.center().y()).toPoint();
    if (!m_picture.valid(beside) || !sight.contains(beside))
        return;
    const QColor color = text.property("color").value<QColor>();
    const QColor ground = m_picture.pixelColor(beside);
    // A translucent text looks closer to its ground, so its opaque colour is mixed in by its alpha
    // before comparing.
    const QColor seen = blend(ground, QColor(color.rgb()), color.alphaF());
    if (contrast(seen, ground) < 2.8)
        tell("hard to read", text);
}

void TextCheck::tell(const char *fault, const QQuickItem &text) const
{
    qWarning("%s: %s: %s", qUtf8Printable(m_name), fault, qUtf8Printable(text.property("text").toString().left(80)));
}
