/*
 * Checks moving pictures from the file to the screen: which animations are refused before they are
 * drawn, how frames are shared and timed, and when everything rests. The helpers build small
 * Lottie files as JSON, the class Files serves them without a network, and Film and Sparks stand
 * for a film and for particles. Time passes only when a test advances the manual clock. The number
 * of its timers tells what still moves: none means that nothing asks for another frame. Drawing
 * and windows run in real time, so many tests must first wait until a timer is set and then
 * advance.
 */
#include "base/Translations.h"
#include "services/UserSettings.h"
#include "support/ManualClock.h"
#include "support/Platform.h"
#include "support/Wait.h"
#include "ui/LottieCheck.h"
#include "ui/MovingPictures.h"
#include "ui/Particles.h"
#include "ui/Picture.h"
#include "ui/Sight.h"
#include "ui/Theme.h"

#include <QBuffer>
#include <QQuickView>
#include <QTemporaryDir>
#include <QTest>

using namespace std::chrono_literals;

namespace {

// Answers every address with the file of that name.
class Files : public WholeReplies
{
public:
    Task<HttpReply> send(HttpRequest request) override
    {
        // Only the last part of the address counts. A name that isn't in the list, or has an empty
        // file, gives 404.
        const QByteArray file = files.value(request.address.fileName());
        co_return HttpReply{.status = file.isEmpty() ? 404 : 200, .body = file};
    }

    QHash<QString, QByteArray> files;
};

// The short keys are Lottie's own: "ty" is the kind of a layer or shape, "ks" tells where a layer lies, "ip" and
// "op" are its first and last frame. This makes a value "k" that doesn't change with time, for which "a" is 0.
QJsonObject fixed(const QJsonValue &value)
{
    return {{"a", 0}, {"k", value}};
}

// Puts a layer's origin at (50, 50), the middle of the film, at its full size of 100 percent and
// fully opaque.
const QJsonObject transform{{"o", fixed(100)},
                            {"r", fixed(0)},
                            {"p", fixed(QJsonArray{50, 50, 0})},
                            {"a", fixed(QJsonArray{0, 0, 0})},
                            {"s", fixed(QJsonArray{100, 100, 100})}};

QJsonObject shapes(const QJsonArray &shapes)
{
    return {{"ty", 4}, {"ip", 0}, {"op", 60}, {"st", 0}, {"ks", transform}, {"shapes", shapes}};
}

// A layer that shows the asset with this id. Its layers are counted again wherever it is used,
// which lets a small file become a huge drawing.
QJsonObject composition(const QString &id)
{
    return {{"ty", 0}, {"ip", 0}, {"op", 60}, {"st", 0}, {"w", 100}, {"h", 100}, {"ks", transform}, {"refId", id}};
}

// Lies around the origin, so with the transform above it covers the film from 0 to 100 both ways.
const QJsonObject box{
    {"ty", "rc"}, {"p", fixed(QJsonArray{0, 0})}, {"s", fixed(QJsonArray{100, 100})}, {"r", fixed(0)}};
const QJsonObject red{{"ty", "fl"}, {"c", fixed(QJsonArray{1, 0, 0, 1})}, {"o", fixed(100)}};

// Draws what stands before it in the same list several times. Two of them in a row multiply.
QJsonObject repeater(double copies)
{
    QJsonObject move = transform;
    move["so"] = move["eo"] = fixed(100);
    return {{"ty", "rp"}, {"c", fixed(copies)}, {"o", fixed(0)}, {"m", 1}, {"tr", move}};
}

// Two seconds, 100 by 100
QJsonObject lottie(const QJsonArray &layers, const QJsonArray &assets = {})
{
    return {{"v", "5.5.7"}, {"fr", 30}, {"ip", 0},          {"op", 60},
            {"w", 100},     {"h", 100}, {"assets", assets}, {"layers", layers}};
}

QByteArray text(const QJsonObject &lottie)
{
    return QJsonDocument(lottie).toJson(QJsonDocument::Compact);
}

// Takes the object by value, so the shared constants stay as they are.
QJsonObject with(QJsonObject object, const QString &key, const QJsonValue &value)
{
    object[key] = value;
    return object;
}

// Layers in which each contains the next one ten times.
QByteArray nested(int deep)
{
    QJsonArray assets;
    for (int level = 0; level < deep; ++level) {
        QJsonArray layers;
        for (int i = 0; i < 10; ++i)
            layers << (level + 1 < deep ? composition(QString::number(level + 1)) : shapes({box, red}));
        assets << QJsonObject{{"id", QString::number(level)}, {"layers", layers}};
    }
    return text(lottie({composition("0")}, assets));
}

// The pictures lie in the file itself, which "e" with 1 says. One colour packs well, so the file
// stays small however large the pictures are when unpacked.
QByteArray withPictures(int count, const QSize &size)
{
    QImage image(size, QImage::Format_RGB32);
    image.fill(Qt::red);
    QBuffer png;
    image.save(&png, "PNG");
    const QString data = "data:image/png;base64," + QString::fromLatin1(png.data().toBase64());
    QJsonArray assets, layers;
    for (int i = 0; i < count; ++i) {
        const QString id = QString::number(i);
        assets << QJsonObject{{"id", id}, {"w", size.width()}, {"h", size.height()}, {"u", ""}, {"p", data}, {"e", 1}};
        layers << QJsonObject{{"ty", 2}, {"ip", 0}, {"op", 60}, {"st", 0}, {"ks", transform}, {"refId", id}};
    }
    return text(lottie(layers, assets));
}

// A film in which each frame's width tells its number.
class Film : public MovingFile
{
public:
    explicit Film(int count) : m_count(count) {}
    int count() const override { return m_count; }
    // As many as there are, so this film never stands in the way of skipping.
    int mostSkipped() const override { return m_count; }
    MovingFrame frame(int number) override
    {
        ++drawn;
        // One more than the number, because an image of width 0 would be null. Frame 0 takes one
        // pixel of four bytes.
        return {QImage(number + 1, 1, QImage::Format_RGB32), 33ms};
    }

