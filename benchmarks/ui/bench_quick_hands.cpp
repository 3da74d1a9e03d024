// Prints how many presses of somebody quick are ignored: he opens panels, menus, sheets, drawers and questions in a room,
// and presses something in them 0.25 to 0.6 seconds later. bench_quick_hands [LANGUAGE]
#include "app/WalkFixture.h"
#include "app/screens.h"
#include "ui/Pointer.h"

#include <QGuiApplication>
#include <QTest>

#include <cstdio>
#include <random>

namespace {

// Plays the user and keeps the count. press() sends a mouse press to the window, eventFilter()
// notes whether it got through, and a counted press that didn't is an ignored one.
class QuickHands : public QObject
{
public:
    // A QQuickWindow must have the focus by now, as the pointer is followed at once. That is why
    // main() enters the room first.
    explicit QuickHands(Walk &walk)
        : m_walk(walk), m_window(*qobject_cast<QQuickWindow *>(QGuiApplication::focusWindow()))
    {
        m_window.installEventFilter(this); // it gets what the program hasn't withheld
    }

    // Opens something by these texts, one after the other, and presses any button in what has opened.
    void go(const QStringList &way)
    {
        const int before = m_ignored;
        for (qsizetype i = 0; i < way.size(); ++i) {
            const QQuickItem *item = see(way[i]);
            if (!item)
                return report(way, "isn't there");
            // The first press meets a room at rest and isn't counted. The later ones hit something
            // that has just opened.
            press(centerOf(*item), i > 0);
            // Gives 250 to 599 milliseconds, counted from the release of the button.
            live(250 + int(m_random() % 350));
        }
        // The last press is counted too, but released elsewhere, so it doesn't set off what the
        // button does, such as leaving the room.
        if (const auto place = anyButton())
            press(*place, true, true);
        else
            return report(way, "nothing to press");
        if (m_ignored > before)
            report(way, "ignored");
        // Closes what the way has opened, with pauses for it to vanish, so that the next way
        // doesn't begin on top of it.
        Dialogs::present().dismissAll();
        QTest::keyClick(&m_window, Qt::Key_Escape);
        live(2000);
        QTest::keyClick(&m_window, Qt::Key_Escape);
        live(500);
    }

    int ignored() const { return m_ignored; }
    int pressed() const { return m_pressed; }

protected:
    bool eventFilter(QObject *, QEvent *event) override
    {
        // Only ever sets the flag; press() clears it before each press. The event itself goes on
        // to the window.
        m_hasArrived |= event->type() == QEvent::MouseButtonPress;
        return false;
    }

private:
    static void report(const QStringList &way, const char *what)
    {
        std::printf("  %s: %s\n", qUtf8Printable(way.join(" > ")), what);
    }

    static QPointF centerOf(const QQuickItem &item) { return item.mapToScene(item.boundingRect().center()); }

    // The program's clock goes on as the real one does.
    void live(int milliseconds)
    {
        QElapsedTimer timer;
        timer.start();
        for (qint64 last = 0; last < milliseconds;) {
            QTest::qWait(4);
            const qint64 now = timer.elapsed();
            // Advances by what has really passed: if a wait of 4 milliseconds took 7, the clock
            // goes on by 7. So the two don't drift apart.
            m_walk.clock.advance(std::chrono::milliseconds(now - last));
            last = now;
        }
    }

    const QQuickItem *see(const QString &text)
    {
        // Gives a text that is still to appear at least 1.5 seconds, and the clock runs meanwhile,
        // so animations and timers go on.
        for (int tries = 0; tries < 300; ++tries) {
            if (const QQuickItem *item = m_walk.find(text))
                return item;
            live(5);
        }
        return nullptr;
    }

