// People click again when nothing seems to have happened, up to a second and a half later, and by then the screen can have
// changed under them. This clicks on everything that the scenes show, and then thrice more in the same place. The further
// clicks must not pay, give, take away, publish, delete or ignore anything.
#include "WalkFixture.h"
#include "screens.h"

#include "ui/Pointer.h"

#include <QGuiApplication>
#include <QTest>

using namespace std::chrono_literals;

namespace {

struct Thing {
    QString name;
    QPointF place;
};

void findThings(QQuickItem &window, const QQuickItem &item, QList<Thing> &things)
{
    if (!item.isVisible() || !item.isEnabled())
        return;
    const QPointF middle = item.mapToScene(item.boundingRect().center());
    const bool isThing = item.acceptedMouseButtons() & Qt::LeftButton && !item.inherits("QQuickFlickable") &&
                         !item.inherits("QQuickTextInput") && !item.inherits("QQuickTextEdit");
    if (isThing && window.contains(middle) && Pointer::itemAt(window, middle, Qt::LeftButton) == &item) {
        const QString type = QString::fromLatin1(item.metaObject()->className()).section("_QML", 0, 0);
        things << Thing{type + ' ' + item.property("text").toString().left(40), middle};
    }
    const QList<QQuickItem *> children = item.childItems();
    for (const QQuickItem *child : children)
        findThings(window, *child, things);
}

QStringList names(const QList<Thing> &things)
{
    QStringList names;
    for (const Thing &thing : things)
        names << thing.name;
    return names;
}

} // namespace

class SecondClicksTest : public WalkFixture
{
    Q_OBJECT

public:
    SecondClicksTest() : WalkFixture({"--company"}) {}

private:
    // What can't be taken back, or is seen by others.
    QStringList deeds(Walk &walk)
    {
        static const QRegularExpression harm(
            "ban|manage_m|warning|switch_master|update_profile|clear_|competition/(create|end|finish|start|with|submit)|"
            "delete|redeem|gifts/send|privacy|gifts/showcase/social$|spin|toggle|set_active|update_room|save_|reorder");
        QStringList deeds;
        const QJsonArray requests = m_service.control("GET", "requests")["requests"].toArray();
        for (const QJsonValue &request : requests) {
            const QString endpoint = request["endpoint"].toString();
            const QString action = request["query"]["action"].toString() + request["body"]["action"].toString();
            if (harm.match(endpoint).hasMatch() || (endpoint == "floor" && action == "request"))
                deeds << endpoint + ' ' + action;
        }
        if (!walk.mediaRooms.made.isEmpty() && walk.mediaRooms.made.last()) {
            for (const auto &sent : walk.mediaRooms.last()->sent) {
                const QString type = sent.message["type"].toString();
                const QString action = sent.message["action"].toString();
                if (!type.endsWith("receipt") && !type.startsWith("speaker_time") && type != "floor" &&
                    action != "profile_view")
                    deeds << type + ' ' + action;
            }
        }
        for (const char *key : {"ignored_users_v1", "saved_messages", "saved_profiles"})
            deeds << key + QString::fromUtf8(encodeJson(QJsonArray{walk.preferences.value(key)}));
        return deeds;
    }

    static QQuickItem *window()
    {
        const auto *view = qobject_cast<QQuickWindow *>(QGuiApplication::focusWindow());
        return view ? view->contentItem() : nullptr;
    }

    static QList<Thing> thingsOnScreen()
    {
        QList<Thing> things;
        if (QQuickItem *all = window())
            findThings(*all, *all, things);
        return things;
    }