    // Atomic, because frames may be drawn in a thread of the pool while the test reads this.
    std::atomic<int> drawn = 0;

private:
    const int m_count;
};

// A single red particle that moves for two seconds, once or for ever.
class Sparks : public Particles
{
public:
    Sparks(QQuickItem *parent, bool repeats) : Particles(parent)
    {
        setParticles({{.size = {9, 9}, .color = Qt::red}}, 2s, repeats);
        setSize({50, 50});
    }
};

} // namespace

class MovingPicturesTest : public QObject
{
    Q_OBJECT

    QTemporaryDir m_folder;
    ManualClock m_clock;
    Files m_web;

private Q_SLOTS:
    void countsBeforeLoading_data()
    {
        QTest::addColumn<QByteArray>("file");
        QTest::addColumn<bool>("isHarmless");
        const QJsonArray drawn{box, red};
        // Makes a film with one layer from the given shapes.
        const auto drawing = [&](const QJsonArray &shapesOfIt) { return text(lottie({shapes(shapesOfIt)})); };
        QTest::newRow("a box") << drawing(drawn) << true;
        QTest::newRow("a thousand layers") << nested(3) << true;
        QTest::newRow("a thousand million layers") << nested(9) << false;
        // Asset "a" has one layer, which shows "a" again. Whoever follows it without remembering
        // the way would never come back.
        QTest::newRow("contains itself")
            << text(lottie({composition("a")}, {QJsonObject{{"id", "a"}, {"layers", QJsonArray{composition("a")}}}}))
            << false;
        QTest::newRow("a few copies") << drawing({box, red, repeater(20)}) << true;
        // 200 * 200 are 40,000 boxes, though neither number alone looks like that.
        QTest::newRow("copies of copies") << drawing({box, red, repeater(200), repeater(200)}) << false;
        // A number that changes with time: it starts with 1 copy and goes to a thousand million.
        // Looking at the first value only would let it pass.
        const QJsonObject more{{"a", 1},
                               {"k", QJsonArray{QJsonObject{{"t", 0}, {"s", QJsonArray{1}}, {"e", QJsonArray{1e9}}}}}};
        QTest::newRow("ever more copies") << drawing({box, with(repeater(1), "c", more)}) << false;
        QJsonArray group{box};
        // Each turn wraps the last group into another one. There is a single box, so the depth
        // alone is too much here.
        for (int i = 0; i < 200; ++i)
            group = {QJsonObject{{"ty", "gr"}, {"it", group}}};
        QTest::newRow("groups of groups") << drawing(group) << false;
        const auto dashed = [&](double length) {
            // "d" is the length of a dash and "o" the offset where the pattern begins. The offset
            // is negative in the harmless row too, so only the length may decide.
            const QJsonArray dashes{QJsonObject{{"n", "d"}, {"v", fixed(length)}},
                                    QJsonObject{{"n", "o"}, {"v", fixed(-3)}}};
            return drawing(
                {box, QJsonObject{{"ty", "st"}, {"c", fixed(QJsonArray{1, 0, 0})}, {"w", fixed(2)}, {"d", dashes}}});
        };
        QTest::newRow("dashes") << dashed(5) << true;
        // The box has an outline of 400. In pieces of 0.0001 that makes four million, against 80
        // in pieces of 5.
        QTest::newRow("dashes like dust") << dashed(0.0001) << false;
        QTest::newRow("dashes backwards") << dashed(-5) << false;
        QTest::newRow("pictures") << withPictures(2, {1000, 1000}) << true;
        // Five times 3000 by 3000 are 45 million pixels, against two million in the row above.
        QTest::newRow("large pictures") << withPictures(5, {3000, 3000}) << false;
        const QJsonObject harmless = lottie({shapes(drawn)});
        // It would end at frame 0, where it begins.
        QTest::newRow("no time") << text(with(harmless, "op", 0)) << false;
        // 60 frames at this rate would last 60,000 million seconds.
        QTest::newRow("no end") << text(with(harmless, "fr", 1e-9)) << false;
        QTest::newRow("no size") << text(with(harmless, "w", 0)) << false;
        QTest::newRow("cut off") << text(harmless).chopped(9) << false;
        QTest::newRow("empty") << QByteArray("{}") << false;
    }
    void countsBeforeLoading()
    {
        QFETCH(QByteArray, file);
        // An empty text is how the check refuses a file.
        QTEST(!checkLottie(file).text.isEmpty(), "isHarmless");
    }

