// Tells which texts in a window's picture are cut off or hard to read. It looks neither at dialogs below another one
// nor at what is disabled. Not all that it tells is a fault: names may be cut short, and some things still move.
#pragma once

#include <QImage>
#include <QQuickItem>
#include <QQuickWindow>

class TextCheck
{
public:
    TextCheck(const QString &name, QQuickWindow &window);

private:
    void look(const QQuickItem &item, QRectF sight) const;
    void read(const QQuickItem &text, QRectF place, const QRectF &sight) const;
    void tell(const char *fault, const QQuickItem &text) const;

    const QString m_name;
    const QImage m_picture;
};