    // Clicks there, and again after these pauses. Returns what had been done after the first click, and in the end.
    std::pair<QStringList, QStringList> click(Walk &walk, const QPointF &place, const QList<int> &pauses)
    {
        QTest::lastMouseTimestamp += 5000;
        int time = QTest::lastMouseTimestamp;
        const auto press = [&] {
            QWindow *view = QGuiApplication::focusWindow();
            if (!view)
                return;
            qt_handleMouseEvent(view, place, place, Qt::LeftButton, Qt::LeftButton, QEvent::MouseButtonPress, {}, time);
            qt_handleMouseEvent(view, place, place, {}, Qt::LeftButton, QEvent::MouseButtonRelease, {}, time + 5);
            QCoreApplication::processEvents();
        };
        press();
        QTest::qWait(250); // what it opens is there
        const QStringList first = deeds(walk);
        for (const int pause : pauses) {
            walk.clock.advance(std::chrono::milliseconds(pause));
            QTest::qWait(30);
            time += pause;
            press();
        }
        QTest::lastMouseTimestamp = time + 1000;
        QTest::qWait(50);
        return {first, deeds(walk)};
    }

    void play(Walk &walk, const Scene &scene)
    {
        const Look look;
        Stage stage{m_service, walk, look, [](const QString &) {}};
        try {
            scene.play(stage);
        } catch (const std::exception &failure) { // what has come by then is clicked, too
            qWarning("%s: %s", qUtf8Printable(scene.name), failure.what());
        }
        QTest::qWait(300);
        walk.clock.advance(2s);
        QTest::qWait(50);
    }

    // What a single click does there, in a program of its own.
    QStringList clickOnce(const Scene &scene, const QString &name)
    {
        m_service.control("POST", "reset");
        Walk walk(m_service);
        play(walk, scene);
        const QList<Thing> things = thingsOnScreen();
        const auto same = std::ranges::find(things, name, &Thing::name);
        return same == things.end() ? QStringList{"?"} : click(walk, same->place, {}).second;
    }

    // To do the same thing again changes nothing, unless it costs something each time.
    static QStringList beyond(const QStringList &once, const QStringList &all)
    {
        QStringList more;
        for (const QString &deed : all) {
            const bool costs = deed.contains("gifts/send") || deed.contains("redeem") || deed.contains("spin");
            if (!once.contains(deed) || (costs && all.count(deed) > once.count(deed)))
                more << deed;
        }
        return more;
    }

    void clickEverything(const Scene &scene)
    {
        for (bool isOver = false; !isOver;) {
            m_service.control("POST", "reset");
            Walk walk(m_service);
            play(walk, scene);
            const QStringList before = names(thingsOnScreen());
            for (bool isBack = true; isBack && !isOver;) {
                const QList<Thing> things = thingsOnScreen();
                const auto next = std::ranges::find_if(
                    things, [this](const Thing &thing) { return !m_clicked.contains(thing.name); });
                if (next == things.end()) {
                    isOver = true;
                    break;
                }
                const Thing thing = *next;
                m_clicked << thing.name;
                const auto [first, last] = click(walk, thing.place, {300, 300, 600});
                if (first != last) {
                    walk.end();
                    const QStringList harm = beyond(clickOnce(scene, thing.name), last);
                    if (!harm.isEmpty())
                        m_harm << scene.name + ": " + thing.name + ": " + harm.join(", ");
                    break;
                }
                for (int tries = 0; tries < 2 && names(thingsOnScreen()) != before; ++tries) {
                    walk.clock.advance(1s);
                    if (QWindow *view = QGuiApplication::focusWindow())
                        QTest::keyClick(view, Qt::Key_Escape);
                    QTest::qWait(200);
                }
                isBack = names(thingsOnScreen()) == before;
            }
        }
    }

    QSet<QString> m_clicked;
    QStringList m_harm;

private Q_SLOTS:
    void doNothingUnasked()
    {
        const QString part = qEnvironmentVariable("TAVU_PART", "0/1");
        const QList<Scene> scenes = peopleScenes() + staffScenes() + sharedScenes();
        for (int i = part.section('/', 0, 0).toInt(); i < scenes.size(); i += part.section('/', 1).toInt()) {
            clickEverything(scenes[i]);
        }
        QVERIFY2(m_harm.isEmpty(), qPrintable(m_harm.join('\n')));
    }
};

QTEST_MAIN(SecondClicksTest)
#include "test_second_clicks.moc"