    void opensNoFilesThatAnAnimationNames()
    {
        // With "e" as 0 the picture isn't in the file: "u" and "p" name a folder and a file to
        // open.
        const QJsonObject picture{{"id", "a"}, {"w", 9}, {"h", 9}, {"u", "/etc/"}, {"p", "passwd"}, {"e", 0}};
        const QByteArray checked = checkLottie(text(lottie({with(composition("a"), "ty", 2)}, {picture}))).text;
        // The animation isn't refused for it. It passes, but without the name.
        QVERIFY(!checked.isEmpty());
        QVERIFY(!checked.contains("passwd"));
    }

    // Drawing a line of that length would take minutes.
    void makesNoPlaceEndlesslyFar()
    {
        const QJsonObject far = with(box, "p", fixed(QJsonArray{0, 99'999'999'999.0}));
        // The number is written out as 99999999999, so eight nines in a row would show that it got
        // through.
        QVERIFY(!checkLottie(text(lottie({shapes({far, red})}))).text.contains("99999999"));
    }

    // Most stickers don't move, and a panel has many of them.
    void readsOnceWhatStandsStill()
    {
        Pictures pictures(m_web, m_clock, m_folder.path());
        QImage still(9, 9, QImage::Format_RGB32);
        still.fill(Qt::blue);
        QBuffer png;
        still.save(&png, "PNG");
        m_web.files = {{"still.png", png.data()}};
        const PictureWish wish{.address = "https://x.test/still.png", .size = {48, 48}, .moves = true};
        // Nobody can know it before the file has been read once. The wish itself says that it
        // moves, and only loading finds out otherwise.
        QVERIFY(!pictures.moving().isStill(wish));
        QCOMPARE(wait(pictures.load(wish)).pixelColor(4, 4), QColor(Qt::blue));
        QVERIFY(pictures.moving().isStill(wish));
    }

    // A GIF of a hundred bytes can claim any size, and each of its frames is held in that.
    void standsStillWhenItIsTooLarge_data()
    {
        QTest::addColumn<int>("side");
        QTest::addColumn<int>("frames");
        QTest::newRow("usual") << 500 << 2;
        QTest::newRow("huge") << 3500 << 1;
    }
    void standsStillWhenItIsTooLarge()
    {
        QFETCH(int, side);
        // A GIF writes its sizes with the low byte first: 500 is 1 * 256 + 244, so 244 comes
        // before 1.
        const QByteArray length{QByteArray(1, char(side & 255)) + char(side >> 8)};
        // The repeated part makes the two frames. Both rows differ only in the size that the file
        // claims.
        const QByteArray gif = "GIF89a" + length + length + QByteArray::fromHex("800000ff00000000ff") +
                               QByteArray::fromHex("21f904000a000000"
                                                   "2c0000000001000100000202440100")
                                   .repeated(2) +
                               ';';
        const auto film = MovingFile::open(gif, {.address = "x", .size = {48, 48}, .moves = true});
        QTEST(film->count(), "frames");
        QVERIFY(!film->frame(0).image.isNull());
        // What stands still needs nothing kept open for later frames.
        QCOMPARE(film->openBytes() > 0, film->count() > 1);
    }

    void showsLottie()
    {
        Pictures pictures(m_web, m_clock, m_folder.path());
        // broken.json arrives well but holds too many layers, while missing.json gets a 404. Both
        // must end as Failed.
        m_web.files = {{"box.json", text(lottie({shapes({box, red})}))}, {"broken.json", nested(9)}};
        QQuickWindow window;
        window.resize(100, 100);
        window.show();
        Picture picture(window.contentItem());
        picture.setSize({50, 50});
        picture.setProperty("moves", true);
        picture.setAddress("https://x.test/box.json");
        QTRY_COMPARE(picture.status(), Picture::Ready);
        // The middle of the picture, which is 50 by 50 in the corner of the window.
        QTRY_COMPARE(window.grabWindow().pixelColor(25, 25), QColor(Qt::red));
        picture.setAddress("https://x.test/broken.json");
        QTRY_COMPARE(picture.status(), Picture::Failed);
        picture.setAddress("https://x.test/missing.json");
        QTRY_COMPARE(picture.status(), Picture::Failed);
        QCOMPARE(wait(pictures.moving().length("https://x.test/box.json")), 2000ms);
    }

    void drawsEachFrameOnceForAll()
    {
        QThreadPool painter;
        MovingNeeds needs{m_clock, painter, 1'000'000};
        const auto film = std::make_shared<Film>(3);
        MovingPicture moving(needs, film, film->frame(0));
        QList<int> seen;
        // Declared after all that its flows use, so it is destroyed before them.
        Scope rows;
        for (int row = 0; row < 20; ++row) {
            rows.run([&]() -> Task<> {
                for (int frame = 0; frame < 6; ++frame) {
                    const QImage image = co_await moving.next();
                    seen << image.width();
                }
            });
        }
        // The widths are 2, 3, 1 and again 2, 3, 1, as frame 0 was on show from the beginning.
        // Each of the 20 rows has to see each frame once.
        for (int frame = 1; frame <= 6; ++frame) {
            // One timer serves all rows. It must be there before the clock moves, or the 33 ms
            // would pass unnoticed.
            QTRY_COMPARE(m_clock.timers(), 1);
            m_clock.advance(33ms);
            QTRY_COMPARE(seen, QList<int>(20, frame % 3 + 1));
            seen.clear();
        }
        // One was drawn by hand above and two while playing. The second round came from memory,
        // for which a million bytes are plenty.
        QCOMPARE(film->drawn, 3);
        QCOMPARE(m_clock.timers(), 0); // nobody waits for more
    }

    void leavesOutWhatWouldBeLate()
    {
        QThreadPool painter;
        MovingNeeds needs{m_clock, painter, 0};
        const auto film = std::make_shared<Film>(100);
        MovingPicture moving(needs, film, film->frame(0));
        // Ten frames of 33 ms have passed before anybody asks for the next one.
        m_clock.advance(330ms); // the interface was busy
        Scope row;
        int seen = 0;
        row.run([&]() -> Task<> {
            const QImage image = co_await moving.next();
            seen = image.width();
        });
        QTRY_COMPARE(m_clock.timers(), 1);
        m_clock.advance(33ms);
        // The width is the number plus one, so these are the frames 9 to 11. Without skipping it
        // would be frame 1, with a width of 2.
        QVERIFY2(seen >= 10 && seen <= 12, qPrintable(QString::number(seen)));
    }

    void keepsNoMoreFramesThanThereIsRoomFor()
    {
        QThreadPool painter;
        MovingNeeds needs{m_clock, painter, 20};
        const auto film = std::make_shared<Film>(4);
        {
            const MovingPicture first(needs, film, film->frame(0));
            const MovingPicture second(needs, film, film->frame(0));
            // Four frames as large as frame 0 need 4 * 4 = 16 bytes, and two such films 32. There
            // are only 20, and 4 of them are left while both are open.
            QCOMPARE(needs.freeBytes, 4);
        }
        // Both pictures have gone with the block and given back their room.
        QCOMPARE(needs.freeBytes, 20);
    }

    void particlesRestWhenTheyHaveLandedOrNobodySeesThem()
    {
        // Not named again in this test, but nothing else here is given the manual clock, which the
        // particles follow.
        Pictures pictures(m_web, m_clock, m_folder.path());
        QQuickWindow window;
        window.resize(100, 100);
        window.show();
        QVERIFY(QTest::qWaitForWindowExposed(&window));
        Sparks once(window.contentItem(), false);
        once.restart();
        m_clock.advance(1s);
        QCOMPARE(m_clock.timers(), 1);
        // Three seconds in all, and the particle flies for two.
        m_clock.advance(2s);
        QCOMPARE(m_clock.timers(), 0);

        Sparks ever(window.contentItem(), true);
        ever.restart();
        m_clock.advance(60s);
        QCOMPARE(m_clock.timers(), 1);
        ever.setVisible(false);
        // The timer that was already set has to run out before the particles can notice that they
        // are hidden.
        m_clock.advance(1s);
        QCOMPARE(m_clock.timers(), 0);
    }

    void standsStillWhenTheUserHasLeftForLong()
    {
        Pictures pictures(m_web, m_clock, m_folder.path());
        QQuickWindow window;
        window.resize(100, 100);
        window.show();
        QVERIFY(QTest::qWaitForWindowActive(&window));
        Sparks ever(window.contentItem(), true);
        ever.restart();
        // Lets the waiting timer run once, so that the particles can decide whether to set
        // another. Every call takes 100 ms of the time counted below.
        const auto moves = [&] {
            m_clock.advance(100ms);
            return m_clock.timers() == 1;
        };
        m_clock.advance(2min);
        QVERIFY(moves());
        // A little over three minutes without the user are too long, even in the active window;
        // two were not.
        m_clock.advance(1min);
        QVERIFY(!moves()); // nobody is there
        QTest::mouseMove(&window, {50, 50});
        QTRY_COMPARE(m_clock.timers(), 1);

        {
            QWindow other; // when it closes, no window of this program has the keyboard
            other.show();
            QVERIFY(QTest::qWaitForWindowActive(&other));
        }
        QVERIFY(!QGuiApplication::focusWindow());
        QVERIFY(moves()); // the user may have this window beside the other program
        m_clock.advance(50s);
        QVERIFY(moves());
        // With the three calls of moves() this makes 60.3 seconds. Without the keyboard the window
        // rests after one minute.
        m_clock.advance(10s);
        QVERIFY(!moves());

        // When something new begins to move, everything moves for another minute.
        Sparks news(window.contentItem(), false);
        news.restart();
        // Both move now. The new one lands after two seconds, but it has woken the old one, which
        // rests again within the 70 seconds.
        QTRY_COMPARE(m_clock.timers(), 2);
        m_clock.advance(70s);
        QVERIFY(!moves());
        window.requestActivate();
        QTRY_COMPARE(m_clock.timers(), 1);
    }

    void tellsAnimationsWhetherTheyAreSeen()
    {
        Pictures pictures(m_web, m_clock, m_folder.path());
        QQuickWindow window;
        window.resize(100, 100);
        window.show();
        QVERIFY(QTest::qWaitForWindowExposed(&window));
        Eye eye;
        eye.setSize({50, 50});
        eye.setParentItem(window.contentItem());
        QTRY_VERIFY(eye.isSeen());
        eye.setVisible(false);
        // The clock has to go on before hiding is noticed. Coming back is seen without it.
        m_clock.advance(1s);
        QVERIFY(!eye.isSeen());
        eye.setVisible(true);
        QTRY_VERIFY(eye.isSeen());
    }

    void waitingStandsStillWhereNobodySeesIt_data()
    {
        QTest::addColumn<QByteArray>("view");
        QTest::newRow("a placeholder") << QByteArray("Shimmer {}");
        QTest::newRow("a turning arc") << QByteArray("BusyIndicator {}");
    }
    void waitingStandsStillWhereNobodySeesIt()
    {
        QFETCH(QByteArray, view);
        Pictures pictures(m_web, m_clock, m_folder.path());
        const Translations texts;
        UserSettings settings{nullptr};
        const Theme theme(settings);
        QQuickView window;
        window.engine()->addImportPath("qrc:/qt/qml");
        QQmlComponent component(window.engine());
        component.setData("import QtQuick; import Tavu.Ui; Item { width: 100; height: 100; " + view + " }", {});
        QObject *page = component.create();
        QVERIFY2(page, qPrintable(component.errorString()));
        window.setContent({}, nullptr, page);
        window.show();
        QTRY_COMPARE(m_clock.timers(), 1);
        Cover cover(window.contentItem());
        cover.setSize({100, 100});
        m_clock.advance(1s);
        // The view itself is still visible. It rests only because the cover lies over all of it.
        QCOMPARE(m_clock.timers(), 0);
        cover.setVisible(false);
        QTRY_COMPARE(m_clock.timers(), 1);
        m_clock.advance(10s);
        // It goes on by itself, and with one timer, however long it waits.
        QCOMPARE(m_clock.timers(), 1);
    }

    void standsStillBehindACover()
    {
        Pictures pictures(m_web, m_clock, m_folder.path());
        QQuickWindow window;
        window.resize(100, 100);
        window.show();
        QVERIFY(QTest::qWaitForWindowExposed(&window));
        QQuickItem chat(window.contentItem());
        QQuickItem row(&chat);
        row.setSize({50, 50});
        // Comes after the chat in the same parent, so it is drawn above it. In the gift, "above"
        // in turn lies over the cover.
        QQuickItem gift(window.contentItem());
        Cover cover(&gift);
        cover.setSize({100, 40});
        QQuickItem above(&gift);
        above.setSize({50, 50});

        // The flow passes seen() at once for an item that can be seen. Otherwise it is still
        // waiting when the function returns, and hasCome stays false.
        const auto isSeen = [](QQuickItem &item) {
            bool hasCome = false;
            Scope flow;
            flow.run([&]() -> Task<> {
                co_await seen(&item);
                hasCome = true;
            });
            return hasCome;
        };
        // The cover is 40 high and the row 50, so a strip of 10 still shows. One of 100 hides it
        // all.
        QVERIFY(isSeen(row));
        cover.setHeight(100);
        QVERIFY(!isSeen(row));
        QVERIFY(isSeen(above));
        // Now the chat is drawn above the gift, cover and all.
        chat.setZ(1);
        QVERIFY(isSeen(row));
        chat.setZ(0);
        // The cover is hidden along with its parent, and then covers nothing.
        gift.setVisible(false);
        QVERIFY(isSeen(row));
    }
};

QTEST_MAIN(MovingPicturesTest)
#include "test_moving_pictures.moc"
