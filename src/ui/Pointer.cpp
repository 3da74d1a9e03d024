#include "Pointer.h"

#include <QGuiApplication>
#include <QLoggingCategory>
#include <QMetaMethod>
#include <QQmlEngine>
#include <QStyleHints>

#include <algorithm>

Q_LOGGING_CATEGORY(logPointer, "tavu.input")

namespace {

constexpr double reach = 8; // how far apart two clicks may be and still be on the same thing

// How long people take to notice that a press has changed the screen. Until then they press again, as nothing seemed to
// happen.
constexpr qint64 timeToNotice = 1500;

// Lists take a press of any button for the beginning of a drag, but learn only of the left one's end. Until then their
// `moving` would stay true after the next turn of the wheel.
void endDrags(QQuickItem *item)
{
    for (; item; item = item->parentItem()) {
        if (item->inherits("QQuickFlickable") && item->property("interactive").toBool()) {
            item->setProperty("interactive", false); // this ends them
            item->setProperty("interactive", true);
        }
    }
}

QRectF boxOf(const QQuickItem &item)
{
    return item.mapRectToScene(item.boundingRect());
}

// Whether what is at that place lies in a popup with no modal one above it.
bool isInTopPopup(QQuickItem &window, const QPointF &scene)
{
    const QQuickItem *layer = OpenPopups::layerOf(Pointer::itemAt(window, scene, Qt::LeftButton));
    if (!layer)
        return false;
    QList<QQuickItem *> popups = layer->parentItem()->childItems();
    std::ranges::stable_sort(popups, {}, &QQuickItem::z);
    const auto top = std::find_if(popups.crbegin(), popups.crend(), [layer](const QQuickItem *each) {
        return each == layer || (each->isVisible() && each->parent() && each->parent()->property("modal").toBool());
    });
    return *top == layer;
}

bool hasUseForSecondPress(const QQuickItem *item)
{
    if (item->inherits("QQuickText")) // it has a link there
        return false;
    for (; item; item = item->parentItem()) {
        if (item->inherits("QQuickTextInput") || item->inherits("QQuickTextEdit"))
            return true;
        if (item->inherits("QQuickAbstractButton"))
            return item->property("autoRepeat").toBool();
    }
    return true;
}

// What a button says that it does
QString meaningOf(const QQuickItem *item)
{
    return item && item->inherits("QQuickAbstractButton") ? item->property("text").toString() : QString();
}

bool hasMenu(const QQuickItem *item)
{
    const PointerPlace *place = PointerPlace::of(item);
    return place && place->hasMenu();
}

// Before Tab moves the focus, a list's rows are put into the order in which they are shown.
void putRowsInOrder(const QQuickItem &item)
{
    if (!item.isVisible())
        return;
    const QList<QQuickItem *> children = item.childItems();
    for (const QQuickItem *child : children)
        putRowsInOrder(*child);
    if (!item.inherits("QQuickItemView"))
        return;
    const int toRight = item.property("effectiveLayoutDirection").toInt() == Qt::RightToLeft ? -1 : 1;
    const auto place = [toRight](const QQuickItem *row) { return std::pair(row->y(), toRight * row->x()); };
    QList<QQuickItem *> rows = item.property("contentItem").value<QQuickItem *>()->childItems();
    if (std::ranges::is_sorted(rows, {}, place))
        return;
    std::ranges::stable_sort(rows, {}, place);
    for (qsizetype row = 1; row < rows.size(); ++row)
        rows[row]->stackAfter(rows[row - 1]);
}

qint64 secondPressLimit()
{
    return QGuiApplication::styleHints()->mouseDoubleClickInterval();
}

Qt::MouseButton buttonOf(const QPointerEvent &event)
{
    return event.isSinglePointEvent() ? static_cast<const QSinglePointEvent &>(event).button() : Qt::LeftButton;
}

} // namespace

PointerPlace *PointerPlace::of(const QQuickItem *item)
{
    return qobject_cast<PointerPlace *>(qmlAttachedPropertiesObject<Pointer>(const_cast<QQuickItem *>(item), false));
}

bool PointerPlace::hasMenu() const
{
    return isSignalConnected(QMetaMethod::fromSignal(&PointerPlace::menuAsked));
}

