/*
 * Pictures are followed here from their address to the pixels on the screen, with a web that
 * answers only when told to and a clock that the test moves. A load runs as a task in a Scope and,
 * if it needs the web, stays in Web::send until answer() is called, so a test decides what happens
 * between request and reply. What Pictures keeps on disk lies in one folder, which init() removes
 * before each test. Other tests decode bytes directly with PictureFile, draw a Picture in a real
 * window, or check the plain functions for emoji and avatars.
 */
#include "support/ManualClock.h"
#include "support/Platform.h"
#include "support/Wait.h"
#include "ui/Avatars.h"
#include "ui/Emoji.h"
#include "ui/Picture.h"
#include "ui/PictureFile.h"

#include <QBuffer>
#include <QColorSpace>
#include <QImageWriter>
#include <QQuickWindow>
#include <QTemporaryDir>
#include <QTest>

using namespace std::chrono_literals;

namespace {

QByteArray png(const QSize &size, QColor color = Qt::red)
{
    QImage image(size, QImage::Format_RGB32);
    image.fill(color);
    QBuffer buffer;
    image.save(&buffer, "PNG");
    return buffer.data();
}

// Answers when the test says so.
class Web : public WholeReplies
{
public:
    // Notes the address, queues a place for the reply and waits. The queue holds a copy of the
    // Eventual that is awaited here, so this relies on copies sharing one outcome.
    Task<HttpReply> send(HttpRequest request) override
    {
        asked << request.address.toString();
        const Eventual<HttpReply> reply;
        replies << reply;
        // Lives as long as the coroutine does. The number therefore falls both when the reply
        // comes and when the task is ended while it waits, which is how a test sees that a request
        // was dropped.
        const Count count(waiting);
        co_return co_await reply;
    }

    // Answers the oldest request that waits. There must be one, so tests first make sure that a
    // request was sent.
    void answer(int status, const QByteArray &body = {}) { replies.takeFirst().set({.status = status, .body = body}); }

    QStringList asked;
    QList<Eventual<HttpReply>> replies;
    int waiting = 0;

private:
    struct Count {
        explicit Count(int &number) : number(number) { ++number; }
        ~Count() { --number; }
        int &number;
    };
};

} // namespace

class PicturesTest : public QObject
{
    Q_OBJECT

    QTemporaryDir m_folder;
    ManualClock m_clock;
    Web m_web;

    static PictureWish avatar(const QString &address) { return {.address = address, .size = {48, 48}}; }

private Q_SLOTS:
    // Removes the folder itself too, so a test that writes there before it makes a Pictures has to
    // create it again. The clock isn't set back and goes on from test to test.
    void init()
    {
        QDir(m_folder.path()).removeRecursively();
        m_web.asked.clear();
        m_web.replies.clear();
    }

    void fetchesOnceForAll()
    {
        Pictures pictures(m_web, m_clock, m_folder.path());
        QList<QImage> seen;
        Scope rows;
        for (int row = 0; row < 3; ++row)
            rows.run([&]() -> Task<> { seen << co_await pictures.load(avatar("https://x.test/a.png")); });
        // Compared without waiting: the three tasks have started within run(), and the later two
        // have joined the request of the first.
        QCOMPARE(m_web.asked.size(), 1);
        m_web.answer(200, png({96, 96}));
        QTRY_COMPARE(seen.size(), 3);
        QCOMPARE(seen.last().size(), QSize(48, 48));
        QVERIFY(!pictures.atHand(avatar("https://x.test/a.png")).isNull());
    }

    void endsTheRequestWhenNobodyWaits()
    {
        Pictures pictures(m_web, m_clock, m_folder.path());
        Scope first;
        Scope second;
        for (Scope *row : {&first, &second})
            row->run([&]() -> Task<> { co_await pictures.load(avatar("https://x.test/a.png")); });
        first.end();
        // The request belongs to both rows. It goes on as long as one of them waits, and ends with
        // the second.
        QCOMPARE(m_web.waiting, 1);
        second.end();
        QCOMPARE(m_web.waiting, 0);
    }

