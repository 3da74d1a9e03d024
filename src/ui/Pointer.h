// Where all presses pass before the views get them: a click does what the eye saw.
//
// Of a double click only the first press counts, unless what it is on has use for the second one, too, and still stands
// where it was: texts, what can be dragged, and buttons with `autoRepeat`. Whatever has opened, moved or come under the
// pointer since doesn't get it. Popups take no press while they come in or go.
//
// Views can say what the right mouse button offers, and the menu key where the keyboard is, in any item:
//
//     Pointer.onMenuAsked: at => MessageActions.openMenu(row.message, row, at)
#pragma once

#include <QPointer>
#include <QQuickItem>
#include <QQuickWindow>

class QPointerEvent;

class PointerPlace : public QObject
{
    Q_OBJECT
    QML_ANONYMOUS

public:
    using QObject::QObject;

    static PointerPlace *of(const QQuickItem *item);
    bool hasMenu() const;

Q_SIGNALS:
    void menuAsked(const QPointF &at); // the point is in the item's coordinates
    void pressed(); // only when it counts. The views have had it: it can't close what opens now
};

class Pointer : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("the window has one")
    QML_ATTACHED(PointerPlace)

public:
    explicit Pointer(QQuickWindow &window);

    static PointerPlace *qmlAttachedProperties(QObject *item) { return new PointerPlace(item); }

protected:
    bool eventFilter(QObject *object, QEvent *event) override;

private:
    struct Aim {
        Qt::MouseButton button = Qt::NoButton;
        QPointF point;
        qint64 pressedAt = 0; // time of the last press, whether or not it counted
        qint64 countedAt = 0;
        QPointer<QQuickItem> item;
        QPointF place; // of the item's middle
    };

    bool takePress(const QPointerEvent &press);
    bool counts(Qt::MouseButton button, const QPointF &point, qint64 time);
    bool takeRelease(const QPointerEvent &release);
    bool askForMenu(QQuickItem *item, const QPointF &scene);

    QQuickWindow &m_window;
    Aim m_aim;
    Qt::MouseButton m_kept = Qt::NoButton; // this press was withheld from the views, so its release is, too
    QPointer<QQuickItem> m_menuItem; // the item on which the right button is down
};