// The filter that was installed last is asked first, and the popups' layer installs one, too. So it must exist already.
Pointer::Pointer(QQuickWindow &window, const Clock &clock, OpenPopups &popups)
    : m_window(window), m_clock(clock), m_popups(popups)
{
    qGuiApp->installEventFilter(this);
}

bool Pointer::costsNothing(const QQuickItem *item)
{
    return item && (item->property("checkable").toBool() || item->property("costsNothing").toBool());
}

// The one that is painted last is asked first.
QQuickItem *Pointer::itemAt(QQuickItem &item, const QPointF &scene, Qt::MouseButtons buttons)
{
    if (!item.isVisible() || !item.isEnabled())
        return nullptr;
    const bool isInside = item.contains(item.mapFromScene(scene));
    if (item.clip() && !isInside)
        return nullptr;
    QList<QQuickItem *> children = item.childItems();
    std::ranges::stable_sort(children, {}, &QQuickItem::z);
    const auto above = std::ranges::find_if(children, [](const QQuickItem *child) { return child->z() >= 0; });
    for (auto child = children.end(); child != above;) {
        if (QQuickItem *found = itemAt(**--child, scene, buttons))
            return found;
    }
    // The popups' layer gets presses, too, but only to close popups when something beside them is pressed.
    if (isInside && (item.acceptedMouseButtons() & buttons) && !item.inherits("QQuickOverlay"))
        return &item;
    for (auto child = above; child != children.begin();) {
        if (QQuickItem *found = itemAt(**--child, scene, buttons))
            return found;
    }
    return nullptr;
}

bool Pointer::eventFilter(QObject *object, QEvent *event)
{
    if (object != &m_window)
        return false;
    switch (event->type()) {
    case QEvent::MouseButtonPress:
    case QEvent::TouchBegin:
        return takePress(static_cast<QPointerEvent &>(*event));
    case QEvent::MouseButtonDblClick:
    case QEvent::MouseMove:
    case QEvent::TouchUpdate:
        return m_withheld != Qt::NoButton;
    case QEvent::Wheel:
        m_aim.isOver = true; // he looks for something else
        // The popups' layer filters the window's events, and keeps the wheel from a popup that lies over another one. A
        // direct call passes no filter.
        if (!isInTopPopup(*m_window.contentItem(), static_cast<QWheelEvent *>(event)->position()))
            return false;
        object->event(event);
        return true;
    case QEvent::MouseButtonRelease:
    case QEvent::TouchEnd:
    case QEvent::TouchCancel:
        return takeRelease(static_cast<QPointerEvent &>(*event));
    case QEvent::KeyPress: {
        const auto &key = static_cast<QKeyEvent &>(*event);
        if (key.key() == Qt::Key_Tab || key.key() == Qt::Key_Backtab)
            putRowsInOrder(*m_window.contentItem());
        const bool asksForMenu =
            key.key() == Qt::Key_Menu || (key.key() == Qt::Key_F10 && key.modifiers() == Qt::ShiftModifier);
        QQuickItem *item = m_window.activeFocusItem();
        return asksForMenu && item && askForMenu(item, boxOf(*item).center());
    }
    default:
        return false;
    }
}

// Newer versions of Qt give a press to a list that still moves, not to the button in it that the user has hit.
static void stopListsAround(QQuickItem *item)
{
    for (; item; item = item->parentItem()) {
        if (item->property("moving").toBool() && item->inherits("QQuickFlickable"))
            QMetaObject::invokeMethod(item, "cancelFlick");
    }
}

bool Pointer::takePress(const QPointerEvent &press)
{
    const Qt::MouseButton button = buttonOf(press);
    const QPointF point = press.points().first().position();
    if (press.isSinglePointEvent() && static_cast<const QSinglePointEvent &>(press).buttons() != button)
        return false; // another button is down already
    m_withheld = Qt::NoButton;
    m_menuItem = nullptr;
    stopListsAround(itemAt(*m_window.contentItem(), point, button));
    if (const char *reason = objection(button, point, qint64(press.timestamp()))) {
        qCInfo(logPointer, "A press is ignored: %s", reason);
        m_withheld = button;
    } else if (button == Qt::RightButton) {
        m_menuItem = itemAt(*m_window.contentItem(), point, Qt::AllButtons);
        while (m_menuItem && !hasMenu(m_menuItem))
            m_menuItem = m_menuItem->parentItem();
        if (m_menuItem)
            m_withheld = button;
    } else if (PointerPlace *place = m_aim.item ? PointerPlace::of(m_aim.item) : nullptr) {
        QMetaObject::invokeMethod(place, &PointerPlace::pressed, Qt::QueuedConnection);
    }
    return m_withheld != Qt::NoButton;
}

