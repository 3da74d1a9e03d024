// A member whose program sends spoilt files, or far too much of anything. Afterwards others' pictures still appear and
// the window answers. Without its limit, each row would keep the program busy for longer than the test waits, or take
// more memory than a test may.
#include "WalkFixture.h"
#include "base/Background.h"
#include "platform/MediaSound.h"
#include "platform/media/SoundFiles.h"
#include "support/Items.h"
#include "support/Memory.h"
#include "ui/Picture.h"

#include <QBuffer>
#include <QImageWriter>
#include <QTest>
#include <QtEndian>

using namespace std::chrono_literals;

namespace {

const QString sara = "user_4_77", troublemaker = "user_5_77";

// Files

QImage red(const QSize &size)
{
    QImage image(size, QImage::Format_RGB32);
    image.fill(Qt::red);
    return image;
}

// Each of its texts has a few kilobytes, and eight megabytes once it is unfolded.
QByteArray pictureWithTexts(const QString &letter, const char *kind)
{
    QImage image = red({9, 9});
    image.setText("Comment", letter.repeated(7'900'000 / letter.toUtf8().size()));
    QBuffer file;
    image.save(&file, "PNG");
    QByteArray png = file.data();
    const qsizetype start = png.indexOf(kind) - 4;
    const QByteArray text = png.sliced(start, qFromBigEndian<quint32>(png.constData() + start) + 12);
    return png.insert(start, text.repeated(80));
}

// A decoder would have to go through the whole picture 10,000 times.
QByteArray pictureWithScans()
{
    QBuffer file;
    QImageWriter writer(&file, "JPEG");
    writer.setProgressiveScanWrite(true);
    writer.write(red({3500, 3500}));
    QByteArray jpeg = file.data();
    const qsizetype last = jpeg.lastIndexOf("\xFF\xDA");
    return jpeg.insert(last, jpeg.sliced(last, jpeg.size() - 2 - last).repeated(10'000));
}

// A Lottie file that shows this many pictures in each of its frames
QByteArray sticker(int count, const QSize &size)
{
    QBuffer png;
    red(size).save(&png, "PNG");
    const QString data = "data:image/png;base64," + QString::fromLatin1(png.data().toBase64());
    const auto fixed = [](const QJsonValue &value) { return QJsonObject{{"a", 0}, {"k", value}}; };
    const QJsonObject place{{"o", fixed(100)},
                            {"r", fixed(0)},
                            {"p", fixed(QJsonArray{0, 0, 0})},
                            {"a", fixed(QJsonArray{0, 0, 0})},
                            {"s", fixed(QJsonArray{100, 100, 100})}};
    QJsonArray assets, layers;
    for (int i = 0; i < count; ++i) {
        const QString id = QString::number(i);
        assets << QJsonObject{{"id", id}, {"w", size.width()}, {"h", size.height()}, {"u", ""}, {"p", data}, {"e", 1}};
        layers << QJsonObject{{"ty", 2}, {"ip", 0}, {"op", 60}, {"st", 0}, {"ks", place}, {"refId", id}};
    }
    return encodeJson(QJsonObject{{"v", "5.5.7"},
                                  {"fr", 30},
                                  {"ip", 0},
                                  {"op", 60},
                                  {"w", size.width()},
                                  {"h", size.height()},
                                  {"assets", assets},
                                  {"layers", layers}});
}

// A note of a second that claims to hold 85 million sounds of one byte, in each of its tracks
QByteArray lyingNote(int tracks)
{
    QByteArray note = soundfiles::writeSpeech(std::vector<qint16>(MediaSound::sampleRate, 1000), 51'200);
    const auto write = [&](qsizetype place, quint32 number) { qToBigEndian(number, note.data() + place); };
    write(note.indexOf("stsz") + 8, 1);
    write(note.indexOf("stsz") + 12, 85'000'000);
    write(note.indexOf("stsc") + 16, 85'000'000);
    const qsizetype movie = note.indexOf("moov") - 4, track = note.indexOf("trak") - 4;
    const QByteArray copy = note.sliced(track, qFromBigEndian<quint32>(note.constData() + track));
    write(movie, qFromBigEndian<quint32>(note.constData() + movie) + quint32(copy.size() * (tracks - 1)));
    return note.insert(track, copy.repeated(tracks - 1));
}

// The room as Layla sees it
struct Room {
    Room(DevService &service, Walk &walk) : service(service), walk(walk) {}

    ScriptedMediaRoom &media() const { return *walk.mediaRooms.last(); }

    void send(const QString &sender, QJsonObject message, const QString &topic = "chat")
    {
        message["messageId"] = ++latest;
        media().receive(message, topic, sender);
    }

    void show(const QString &sender, const QString &address, bool isSticker = false)
    {
        send(sender, {{"type", "chat"}, {"text", ""}, {"imageUrl", address}, {"isSticker", isSticker}});
    }
    QString keep(const QByteArray &file) const // stores the file on the service, and returns its address
    {
        return service.control("POST", "photos", {{"bytes", QString::fromLatin1(file.toBase64())}})["address"]
            .toString();
    }
    // Sends the file several times, as the program reads several pictures at once.
    void showSpoilt(const QByteArray &file, bool isSticker = false)
    {
        for (int i = 0; i < 4; ++i)
            show(troublemaker, keep(file), isSticker);
    }

    // Does something many times. The window has to answer each time.
    static void repeat(int count, const std::function<void(int)> &act)
    {
        const Deadline limit;
        for (int i = 0; i < count; ++i) {
            act(i);
            QCoreApplication::processEvents();
            if (limit.hasExpired())
                throw std::runtime_error("the window stands still");
        }
    }

    DevService &service;
    Walk &walk;
    qint64 latest = 1000;
};

using Deed = std::function<void(Room &)>;

} // namespace

class TroublemakerTest : public WalkFixture
{
    Q_OBJECT

private Q_SLOTS:
    void holdsUpNobody_data()
    {
        QTest::addColumn<Deed>("deed");
        const auto row = [](const char *name, const Deed &deed) { QTest::newRow(name) << deed; };
        row("a PNG with texts", [](Room &room) { room.showSpoilt(pictureWithTexts("x", "zTXt")); });
        row("a PNG with Arabic texts", [](Room &room) { room.showSpoilt(pictureWithTexts("س", "iTXt")); });
        row("a JPEG with 10,000 scans", [](Room &room) { room.showSpoilt(pictureWithScans()); });
        row("a sticker of large pictures", [](Room &room) { room.showSpoilt(sticker(5, {3400, 3400}), true); });
        for (const int tracks : {1, 2}) {
            QTest::addRow("a lying voice note with %d tracks", tracks) << Deed([tracks](Room &room) {
                const QString note = QString::fromLatin1(lyingNote(tracks).toBase64());
                room.send(troublemaker,
                          {{"type", "voice"}, {"audioData", note}, {"durationMs", 1000}, {"private", false}});
                room.walk.click(room.walk.text("msg.voice.play"));
                room.walk.waitUntil([&] { return !room.walk.audioPlayers.made.isEmpty(); }, "the note");
            });
        }
        row("reactions", [](Room &room) {
            room.send(sara, {{"type", "chat"}, {"text", "Hello"}});
            room.repeat(100'000, [&, message = room.latest](int i) {
                room.media().receive({{"type", "reaction"}, {"messageId", message}, {"emoji", i % 2 ? "👍" : "😂"}},
                                     "chat", troublemaker);
            });
        });
        row("announcements", [](Room &room) {
            room.repeat(50'000, [&](int i) {
                room.send(troublemaker,
                          {{"type", "public_message"}, {"text", QString::number(i)}, {"sendAsChat", true}},
                          "floor_control");
            });
            for (int taken = 0; taken < 3; ++taken) {
                room.walk.click(room.walk.text("public_msg.is_here"));
                room.walk.click(room.walk.text("common.close"));
                room.walk.seeNoMore(room.walk.text("public_msg.title"));
            }
            room.walk.click(room.walk.text("chat.input.hint"));
        });
        row("a poll with 3,500 options", [](Room &room) {
            QJsonArray options;
            for (int i = 0; i < 3500; ++i)
                options << QString::number(i);
            const QJsonObject poll{{"id", "a"}, {"question", "Tea?"}, {"options", options}, {"durationSeconds", 1000}};
            room.send(troublemaker, {{"type", "poll_create"}, {"poll", poll}}, "floor_control");
            room.repeat(900, [&](int) { room.walk.clock.advance(1s); });
        });
        row("names", [](Room &room) {
            room.media().addParticipant({.identity = "user_6_77", .name = QString(QChar(0x3164))});
            room.media().addParticipant({.identity = "user_7_77", .name = "Z" + QString(60, QChar(0x0301))});
            room.walk.see("Z" + QString(4, QChar(0x0301)));
            room.walk.see(room.walk.text("error.participant_fallback")); // as he is called in the chat
            room.walk.save("names");
        });
        row("an answer without end", [](Room &room) {
            room.service.control("POST", "assistant", {{"way", "endless"}});
            Walk &walk = room.walk;
            walk.click(walk.text("room.tooltip.private_chats"));
            walk.click(walk.text("room.drawer.ai_short"));
            walk.see(walk.text("ai.message_hint"));
            walk.type("Hello");
            walk.press(Qt::Key_Return);
            walk.seeInTime("❌ " + walk.text("ai.answer_too_long"));
            walk.press(Qt::Key_Left, Qt::AltModifier);
            walk.see(walk.text("chat.input.hint"));
        });
    }
    void holdsUpNobody()
    {
        QFETCH(Deed, deed);
        Walk walk(m_service);
        walk.makeAudioPlayer = [&](const QByteArray &file) { return readNote(walk, file); };
        walk.startSignedIn();
        walk.enterRoom();
        Room room(m_service, walk);
        const QJsonObject registered{{"is_registered", true}, {"RT", "R"}}; // others may not send pictures
        const auto add = [&](const QString &identity, const QString &name, int role) {
            room.media().addParticipant({.identity = identity, .name = name, .metadata = metadataOf(role, registered)});
        };
        add(sara, "Sara", roles::member);
        add(troublemaker, "Omar", roles::admin);
        const qint64 before = mostMemory();
        deed(room);
        walk.clock.advance(5s); // what opens by itself has opened

        const QString photo = m_service.origin() + "/room-images/1.png", moving = room.keep(sticker(1, {99, 99}));
        room.show(sara, photo);
        room.show(sara, moving, true);
        for (const QString &address : {photo, moving})
            walk.waitUntil([&] { return isShown(walk, address); }, address);
        walk.save("after");
        walk.type("I write");
        walk.see("I write");
        QVERIFY2(mostMemory() - before < 500, qPrintable(QString::number(mostMemory() - before)));
    }

private:
    // Reads the note as the program does, but plays nothing.
    static Task<std::unique_ptr<AudioPlayer>> readNote(Walk &walk, QByteArray file)
    {
        const auto read = [file] { return soundfiles::readNote(file); };
        try {
            co_await inBackground(*QThreadPool::globalInstance(), read);
        } catch (const FailureError &) {
        }
        co_return co_await walk.audioPlayers.factory()(file);
    }

    static bool isShown(const Walk &walk, const QString &address)
    {
        QQuickItem *window = walk.find(walk.text("chat.input.hint"))->window()->contentItem();
        return findItem(window, [&](QQuickItem *item) {
            return item->property("address") == address && item->inherits("Picture") &&
                   item->property("status").toInt() == Picture::Ready;
        });
    }
};

QTEST_MAIN(TroublemakerTest)
#include "test_troublemaker.moc"
