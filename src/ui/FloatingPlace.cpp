/*
 * Computes where a floating panel stands in a window, in the window's coordinates. findAnchorBox()
 * turns the clicked item into a box, and anchoredPanelOffset() puts the panel below or above that
 * box; an empty box centres it. Nothing is stored between calls.
 */
#include "FloatingPlace.h"

#include "base/Numbers.h"

namespace {

constexpr double margin = 12; // between the panel and the window's edges
constexpr double gap = 8;     // between the panel and its anchor
constexpr double leastHeight = 120;

} // namespace

QRectF FloatingPlace::findAnchorBox(const QQuickItem *anchor, const QQuickItem *window)
{
    if (!window)
        return {};
    for (; anchor && anchor != window; anchor = anchor->parentItem()) {
        if (anchor->width() <= 0 || anchor->height() <= 0)
            continue;
        // In a window of 1000 x 800, an item higher than 680, or wider than 950 and higher than
        // 400, is no anchor; the search goes on with its parent.
        const bool isTall = anchor->height() > 0.85 * window->height();
        const bool isWide = anchor->width() > 0.95 * window->width() && anchor->height() > 0.5 * window->height();
        if (!isTall && !isWide)
            return anchor->mapRectToItem(window, anchor->boundingRect());
    }
    return {};
}

double FloatingPlace::maxFloatingPanelHeight(const QSizeF &window)
{
    return clampBetween(window.height() - 2 * margin, 240, 0.88 * window.height());
}

double FloatingPlace::roomBelow(double top, const QSizeF &window)
{
    return std::min(window.height() - margin - top, maxFloatingPanelHeight(window));
}

QPointF FloatingPlace::anchoredPanelOffset(const QRectF &anchorBox, double panelHeight, const QSizeF &window)
{
    const double height = clampBetween(panelHeight, leastHeight, maxFloatingPanelHeight(window));
    const double highest = margin;
    const double lowest = window.height() - margin - height;
    if (anchorBox.isEmpty())
        return {(window.width() - panelWidth()) / 2, clampBetween((window.height() - height) / 2, highest, lowest)};

    const double left = clampBetween(anchorBox.right() - panelWidth(), margin, window.width() - panelWidth() - margin);
    const double below = anchorBox.bottom() + gap;
    const double above = anchorBox.top() - gap - height;
    // Above zero, these tell by how much the panel doesn't fit on that side.
    const double missingBelow = below - lowest;
    const double missingAbove = highest - above;
    const bool isInLowerHalf = anchorBox.center().y() > window.height() / 2;

    // This holds when neither side has room: the panel goes to the edge where less is missing, and
    // covers part of the anchor.
    double top = missingAbove < missingBelow ? highest : lowest;
    // Window 800, panel 300, anchor from 600 to 640: below lacks 160, above fits, so the top is
    // 292.
    if (missingAbove <= 0 && (isInLowerHalf || missingBelow > 0))
        top = above;
    else if (missingBelow <= 0)
        top = below;
    // std::clamp needs ordered limits; a panel too high for the window keeps its top at the
    // margin.
    return {left, highest <= lowest ? std::clamp(top, highest, lowest) : highest};
}