    void triesAgainAfterLongerAndLongerWaits()
    {
        Pictures pictures(m_web, m_clock, m_folder.path());
        // Empty means that the load hasn't ended, while a null image means that it has given up.
        std::optional<QImage> seen;
        Scope row;
        // The 4 counts the further tries, so there are five requests at most, with four waits
        // between them.
        row.run([&]() -> Task<> { seen = co_await pictures.load(avatar("https://x.test/a.png"), 4); });
        int asked = 1;
        for (const auto wait : {250ms, 500ms, 1000ms, 2000ms}) {
            m_web.answer(500);
            // One millisecond before the wait is over nothing may have been asked. After the first
            // failure that is at 249 ms, and the second request comes at 250.
            m_clock.advance(wait - 1ms);
            QCOMPARE(m_web.asked.size(), asked);
            m_clock.advance(1ms);
            QCOMPARE(m_web.asked.size(), ++asked);
        }
        QVERIFY(!seen);
        m_web.answer(500);
        QVERIFY(seen && seen->isNull());
    }

    void opensNothingButTheWeb()
    {
        // A real picture that could be read lies in the folder. If its address gives nothing, it
        // was refused and not just missing.
        QFile secret(m_folder.filePath("secret.png"));
        QDir().mkpath(m_folder.path());
        QVERIFY(secret.open(QFile::WriteOnly));
        secret.write(png({9, 9}));
        secret.close();
        Pictures pictures(m_web, m_clock, m_folder.path());
        // The file is named once as an address and once as a bare path. The last two are an
        // address without a host and an empty one.
        for (const QString &address : {"file://" + secret.fileName(), secret.fileName(), QString("ftp://x.test/a.png"),
                                       QString("qrc:/a.png"), QString("https:///a.png"), QString()})
            QVERIFY2(wait(pictures.load(avatar(address))).isNull(), qPrintable(address));
        QVERIFY(m_web.asked.isEmpty());
    }

    void keepsPicturesOnDiskWithoutTheirAddress()
    {
        const auto wish = avatar("https://x.test/a.png?token=secret");
        const auto load = [&](const QByteArray &body) {
            // A new Pictures for each load has nothing in memory, so what comes without a request
            // can only come from the disk.
            Pictures pictures(m_web, m_clock, m_folder.path());
            QImage seen;
            Scope row;
            bool done = false;
            row.run([&]() -> Task<> {
                seen = co_await pictures.load(wish);
                done = true;
            });
            // Either the picture came from the disk and it is done, or a request waits. Only then
            // is there something to answer.
            if (comes([&] { return done || !m_web.replies.isEmpty(); }) && !done)
                m_web.answer(body.isEmpty() ? 503 : 200, body);
            const bool isShown = comes([&] { return done; }) && !seen.isNull();
            return isShown ? seen.pixelColor(9, 9) : QColor();
        };
        QCOMPARE(load(png({60, 60}, Qt::red)), QColor(Qt::red));
        // The blue picture is never sent: the red one is still on disk, and the next line sees
        // that there was no second request.
        QCOMPARE(load(png({60, 60}, Qt::blue)), QColor(Qt::red));
        QCOMPARE(m_web.asked.size(), 1);
        // The address carries the word secret, which may be neither in the name of a stored file
        // nor in its content.
        for (const QFileInfo &file : QDir(m_folder.path()).entryInfoList(QDir::Files)) {
            QVERIFY(!file.fileName().contains("secret"));
            QFile content(file.filePath());
            QVERIFY(content.open(QFile::ReadOnly) && !content.readAll().contains("secret"));
        }

        m_clock.advance(24h * 8); // the stored picture is now so old that it is fetched again, unless that fails
        QCOMPARE(load({}), QColor(Qt::red));
        // The failed try before has not made the old picture count as new, so this load asks again
        // and gets the blue one.
        QCOMPARE(load(png({60, 60}, Qt::blue)), QColor(Qt::blue));
    }

    // Rows of lists are reused, and must not show the picture of the row before.
    void showsNothingOfThePictureBefore()
    {
        Pictures pictures(m_web, m_clock, m_folder.path());
        QQuickWindow window;
        window.resize(48, 48);
        Picture row;
        row.setParentItem(window.contentItem());
        row.setSize({48, 48});
        window.show();
        const auto shown = [&] { return window.grabWindow().pixelColor(24, 24); };
        for (const QColor color : {Qt::red, Qt::blue}) {
            row.setAddress("https://x.test/" + color.name());
            // White is the background of the window. It has to show in the first frame after the
            // change, with no waiting, since a single frame of the old picture would already be
            // wrong.
            QCOMPARE(shown(), QColor(Qt::white));
            // The answer before has emptied the list, so one entry is the request for this colour.
            QTRY_COMPARE(m_web.replies.size(), 1);
            m_web.answer(200, png({48, 48}, color));
            QTRY_COMPARE(shown(), color);
        }
    }

