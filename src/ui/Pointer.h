// Withholds presses from the views that the user didn't mean for them, as he hadn't yet seen what stands there:
//
// - After a press, what has come or moved into its place gets none there for a second and a half: people press again
//   when nothing seems to happen. What stood there goes on as it does. The wait ends when he turns the wheel or drags
//   something. There is none after a press beside a popup, which closes it, nor for the right button.
// - Nor does a button whose own press has changed what it does: "Unfollow" stands where "Follow" was.
// - A popup that the user hasn't asked for gets none until it has stood in its place for a moment (OpenPopups.h).
// - Of a double click a link or a button gets one press, unless the button has `autoRepeat`.
//
// What is checkable or has `costsNothing` gets all of its presses: a switch can be turned back at once, and the same
// button of the next row can be pressed when the list has moved up.
//
// It also lets any item have a menu, for the right mouse button and, while the focus is in the item, for the menu key:
//
//     Pointer.onMenuAsked: at => MessageActions.openMenu(row.message, row, at)
//
// And it mends two habits of Qt's: the wheel doesn't reach a popup that lies over another one, and Tab goes through a
// list's rows in the order in which they were made.
#pragma once

#include "OpenPopups.h"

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
    Pointer(QQuickWindow &window, const Clock &clock, OpenPopups &popups);

    // Whether the item is a button that gets each press, also both of a double click.
    static bool costsNothing(const QQuickItem *item);

    // The item that would get a press there: `item` or one in it.
    static QQuickItem *itemAt(QQuickItem &item, const QPointF &scene, Qt::MouseButtons buttons);

    static PointerPlace *qmlAttachedProperties(QObject *item) { return new PointerPlace(item); }

protected:
    bool eventFilter(QObject *object, QEvent *event) override;

private:
    struct Aim {
        Qt::MouseButton button = Qt::NoButton;
        QPointF point;
        qint64 pressedAt = 0; // the events' time of the last press, also of one that was withheld
        qint64 countedAt = 0; // the events' time of the last press that the views got
        Clock::Duration seenAt{}; // the same, by the program's clock
        QPointer<QQuickItem> item;
        QRectF box; // of the item, in the window
        QString meaning; // of a button: what it said
        bool costsNothing = false;
        bool isBesidePopup = false; // then it has closed that, and what is seen now was there before
        bool isOver = false; // the user goes on to something else in the same place
    };

    bool takePress(const QPointerEvent &press);
    // Returns why the views don't get the press, or null when they do.
    const char *objection(Qt::MouseButton button, const QPointF &point, qint64 time);
    bool isSameThing(const QQuickItem *item) const;
    bool takeRelease(const QPointerEvent &release);
    bool askForMenu(QQuickItem *item, const QPointF &scene);

    QQuickWindow &m_window;
    const Clock &m_clock;
    OpenPopups &m_popups;
    Aim m_aim;
    Qt::MouseButton m_withheld = Qt::NoButton; // its press was withheld from the views, so its release is, too
    QPointer<QQuickItem> m_menuItem; // the item on which the right button is down
};
