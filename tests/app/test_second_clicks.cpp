// People click again when nothing seems to have happened, up to a second and a half later, and by then the screen can have
// changed under them. This clicks on everything that the scenes show, and then thrice more in the same place. The further
// clicks must not pay, give, take away, publish, delete or ignore anything. They may take back a star, and close an open
// microphone.
//
// TAVU_PART=0/8 takes the first eighth of the scenes, TAVU_SCENE=panel* those with such a name.
#include "WalkFixture.h"
#include "screens.h"

#include "base/Assets.h"
#include "ui/Pointer.h"

#include <QDir>
#include <QFile>
#include <QGuiApplication>
#include <QTest>

using namespace std::chrono_literals;

namespace {

struct Thing {
    QString name;
    QPointF place;
};

QString typeOf(const QObject &object)
{
    return QString::fromLatin1(object.metaObject()->className()).section("_QML", 0, 0);
}

// What it says there, if that is one of the program's texts. Rows with names of people and rooms all do the same.
QString wordsOf(const QObject &object, const char *property)
{
    static const QString texts = [] {
        QFile file(assets::path("translations/en.json"));
        return file.open(QFile::ReadOnly) ? QString::fromUtf8(file.readAll()) : QString();
    }();
    const QString words = object.property(property).toString();
    return texts.contains('"' + words + '"') ? words : QString();
}

// What tells it from all that does something else: its words, the view that it belongs to, and the dialog.
QString nameOf(const QQuickItem &item)
{
    QString name = wordsOf(item, item.property("text").isValid() ? "text" : "title");
    for (const QQuickItem *each = &item; each; each = each->parentItem()) {
        name.prepend(typeOf(*each) + ' ');
        if (QByteArray(each->metaObject()->className()).contains("_QMLTYPE"))
            break;
    }
    const QQuickItem *layer = OpenPopups::layerOf(&item);
    if (layer && OpenPopups::isPopup(layer))
        name += " in " + typeOf(*layer->parent()) + ' ' + wordsOf(*layer->parent(), "title");
    return name;
}

void findThings(QQuickItem &window, const QQuickItem &item, QList<Thing> &things)
{
    if (!item.isVisible() || !item.isEnabled())
        return;
    const QPointF middle = item.mapToScene(item.boundingRect().center());
    const bool isThing = item.acceptedMouseButtons() & Qt::LeftButton && !item.inherits("QQuickFlickable") &&
                         !item.inherits("QQuickTextInput") && !item.inherits("QQuickTextEdit");
    if (isThing && window.contains(middle) && Pointer::itemAt(window, middle, Qt::LeftButton) == &item)
        things << Thing{nameOf(item), middle};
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

// Without what differs each time.
QString describe(const QJsonObject &said)
{
    static const QRegularExpression isFormal("^(number|ts|.*token|.*uuid|.*_key|device_id|persistent_id)$");
    QJsonObject meant;
    for (auto each = said.begin(); each != said.end(); ++each) {
        if (!isFormal.match(each.key()).hasMatch() && each.value().toDouble() < 1e12)
            meant.insert(each.key(), each.value());
    }
    return QString::fromUtf8(encodeJson(meant));
}

} // namespace

class SecondClicksTest : public WalkFixture
{
    Q_OBJECT

public:
    SecondClicksTest() : WalkFixture({"--company"}) {}

private:
    // What the program has told the service and the room to do, and what it has kept.
    QStringList deeds(Walk &walk)
    {
        // To go back and forth in one's own song is a matter of several clicks.
        static const QRegularExpression isHarmless(
            "get_|check_|status|config|voices|login|auth|generate_token|disconnect|trace|stats|profile_view|room_hint|"
            "seek_|pause_|resume_");
        QStringList deeds;
        const QJsonArray requests = m_service.control("GET", "requests")["requests"].toArray();
        for (const QJsonValue &request : requests) {
            const QString endpoint = request["endpoint"].toString();
            const QString stage = request["query"]["action"].toString(); // it is changed with GET, too
            if (endpoint == "floor" && stage != "status")
                deeds << "floor " + stage;
            else if (request["method"] == "POST" && !isHarmless.match(endpoint).hasMatch())
                deeds << endpoint + ' ' + describe(request["body"].toObject());
        }
        static const QRegularExpression isReport("^(floor|speaker_time.*|.*receipt)$");
        if (!walk.mediaRooms.made.isEmpty() && walk.mediaRooms.made.last()) {
            for (const auto &sent : walk.mediaRooms.last()->sent) {
                const bool isAsked = !isReport.match(sent.message["type"].toString()).hasMatch() &&
                                     sent.message["action"] != "profile_view" && !sent.message["resync"].toBool();
                if (isAsked)
                    deeds << describe(sent.message);
            }
        }
        for (const QString &key : walk.preferences.values.keys()) {
            if (key.contains("ignored") || key.contains("saved") || key.contains("reject"))
                deeds << key + QString::fromUtf8(encodeJson(QJsonArray{walk.preferences.values[key]}));
        }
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

    // Clicks there, and that often again: 0.3, 0.6 and 1.2 seconds later. Returns what the first click has done, and what
    // all of them have.
    std::pair<QStringList, QStringList> click(Walk &walk, const QPointF &place, int more)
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
        const QStringList before = deeds(walk);
        const auto done = [&] {
            QStringList now = deeds(walk);
            for (const QString &deed : before)
                now.removeOne(deed);
            return now;
        };
        press();
        QTest::qWait(250); // what it opens is there
        const QStringList first = done();
        for (const int pause : {300, 300, 600}) {
            walk.clock.advance(std::chrono::milliseconds(pause));
            QTest::qWait(30);
            time += pause;
            if (more-- > 0)
                press();
        }
        QTest::lastMouseTimestamp = time + 1000;
        for (QStringList all = done();;) {
            QTest::qWait(100);
            if (all == std::exchange(all, done()))
                return {first, all};
        }
    }