    void cutsToTheMiddleOrFitsIn()
    {
        // The middle third is blue. To cover 48 x 48 the picture becomes 144 x 48, of which the
        // middle 48 columns are just that third, so both edges of the cut are blue. To fit in, it
        // shrinks to 48 x 16.
        QImage wide(300, 100, QImage::Format_RGB32);
        wide.fill(Qt::red);
        for (int x = 100; x < 200; ++x)
            for (int y = 0; y < 100; ++y)
                wide.setPixelColor(x, y, Qt::blue);
        QBuffer buffer;
        wide.save(&buffer, "PNG");
        Pictures pictures(m_web, m_clock, m_folder.path());
        const auto show = [&](PictureWish wish) {
            QImage seen;
            Scope row;
            row.run([&]() -> Task<> { seen = co_await pictures.load(wish); });
            // The later wishes have the same address, so they may find the file already there and
            // ask nothing.
            if (!m_web.replies.isEmpty())
                m_web.answer(200, buffer.data());
            return comes([&] { return !seen.isNull(); }) ? seen : QImage();
        };
        PictureWish wish = avatar("https://x.test/wide.png");
        const QImage cut = show(wish);
        QCOMPARE(cut.pixelColor(3, 24), QColor(Qt::blue));
        QCOMPARE(cut.pixelColor(45, 24), QColor(Qt::blue));
        wish.cover = false;
        QCOMPARE(show(wish).size(), QSize(48, 16));
        wish.cover = true;
        // Half of 48, which makes a circle and leaves the corners clear.
        wish.radius = 24;
        QCOMPARE(show(wish).pixelColor(0, 0).alpha(), 0);
    }

    void showsStripsWithoutMakingThemLarge()
    {
        Pictures pictures(m_web, m_clock, m_folder.path());
        // Scaled up to cover 512 x 512 and cut only then, a strip of 1 x 30,000 would first become
        // 512 x 15,360,000. The part to be shown has to be chosen before the scaling.
        for (const QSize &strip : {QSize(1, 30'000), QSize(30'000, 1)}) {
            std::optional<QImage> seen;
            Scope row;
            // The width in the address keeps the second strip from being taken for the first.
            const PictureWish wish{.address = QString("https://x.test/%1").arg(strip.width()), .size = {512, 512}};
            row.run([&]() -> Task<> { seen = co_await pictures.load(wish); });
            m_web.answer(200, png(strip));
            QTRY_VERIFY(seen);
            QCOMPARE(seen->size(), QSize(512, 512));
        }
    }

