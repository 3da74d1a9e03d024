// Tells which texts in a window's picture are cut off or hard to read. Those of dialogs below another one aren't looked at,
// nor what is disabled. Names may be cut short; what still moves may be told of in vain.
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