    // What opens or closes has come to rest, and was seen.
    static void letLook(Walk &walk)
    {
        QTest::qWait(300);
        walk.clock.advance(500ms);
        QTest::qWait(50);
    }

    // Plays the scene up to that one of its pictures, or to its end. Returns whether it has ended.
    bool play(Walk &walk, const Scene &scene, int picture)
    {
        struct Seen {
        };
        const Look look;
        int seen = 0;
        Stage stage{m_service, walk, look, [&](const QString &) {
                        if (seen++ == picture)
                            throw Seen();
                        letLook(walk);
                    }};
        bool hasEnded = true;
        try {
            scene.play(stage);
        } catch (const Seen &) {
            hasEnded = false;
        }
        letLook(walk);
        return hasEnded;
    }

    // What further clicks on that thing do beyond the first one. Nothing else has been clicked before.
    QStringList harmOf(const Scene &scene, int picture, const QString &name)
    {
        const auto done = [&](int more) {
            m_service.control("POST", "reset");
            Walk walk(m_service);
            play(walk, scene, picture);
            const QList<Thing> things = thingsOnScreen();
            const auto same = std::ranges::find(things, name, &Thing::name);
            return same == things.end() ? QStringList() : click(walk, same->place, more).second;
        };
        const QStringList once = done(0), all = done(3);
        QStringList harm;
        for (const QString &deed : all) {
            if (name.startsWith("MicButton") && deed == "floor release")
                continue;
            // To do the same thing again changes nothing, unless it costs something each time.
            static const QRegularExpression costs("gifts/send|redeem|spin|ai_chat|\"type\":\"chat\"");
            if (!once.contains(deed) || (costs.match(deed).hasMatch() && all.count(deed) > once.count(deed)))
                harm << deed;
        }
        return harm;
    }

    // Returns whether that was the end of the scene.
    bool clickEverything(const Scene &scene, int picture)
    {
        while (true) {
            m_service.control("POST", "reset");
            Walk walk(m_service);
            const bool hasEnded = play(walk, scene, picture);
            const QStringList before = names(thingsOnScreen());
            for (bool isBack = true; isBack;) {
                const QList<Thing> things = thingsOnScreen();
                const auto next = std::ranges::find_if(
                    things, [this](const Thing &thing) { return !m_clicked.contains(thing.name); });
                if (next == things.end())
                    return hasEnded;
                const Thing thing = *next;
                m_clicked << thing.name;
                const auto [first, last] = click(walk, thing.place, 3);
                if (first != last) {
                    walk.end();
                    // On a busy machine something may come too late for one of them, but hardly twice.
                    QStringList harm = harmOf(scene, picture, thing.name);
                    if (!harm.isEmpty())
                        harm = harmOf(scene, picture, thing.name);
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
        const qsizetype number = part.section('/', 0, 0).toInt(), parts = part.section('/', 1).toInt();
        // Scenes that stand together show much that is the same, and that is clicked once.
        const QList<Scene> scenes = peopleScenes() + staffScenes() + sharedScenes();
        for (qsizetype i = scenes.size() * number / parts; i < scenes.size() * (number + 1) / parts; ++i) {
            if (!QDir::match(qEnvironmentVariable("TAVU_SCENE", "*"), scenes[i].name))
                continue;
            try {
                for (int picture = 0; !clickEverything(scenes[i], picture);)
                    ++picture;
            } catch (const std::exception &failure) {
                m_harm << scenes[i].name + ": " + failure.what();
            }
        }
        QVERIFY2(m_harm.isEmpty(), qPrintable(m_harm.join('\n')));
    }
};

QTEST_MAIN(SecondClicksTest)
#include "test_second_clicks.moc"