    // Files that name other files, and one of a kilobyte that would fill the memory.
    void refusesWhatCouldHarm()
    {
        // One bit for each pixel and all of them alike, so it packs very small. Unpacked to four
        // bytes a pixel it would take 324 MB.
        QImage vast(9000, 9000, QImage::Format_Mono);
        vast.fill(0);
        QBuffer small;
        vast.save(&small, "PNG");
        QVERIFY(small.size() < 20'000);
        Pictures pictures(m_web, m_clock, m_folder.path());
        for (const QByteArray &file :
             {QByteArray("<svg xmlns='http://www.w3.org/2000/svg' width='9' height='9'/>"), small.data()}) {
            std::optional<QImage> seen;
            Scope row;
            // Both files come from the same address. The second turn needs a new request to
            // answer, so the refused file before it may not have been kept.
            row.run([&]() -> Task<> { seen = co_await pictures.load(avatar("https://x.test/a")); });
            m_web.answer(200, file);
            QTRY_VERIFY(seen);
            QVERIFY(seen->isNull());
        }
    }

    // Texts in a picture's file can unfold from a few kilobytes to gigabytes.
    void readsNoTextsOfPictures()
    {
        QImage image(9, 9, QImage::Format_RGB32);
        image.fill(Qt::red);
        image.setText("Comment", QString(1000, 'x'));
        image.setColorSpace(QColorSpace::AdobeRgb);
        QBuffer file;
        image.save(&file, "PNG");
        // Makes sure that the packed text and the colour profile are really in the file. Otherwise
        // the test would pass with nothing to skip.
        QVERIFY(file.data().contains("zTXt") && file.data().contains("iCCP"));
        const QImage seen = PictureFile(file.data(), {.size = {9, 9}}).next();
        QCOMPARE(seen.pixelColor(4, 4), QColor(Qt::red));
        QVERIFY(seen.textKeys().isEmpty());
    }

    void countsTheScansOfAPicture()
    {
        QImage image(64, 64, QImage::Format_RGB32);
        image.fill(Qt::red);
        QBuffer file;
        QImageWriter writer(&file, "JPEG");
        // A progressive JPEG holds several scans, each of which goes over the picture again. Many
        // small ones make a short file that takes long to decode, so their number has to be
        // limited.
        writer.setProgressiveScanWrite(true);
        QVERIFY(writer.write(image));
        const QByteArray jpeg = file.data();
        const qsizetype last = jpeg.lastIndexOf("\xFF\xDA");
        // The last scan, from its mark up to the two bytes that end the file. Copies of it are put
        // in before the original, so the file keeps its form.
        const QByteArray scan = jpeg.sliced(last, jpeg.size() - 2 - last);
        const auto isShown = [&](const QByteArray &more) {
            return !PictureFile(QByteArray(jpeg).insert(last, more), {.size = {9, 9}}).next().isNull();
        };
        QVERIFY(isShown({}));
        QVERIFY(!isShown(scan.repeated(100)));
        // Most marks are followed by their length, but this one isn't. Who reads a length there skips the next scan.
        QVERIFY(isShown("\xFF\x01" + scan));
        QVERIFY(!isShown("\xFF\x01" + scan.repeated(100)));
    }

    void keepsNothingForTheNextUser()
    {
        Pictures pictures(m_web, m_clock, m_folder.path());
        // The folder was removed by init(), so these are the rights with which Pictures has made
        // it: neither the group nor others may read it.
        QCOMPARE(QFile::permissions(m_folder.path()) & (QFile::ReadGroup | QFile::ReadOther), QFile::Permissions());
        Scope row;
        row.run([&]() -> Task<> { co_await pictures.load(avatar("https://x.test/a")); });
        m_web.answer(200, png({60, 60}));
        QTRY_VERIFY(!pictures.atHand(avatar("https://x.test/a")).isNull());
        // The file may be written after the picture is at hand. Waiting for it makes sure that
        // forgetAll() has something to delete.
        QTRY_COMPARE(QDir(m_folder.path()).entryList(QDir::Files).size(), 1);
        pictures.forgetAll();
        // The memory is empty at once, while the files may take a moment.
        QVERIFY(pictures.atHand(avatar("https://x.test/a")).isNull());
        QTRY_VERIFY(QDir(m_folder.path()).isEmpty());
    }

    void decodesInTheSizeShown()
    {
        // Size times pixel ratio, within limits: 15 is raised to 48, 80 stays, and 800 is cut to
        // 512. In the fourth case 800 x 200 shrinks as a whole to 400 x 100, so the proportions
        // stay. No size gives an invalid one.
        QCOMPARE(Picture::decodeSize({10, 10}, 1.5, 512), QSize(48, 48));
        QCOMPARE(Picture::decodeSize({40, 40}, 2, 512), QSize(80, 80));
        QCOMPARE(Picture::decodeSize({400, 400}, 2, 512), QSize(512, 512));
        QCOMPARE(Picture::decodeSize({400, 100}, 2, 400), QSize(400, 100));
        QCOMPARE(Picture::decodeSize({0, 0}, 2, 400), QSize());
    }

    void movesWhileItCanBeSeen()
    {
        // A red and a blue point, a tenth of a second each.
        const QByteArray moving = QByteArray::fromHex("47494638396101000100800000"
                                                      "ff00000000ff"
                                                      "21f904000a000000"
                                                      "2c000000000100010000"
                                                      "0202440100"
                                                      "21f904000a000000"
                                                      "2c000000000100010000"
                                                      "02024c0100"
                                                      "3b");
        PictureFile file(moving, avatar({}));
        QCOMPARE(file.count(), 2);
        // After the last frame comes the first again.
        for (const QColor color : {Qt::red, Qt::blue, Qt::red})
            QCOMPARE(file.next().pixelColor(0, 0), color);
        QCOMPARE(file.delay(), 100ms);
        QCOMPARE(PictureFile(png({9, 9}), avatar({})).count(), 1);

        Pictures pictures(m_web, m_clock, m_folder.path());
        QQuickWindow window;
        window.resize(100, 100);
        window.show();
        QVERIFY(QTest::qWaitForWindowExposed(&window));
        Picture picture(window.contentItem());
        picture.setSize({50, 50});
        picture.setProperty("moves", true);
        picture.setAddress("https://x.test/moving.gif");
        QTRY_VERIFY(!m_web.replies.isEmpty());
        m_web.answer(200, moving);
        QTRY_COMPARE(m_clock.timers(), 1); // until the next frame
        // The window is only 100 high, so the picture is now out of sight. The frame that is under
        // way may end, but no timer may follow it.
        picture.setY(200);
        m_clock.advance(133ms); // a frame of 100 ms lasts until the next slow step of ui/Beat.h
        QTest::qWait(0);
        QCOMPARE(m_clock.timers(), 0);
        picture.setY(0);
        QTRY_COMPARE(m_clock.timers(), 1);
    }

    void knowsWhichEmojiItCanDraw()
    {
        QVERIFY(canDrawEmoji("😀") && canDrawEmoji("❤️"));
        QVERIFY(!canDrawEmoji("😀😀") && !canDrawEmoji(QString::fromUcs4(U"\U0001FAFF")));
        // Something opaque in the middle shows that it was painted at all.
        QVERIFY(drawEmoji("😀", {32, 32}).pixelColor(16, 16).alpha() == 255);
    }

    void readsAvatarTexts_data()
    {
        QTest::addColumn<QString>("source");
        QTest::addColumn<int>("number");
        QTest::addColumn<QColor>("color");
        // A text without a number counts as 1. Numbers that fit nothing, such as 0 and -9, are
        // passed on as they are, and still get a colour.
        QTest::newRow("letter and number") << "a7" << 7 << QColor("#FFC107");
        QTest::newRow("number") << "10" << 10 << QColor("#2196F3");
        QTest::newRow("empty") << "" << 1 << QColor("#2196F3");
        QTest::newRow("nonsense") << "x" << 1 << QColor("#2196F3");
        QTest::newRow("none of that number") << "a0" << 0 << QColor("#F44336");
        QTest::newRow("below zero") << "-9" << -9 << QColor("#F44336");
    }
    void readsAvatarTexts()
    {
        QFETCH(QString, source);
        QTEST(Avatars::number(source), "number");
        QTEST(Avatars::color(Avatars::number(source)), "color");
    }

    void takesNoFileThatSomebodyNames()
    {
        QVERIFY(Avatars::isPicture("a12") && Avatars::isPicture("https://a.example/x.png"));
        // A source may end up as a path, so anything that could lead to a file of the user's or to
        // another computer is refused.
        for (const char *source : {"file:///etc/passwd", "//server/share/a.png", "avatar_1.png", "../a", ""})
            QVERIFY2(!Avatars::isPicture(source), source);
        QCOMPARE(Avatars::nameBackground("r12.png"), 12);
        // The whole name has to fit. A good name with a path before or behind it is refused, and
        // so are the numbers 0 and 101.
        for (const char *file : {"../r12.png", "r12.png/../../x", "r0.png", "r101.png", "x.png", ""})
            QVERIFY2(!Avatars::nameBackground(file), file);
    }

    void takesTheFirstLetterWhole()
    {
        // A letter here is what the reader sees as one: the flag is made of two code points, which
        // may not be torn apart. Spaces before it are skipped, and a blank name gives a question
        // mark.
        QCOMPARE(Avatars::nameInitial(" سارة"), "س");
        QCOMPARE(Avatars::nameInitial("😀x"), "😀");
        QCOMPARE(Avatars::nameInitial("🇸🇦 سعد"), "🇸🇦");
        QCOMPARE(Avatars::nameInitial("adam"), "A");
        QCOMPARE(Avatars::nameInitial("  "), "?");
    }
};

QTEST_MAIN(PicturesTest)
#include "test_pictures.moc"
