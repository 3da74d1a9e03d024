// Withholds presses from the views that the user didn't mean for them:
//
// - the second press of a double click, as the first one may have opened or moved something. Only an item that is still
//   there gets it, unless it is a link or a button without `autoRepeat`.
// - all presses on a popup that is opening or closing.
//
// It also lets any item have a menu, for the right mouse button and, while the focus is in the item, for the menu key:
//
//     Pointer.onMenuAsked: at => MessageActions.openMenu(row.message, row, at)
//
// And it mends two habits of Qt's: the wheel doesn't reach a popup that lies over another one, and Tab goes through a
// list's rows in the order in which they were made.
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
    void pressed(); // emitted after the views have handled the press; not for one that is withheld from them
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
        qint64 pressedAt = 0; // time of the last press, also of one that was withheld
        qint64 countedAt = 0; // time of the last press that the views got
        QPointer<QQuickItem> item;
        QPointF place; // of the item's middle
    };

    bool takePress(const QPointerEvent &press);
    bool counts(Qt::MouseButton button, const QPointF &point, qint64 time);
    bool takeRelease(const QPointerEvent &release);
    bool askForMenu(QQuickItem *item, const QPointF &scene);

    QQuickWindow &m_window;
    Aim m_aim;
    Qt::MouseButton m_withheld = Qt::NoButton; // its press was withheld from the views, so its release is, too
    QPointer<QQuickItem> m_menuItem; // the item on which the right button is down
};
