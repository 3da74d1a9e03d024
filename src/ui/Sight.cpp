/*
 * Decides whether an item is in sight and lets coroutines wait for that. isSeen() checks the
 * geometry, the clipping parents and the registered covers, while isForgotten() measures how long
 * the user has been quiet. seen() combines both and checks again with each frame; Eye turns it
 * into a property that it then polls every second. The quiet time and the list of covers are
 * shared by all items of the program.
 */
#include "Sight.h"

#include "Pictures.h"
#include "base/Signal.h"

#include <QGuiApplication>
#include <QQuickWindow>

using namespace std::chrono_literals;

namespace {

constexpr auto patienceBesideOthers = 1min;
constexpr auto patienceHere = 3min;

// Since when the user has used neither mouse nor keyboard here, and nothing has begun to move. Empty after he has.
std::optional<Clock::Duration> quietSince;
bool isUserHere = false; // in this program

class Hand : public QObject
{
public:
    explicit Hand(QObject *parent) : QObject(parent) { parent->installEventFilter(this); }

    bool eventFilter(QObject *, QEvent *event) override
    {
        constexpr std::array signs{QEvent::MouseMove, QEvent::MouseButtonPress, QEvent::Wheel, QEvent::KeyPress,
                                   QEvent::TouchBegin};
        // The exchange empties the time, so only the first sign after a quiet spell redraws the
        // windows, and not each move of the mouse. That frame wakes those who wait in seen().
        if (std::ranges::find(signs, event->type()) != signs.end() && std::exchange(quietSince, {})) {
            const QWindowList windows = QGuiApplication::allWindows();
            for (QWindow *window : windows)
                window->requestUpdate(); // what rests looks again
        }
        return false;
    }
};

bool isForgotten()
{
    // Made at the first call, as the filter needs the application object, and only once.
    static const QPointer<Hand> hand = new Hand(qGuiApp);
    Q_UNUSED(hand)
    const bool isHere = QGuiApplication::focusWindow();
    const Clock::Duration now = Pictures::present().clock().elapsed();
    // A change of focus starts the wait anew: if the first call after the user has left comes at
    // 100 s, he counts as gone from 160 s on.
    if (!quietSince || *quietSince > now || isHere != isUserHere) // tests have other clocks, with an earlier time
        quietSince = now;
    isUserHere = isHere;
    return now - *quietSince >= (isHere ? patienceHere : patienceBesideOthers);
}

QList<const Cover *> covers;

QList<const QQuickItem *> pathTo(const QQuickItem *item)
{
    QList<const QQuickItem *> path;
    for (; item; item = item->parentItem())
        path.prepend(item);
    return path;
}

bool isSeen(const QQuickItem *item)
{
    const QQuickWindow *window = item->window();
    if (!window || !window->isExposed() || !item->isVisible())
        return false;
    // What is left of the item in window coordinates. A row at 500 to 540 in a list that clips at
    // 400 leaves nothing, and neither does an item without a size.
    QRectF place = item->mapRectToScene(item->boundingRect()) & QRectF(QPointF(), window->size());
    for (const QQuickItem *above = item->parentItem(); above; above = above->parentItem()) {
        if (above->clip())
            place &= above->mapRectToScene(above->boundingRect());
    }
    return !place.isEmpty() &&
           std::ranges::none_of(covers, [&](const Cover *cover) { return cover->hides(item, place); });
}

} // namespace

void reportNewMovement()
{
    quietSince.reset();
}

// Looks again whenever the window is drawn: nothing comes into sight without that. Hidden items, of which there can be
// many, only wait until they are shown.
Task<> seen(QQuickItem *item, bool isWatched)
{
    while (!isSeen(item) || (!isWatched && isForgotten())) {
        QQuickWindow *window = item->window();
        if (!window) {
            co_await emitted(item, &QQuickItem::windowChanged);
        } else if (!item->isVisible()) {
            co_await emitted(item, &QQuickItem::visibleChanged);
        } else {
            // The wait itself orders no frame, so a resting window stays at rest. A change of
            // focus has to order one, as it changes the answer of isForgotten(). The connection is
            // unique because many items wait on one window.
            QObject::connect(window, &QWindow::activeChanged, window, &QQuickWindow::update, Qt::UniqueConnection);
            co_await emitted(window, &QQuickWindow::afterAnimating);
        }
    }
}

Eye::Eye(QQuickItem *parent) : QQuickItem(parent)
{
    m_flow.run(look());
}

void Eye::setWatched(bool watched)
{
    m_isWatched = watched;
    // The running flow may be waiting in seen() with the old value.
    m_flow.restart(look());
    Q_EMIT changed();
}

Task<> Eye::look()
{
    for (;;) {
        co_await ::seen(this, m_isWatched);
        m_isSeen = true;
        Q_EMIT changed();
        do
            co_await Pictures::present().clock().sleep(1s);
        while (::isSeen(this) && (m_isWatched || !isForgotten()));
        m_isSeen = false;
        Q_EMIT changed();
    }
}

Cover::Cover(QQuickItem *parent) : QQuickItem(parent)
{
    covers << this;
}

Cover::~Cover()
{
    // isSeen() calls each cover in the list, so none may stay there after its end.
    covers.removeOne(this);
}

bool Cover::hides(const QQuickItem *item, const QRectF &place) const
{
    // One cover has to hide the whole place; two that hide half of it each don't count.
    if (!isVisible() || window() != item->window() || !mapRectToScene(boundingRect()).contains(place))
        return false;
    const auto own = pathTo(this);
    const auto others = pathTo(item);
    // Both paths begin at the window's root, so the first pair that differs are siblings, and
    // their order decides what is drawn on top. If one path ends first, one item contains the
    // other and nothing is hidden.
    const auto [mine, other] = std::ranges::mismatch(own, others);
    if (mine == own.end() || other == others.end())
        return false;
    if ((*mine)->z() != (*other)->z())
        return (*mine)->z() > (*other)->z();
    // With equal z the later sibling is drawn above the earlier one.
    const QList<QQuickItem *> siblings = (*mine)->parentItem()->childItems();
    return siblings.indexOf(*mine) > siblings.indexOf(*other);
}