    void press(const QPointF &place, bool isCounted, bool isTakenBack = false)
    {
        const auto time = [this] { return int(1'000'000 + m_time.elapsed()); };
        // Must be cleared before the event is sent and read before live(), since the count relies
        // on the filter being called within the sending.
        m_hasArrived = false;
        qt_handleMouseEvent(&m_window, place, place, Qt::LeftButton, Qt::LeftButton, QEvent::MouseButtonPress, {},
                            time());
        m_pressed += isCounted;
        m_ignored += isCounted && !m_hasArrived;
        m_last = place;
        live(60);
        const QPointF end = isTakenBack ? QPointF(2, 2) : place; // then the button does nothing
        qt_handleMouseEvent(&m_window, end, end, {}, Qt::LeftButton, QEvent::MouseButtonRelease, {}, time());
    }

    // In the uppermost popup, and not where he has pressed last.
    std::optional<QPointF> anyButton()
    {
        QQuickItem &all = *m_window.contentItem();
        QList<QPointF> places;
        // Tries a grid of points 20 pixels apart. A large button is hit by more of them and is
        // therefore chosen more often.
        for (int x = 10; x < m_window.width(); x += 20) {
            for (int y = 10; y < m_window.height(); y += 20) {
                const QPointF place(x, y);
                const QQuickItem *item = Pointer::itemAt(all, place, Qt::LeftButton);
                const QQuickItem *layer = OpenPopups::layerOf(item);
                // After a press at 100, 125 the point 110, 130 is left out, being only 15 away,
                // while 110, 150 may be chosen.
                if (layer && OpenPopups::isPopup(layer) && item->inherits("QQuickAbstractButton") &&
                    (place - m_last).manhattanLength() > 20)
                    places << place;
            }
        }
        return places.isEmpty() ? std::nullopt : std::optional(places[qsizetype(m_random() % size_t(places.size()))]);
    }

    Walk &m_walk;
    QQuickWindow &m_window;
    QElapsedTimer m_time = [] {
        QElapsedTimer timer;
        timer.start();
        return timer;
    }();
    // A fixed seed, so every run draws the same sequence of pauses and choices.
    std::minstd_rand m_random{7};
    QPointF m_last;
    bool m_hasArrived = false;
    int m_pressed = 0;
    int m_ignored = 0;
};

} // namespace

int main(int count, char **arguments)
{
    QGuiApplication application(count, arguments);
    WalkFixture::initMain();
    DevService service(QStringList{"--company"});
    Walk walk(service);
    const Look look{.locale = count > 1 ? arguments[1] : "en"};
    Stage stage{service, walk, look, [](const QString &) {}};
    stage.enterRoom();
    QuickHands hands(walk);
    const auto text = [&](const char *key) { return walk.text(key); };
    const QString menu = text("room.menu.tooltip"), more = text("chat.input.more"),
                  drawer = text("room.tooltip.private_chats");
    // Each list is one way through the room, opened from left to right. A way of three texts has
    // three counted presses: the second, the third and the one on any button at the end.
    const QList<QStringList> ways{
        {"Ali"},
        {"أبو فيصل"},
        {"Ali", text("participants.quick.profile")},
        {"Ali", text("participants.quick.gift_showcase")},
        {menu},
        {menu, text("room.menu.chat_settings")},
        {menu, text("room.admin_tools.clear_chat")},
        {menu, text("room.menu.admin_tools")},
        {menu, text("room.menu.admin_tools"), text("room.admin_tools.new_poll")},
        {menu, text("room.menu.admin_tools"), text("room.admin_tools.public_message")},
        {menu, text("room.menu.exit")},
        {menu, text("msg.menu.clear_text")},
        {more},
        {more, text("chat.more_option.saved_messages")},
        {drawer},
    };
    // The random numbers go on from round to round, so the same way gets other pauses and buttons
    // each time.
    for (int round = 0; round < 4; ++round) {
        for (const QStringList &way : ways)
            hands.go(way);
    }
    std::printf("%d of %d presses were ignored\n", hands.ignored(), hands.pressed());
    std::fflush(stdout);
    // Ends without running destructors, so the output has to be flushed before.
    std::_Exit(0);
}