const char *Pointer::objection(Qt::MouseButton button, const QPointF &point, qint64 time)
{
    // What takes only the left button can have a menu for the right one.
    const Qt::MouseButtons taken = button == Qt::LeftButton ? Qt::LeftButton : Qt::AllButtons;
    QQuickItem *item = itemAt(*m_window.contentItem(), point, taken);
    const bool isSamePlace = button == m_aim.button && (point - m_aim.point).manhattanLength() < reach;
    const bool isFurther = isSamePlace && time - m_aim.pressedAt < secondPressLimit();
    // A menu tells what it is about, so the right button has to wait only for the end of a double click.
    const bool isSoon = isSamePlace && button != Qt::RightButton && time - m_aim.countedAt < timeToNotice;
    const bool isImpatient = std::exchange(m_aim.pressedAt, time) != m_aim.countedAt; // he has pressed in vain already
    if (m_popups.isUnready(item))
        return "its dialog has come, moved or closed just now";
    const bool mayBeNew = m_aim.isOver || (m_aim.isBesidePopup && !m_popups.isNewSince(m_aim.seenAt, item));
    const bool isFree = costsNothing(item);
    const bool isNextOne = isFree && !isImpatient && !m_aim.meaning.isEmpty() && meaningOf(item) == m_aim.meaning;
    if (!isSameThing(item) && (isFurther || (isSoon && !mayBeNew && !isNextOne)))
        return "something else has come there since the last one";
    if (isSoon && item == m_aim.item && !m_aim.isOver && !isFree && meaningOf(item) != m_aim.meaning)
        return "the last one has changed what the button does";
    if (isFurther && item && !m_aim.costsNothing && !hasUseForSecondPress(item) &&
        time - m_aim.countedAt < secondPressLimit())
        return "it belongs to a double click";
    const QQuickItem *layer = OpenPopups::layerOf(item);
    m_aim = {.button = button,
             .point = point,
             .pressedAt = time,
             .countedAt = time,
             .seenAt = m_clock.elapsed(),
             .item = item,
             .box = item ? boxOf(*item) : QRectF(),
             .meaning = meaningOf(item),
             .costsNothing = isFree,
             .isBesidePopup = layer && !OpenPopups::isPopup(layer)};
    m_popups.expect();
    return nullptr;
}

// Whether the item is what the last press hit, and hasn't moved since. What has only grown or shrunk keeps an edge.
bool Pointer::isSameThing(const QQuickItem *item) const
{
    if (item != m_aim.item)
        return false;
    if (!item)
        return true;
    const QRectF now = boxOf(*item);
    const QRectF &before = m_aim.box;
    const auto isNear = [](double one, double other) { return std::abs(one - other) <= reach; };
    return (isNear(now.left(), before.left()) || isNear(now.right(), before.right())) &&
           (isNear(now.top(), before.top()) || isNear(now.bottom(), before.bottom()));
}

bool Pointer::takeRelease(const QPointerEvent &release)
{
    const QPointF point = release.points().isEmpty() ? QPointF() : release.points().first().position();
    if (m_withheld == Qt::NoButton && (point - m_aim.point).manhattanLength() > reach)
        m_aim.isOver = true; // he has dragged something away from there
    if (m_withheld == Qt::NoButton)
        m_popups.expect(); // most buttons act now
    if (m_withheld == Qt::NoButton && buttonOf(release) != Qt::LeftButton)
        endDrags(m_aim.item);
    if (m_withheld == Qt::NoButton || buttonOf(release) != m_withheld)
        return false;
    m_withheld = Qt::NoButton;
    if (QQuickItem *item = std::exchange(m_menuItem, nullptr); item && item->contains(item->mapFromScene(point)))
        askForMenu(item, point);
    return true;
}

bool Pointer::askForMenu(QQuickItem *item, const QPointF &scene)
{
    for (; item; item = item->parentItem()) {
        if (hasMenu(item)) {
            Q_EMIT PointerPlace::of(item)->menuAsked(item->mapFromScene(scene));
            return true;
        }
    }
    return false;
}
