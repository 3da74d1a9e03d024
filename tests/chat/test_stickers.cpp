/*
 * Pastes, sends, saves and deletes stickers in a scripted chat, and checks what was sent, what was
 * asked of the service and what the user was told. StickerWorld supplies the replies, which a test
 * may replace before the call that needs them. Two things steer the timing: an Eventual given to
 * the scripted connection holds replies back until it is set, and the clock moves only when a test
 * advances it. What a pasted picture turns into is also checked without a chat, by handing
 * pictures straight to prepareStickerImage.
 */
#include "ChatWorld.h"
#include "base/Assets.h"
#include "chat/StickerFile.h"
#include "support/Places.h"
#include "support/Wait.h"

#include <QBuffer>
#include <QClipboard>
#include <QGuiApplication>
#include <QImageReader>
#include <QMimeData>
#include <QTemporaryDir>

using namespace std::chrono_literals;

namespace {

// Differs from the addresses in the scripted list, so a message that carries it shows that the
// uploaded picture was sent.
const QString newSticker = "https://tavu.example/s/1.png";

// Returns an encoded file, not pixels. The kind has to be named, since a buffer has no file name
// from which Qt could tell the format.
QByteArray picture(const QSize &size, const char *kind = "PNG")
{
    QImage image(size, QImage::Format_RGB32);
    image.fill(Qt::red);
    QBuffer buffer;
    image.save(&buffer, kind);
    return buffer.data();
}

// A chat whose user may have stickers by default; an empty grant makes him a guest who may not.
struct StickerWorld : ChatWorld {
    explicit StickerWorld(const QJsonObject &grant = registered) : ChatWorld(grant)
    {
        world.replies["upload_sticker"] = {{"success", true}, {"url", newSticker}};
        world.replies["get_my_stickers"] = {{"success", true},
                                            {"stickers", QJsonArray{"https://a.test/1", "https://a.test/2"}}};
    }

    // The clipboard takes ownership of the copied data, so nothing is deleted here. The upload
    // needn't have begun when this returns, which is why the tests wait for its call with
    // QTRY_COMPARE.
    void paste()
    {
        auto *copied = new QMimeData;
        copied->setData("image/png", picture({300, 200}));
        QGuiApplication::clipboard()->setMimeData(copied);
        stickers().paste();
    }

    Stickers &stickers() { return *chat.stickers(); }
    // The cast isn't checked: it holds only as long as the model behind the list really is a
    // QStringListModel.
    QStringList list() { return static_cast<QStringListModel *>(stickers().list())->stringList(); }
    int asked(const QString &call) const { return int(world.calls.count(call)); }
};

} // namespace

class StickersTest : public QObject
{
    Q_OBJECT

private Q_SLOTS:
    void initTestCase() { assets::setFolder(places::assets()); }

    // The upload begins in Ali's conversation and ends when Alina's is open. The recipient has to
    // be the one from the moment of pasting, not the one open when the address arrives.
    void whatIsPastedInOneConversationReachesNobodyElse()
    {
        StickerWorld chat;
        chat.sayPrivately(ali, "hello");
        chat.conversations().openPrivateChat(ali);
        Eventual<> arrival;
        chat.world.http.arrival = arrival; // the service is slow
        chat.paste();
        QTRY_COMPARE(chat.asked("upload_sticker"), 1);
        QVERIFY(chat.stickers().isUploading());
        chat.conversations().closePrivateChat();
        chat.conversations().openPrivateChat(alina);
        arrival.set();

        const QList<QJsonObject> sent = chat.world.sent("chat");
        QCOMPARE(sent.size(), 1);
        QCOMPARE(sent[0]["to"], ali);
        QCOMPARE(sent[0]["imageUrl"], newSticker);
        QCOMPARE(sent[0]["isSticker"], true);
        // The field "to" above is part of the message; this is the list of those it was actually
        // handed to.
        QCOMPARE(chat.world.media().sent.last().to, QStringList{ali});
        QVERIFY(!chat.stickers().isUploading());
    }

    // File managers copy a file's address, and its path as a text beside it.
    void takesAPicturesFile()
    {
        // The clipboard gets only the address of a file, so the folder has to outlive the calls
        // that read it.
        QTemporaryDir folder;
        // The file is closed when the lambda returns, so its content is completely written before
        // anything takes it from the clipboard.
        const auto copy = [&](const QString &name, const QByteArray &content) {
            QFile file(folder.filePath(name));
            if (!file.open(QFile::WriteOnly) || file.write(content) < 0)
                qFatal("%s", qUtf8Printable(file.errorString()));
            auto *copied = new QMimeData;
            copied->setUrls({QUrl::fromLocalFile(file.fileName())});
            copied->setText(file.fileName());
            QGuiApplication::clipboard()->setMimeData(copied);
        };
        // Name and content disagree on purpose. A picture without a suffix is recognised as a PNG,
        // and a text named .png isn't taken for a picture, so the content decides.
        copy("photo", picture({300, 200}));
        QCOMPARE(CopiedPicture::take().type, "image/png");
        copy("notes.png", "no picture at all");
        QVERIFY(CopiedPicture::take().isNone());
        // False is a definite no. The test below expects nullopt instead, where the clipboard's
        // owner gave no answer.
        QCOMPARE(CopiedPicture::isAmong(CopiedPicture::kindsAtHand()), false);
    }

    // Each question to it takes five seconds, in which the interface stands still.
    void asksAProgramThatHangsOnlyOnce()
    {
        // Offers kinds but yields no data for them, and counts each request. It doesn't really
        // wait, so the count stands for the time lost.
        struct Hanging : QMimeData {
            Hanging(const QStringList &kinds, int &asked) : kinds(kinds), asked(asked) {}
            QStringList formats() const override { return kinds; } // known since it was copied
            QVariant retrieveData(const QString &, QMetaType) const override
            {
                ++asked;
                return {};
            }
            const QStringList kinds;
            int &asked;
        };
        // Outlives the data on the clipboard, which refers to it; the clipboard is therefore
        // cleared before this test ends.
        int asked = 0;
        const QStringList fourKinds{"image/gif", "image/png", "image/jpeg", "application/x-qt-image"};
        QGuiApplication::clipboard()->setMimeData(new Hanging(fourKinds, asked));
        QVERIFY(CopiedPicture::take().isNone());
        // Four kinds were on offer, but after the first one without an answer the others aren't
        // tried.
        QCOMPARE(asked, 1);
        QGuiApplication::clipboard()->setMimeData(new Hanging({"text/uri-list", "text/plain"}, asked));
        QCOMPARE(CopiedPicture::isAmong(CopiedPicture::kindsAtHand()), std::nullopt); // so the field won't ask either
        // The count runs on from the first part, so only one question was added for the two kinds
        // offered now.
        QCOMPARE(asked, 2);
        QGuiApplication::clipboard()->clear();
    }

    void whoIsGoneGetsNothing()
    {
        StickerWorld chat;
        chat.sayPrivately(ali, "hello");
        chat.conversations().openPrivateChat(ali);
        Eventual<> arrival;
        chat.world.http.arrival = arrival;
        chat.paste();
        QTRY_COMPARE(chat.asked("upload_sticker"), 1);
        // Ali leaves while the upload is held back, so the sticker has an address but no recipient
        // any more. The user is told, and by name, although Ali is no longer among the
        // participants.
        chat.world.media().removeParticipant(ali);
        arrival.set();
        QVERIFY(chat.world.sent("chat").isEmpty());
        QVERIFY(chat.wasTold("chat.not_sent", {{"name", "Ali"}}));
    }

    void tellsWhyAPictureBecameNoSticker_data()
    {
        QTest::addColumn<int>("status");
        QTest::addColumn<QByteArray>("body");
        QTest::addColumn<QString>("told"); // empty when the sticker is sent
        const auto row = [](const char *name, int status, const char *body,
                            const char *told = "chat.sticker.upload_failed") {
            QTest::newRow(name) << status << QByteArray(body).replace('\'', '"') << told;
        };
        // The replies are written with ' in place of ".
        row("escaped", 200, "{'success': true, 'url': 'https:\\/\\/tavu.example\\/s\\/1.png'}", "");
        // The reason counts, not the status: the same error has to give the same text with 200 and
        // with 403.
        row("too many", 200, "{'success': false, 'error': 'limit_reached'}", "chat.sticker.limit_reached");
        row("too many, refused", 403, "{'error': 'limit_reached'}", "chat.sticker.limit_reached");
        row("a fault", 500, "{}");
        // It contains what looks like a success and an address, but it is no JSON, so searching
        // the body for them would be wrong.
        row("a page", 200, "<html>'success':true 'url':'https://a.test/x'</html>");
        // Even a reported success is refused when the address isn't one of the web.
        row("no web address", 200, "{'success': true, 'url': 'file:///etc/passwd'}");
        // A status of 0 isn't sent as a reply; the test takes it to mean that none arrives.
        row("silence", 0, "", "error.outcome_unknown");
    }

    void tellsWhyAPictureBecameNoSticker()
    {
        QFETCH(int, status);
        QFETCH(QByteArray, body);
        QFETCH(QString, told);
        StickerWorld chat;
        chat.stickers().loadMyStickers();
        // A copy of the scripted answer, because the function that replaces it calls it; calling
        // http.answer there would never end.
        const auto answer = chat.world.http.answer;
        chat.world.http.answer = [&](const HttpRequest &request) {
            const HttpReply other = answer(request);
            return request.address.path().endsWith("upload_sticker") ? HttpReply{.status = status, .body = body}
                                                                     : other;
        };
        // Nobody sets this one, so the upload stays without a reply.
        if (status == 0)
            chat.world.http.arrival = Eventual<>();
        chat.paste();
        QTRY_COMPARE(chat.asked("upload_sticker"), 1);
        // Only the upload, which is already under way, keeps waiting. Later calls, such as those
        // for the list, are answered at once.
        chat.world.http.arrival.reset();
        for (int second = 0; second < 60 && chat.stickers().isUploading(); ++second) // it looks more than once
            chat.world.clock.advance(1s);
        QTRY_VERIFY(!chat.stickers().isUploading());
        // Even after silence the picture isn't uploaded again, since the service may have stored
        // it the first time.
        QCOMPARE(chat.asked("upload_sticker"), 1);
        if (told.isEmpty())
            QCOMPARE(chat.world.sent("chat").value(0)["imageUrl"], newSticker);
        else
            QVERIFY(chat.wasTold(told) && chat.world.sent("chat").isEmpty());
    }

    // The first is stored, but its answer is lost, and the list can't be loaded. The second never arrives.
    void sendsNoEarlierStickerForALostOne()
    {
        StickerWorld chat;
        chat.stickers().loadMyStickers();
        const auto answer = chat.world.http.answer;
        chat.world.http.answer = [&](const HttpRequest &request) {
            const HttpReply other = answer(request);
            return request.address.path().endsWith("upload_sticker") ? ScriptedHttp::fail(Failure::TimedOut) : other;
        };
        // From here the program can't learn that the first picture was stored.
        chat.world.replies["get_my_stickers"] = {{"success", false}};
        chat.paste();
        QTRY_COMPARE(chat.asked("upload_sticker"), 1);
        chat.world.clock.advance(60s); // it looks more than once
        QVERIFY(!chat.stickers().isUploading());
        // Now the first sticker shows up in the list, as new to the program as the second would
        // be. Taking it for the second one would send the wrong picture.
        chat.world.replies["get_my_stickers"] = {{"success", true},
                                                 {"stickers", QJsonArray{newSticker, "https://a.test/1"}}};
        chat.world.clock.advance(2s);
        chat.paste();
        QTRY_COMPARE(chat.asked("upload_sticker"), 2);
        chat.world.clock.advance(60s); // it looks more than once
        QVERIFY(!chat.stickers().isUploading());
        // Neither upload may lead to a message, though an address that wasn't in the first list
        // has appeared since.
        QVERIFY(chat.world.sent("chat").isEmpty());
    }

    void sendsOneInTwoSecondsAndOnlyForRegisteredNames()
    {
        StickerWorld chat;
        chat.stickers().sendSticker("https://a.test/1");
        chat.world.clock.advance(1200ms);
        chat.stickers().sendSticker("https://a.test/2");
        // After 1.2 of the 2 seconds 0.8 are left, which is told as 1: the rest is rounded up.
        QVERIFY(chat.wasTold("chat.sticker.cooldown", {{"remaining", "1"}}));
        QCOMPARE(chat.world.sent("chat").size(), 1);
        // Makes exactly 2 seconds since the sticker that was sent. The refused attempt in between
        // must not start the wait anew.
        chat.world.clock.advance(800ms);
        chat.stickers().sendSticker("https://a.test/2");
        QCOMPARE(chat.world.sent("chat").size(), 2);

        const QJsonObject nameless;
        StickerWorld other(nameless);
        QCOMPARE(other.stickers().state(), Stickers::RegisteredOnly);
        other.stickers().loadMyStickers();
        other.stickers().sendSticker("https://a.test/1");
        other.paste();
        QVERIFY(other.wasTold("chat.sticker.registered_only"));
        QVERIFY(other.world.sent("chat").isEmpty());
        // A guest is refused before anything is asked of the service.
        QVERIFY(!other.asked("get_my_stickers") && !other.asked("upload_sticker"));
    }

    void knowsAnEmptyListFromOneThatDidNotCome()
    {
        StickerWorld chat;
        const QJsonObject list = chat.world.replies["get_my_stickers"];
        chat.world.replies["get_my_stickers"] = {{"error", "server_error"}};
        chat.stickers().loadMyStickers();
        // A failed reply must not pass for an empty list, which would be Ready.
        QCOMPARE(chat.stickers().state(), Stickers::Failed);
        chat.world.replies["get_my_stickers"] = list;
        chat.stickers().refresh();
        QCOMPARE(chat.stickers().state(), Stickers::Ready);
        QCOMPARE(chat.list().size(), 2);
        chat.stickers().loadMyStickers();
        // One call failed and one came from refresh. With the list at hand, loadMyStickers asks no
        // more.
        QCOMPARE(chat.asked("get_my_stickers"), 2);
    }

    void deletesTheChosenOneWhateverTheListIsByThen()
    {
        StickerWorld chat;
        chat.stickers().loadMyStickers();
        chat.dialogs.answers["StickerSheet"] = {"delete", "delete"};
        Eventual<> arrival;
        chat.world.http.arrival = arrival;
        chat.stickers().openMenu("https://a.test/1");
        // The deletion keeps waiting for its own reply, while the refresh below is answered at
        // once.
        chat.world.http.arrival.reset();
        // The chosen sticker moves from the first place to the second. Deleting by its old place
        // would remove a.test/3 instead.
        chat.world.replies["get_my_stickers"]["stickers"] = QJsonArray{"https://a.test/3", "https://a.test/1"};
        chat.stickers().refresh();
        arrival.set();
        QCOMPARE(chat.list(), QStringList{"https://a.test/3"});

        // When the service refuses, the sticker has to stay in the list and the user is told.
        chat.world.replies["delete_sticker"] = {{"success", false}};
        chat.world.replies["get_my_stickers"]["stickers"] = QJsonArray{"https://a.test/3"};
        chat.stickers().openMenu("https://a.test/3");
        QCOMPARE(chat.list(), QStringList{"https://a.test/3"});
        QVERIFY(chat.wasTold("chat.sticker_menu.delete_failed"));
    }

    void savesTheFirstOneAndNoneForWhoCantHaveAny()
    {
        StickerWorld chat;
        chat.world.replies["get_my_stickers"] = {{"success", true}, {"stickers", QJsonArray()}};
        chat.stickers().loadMyStickers();
        chat.dialogs.answers["StickerSheet"] = {"save"};
        chat.stickers().offerToSave("https://a.test/9");
        // The scripted list is still empty, so this entry comes from the saving itself, not from
        // loading again.
        QCOMPARE(chat.list(), QStringList{"https://a.test/9"});

        StickerWorld guest(QJsonObject{});
        guest.stickers().offerToSave("https://a.test/9");
        QVERIFY(guest.wasTold("chat.sticker.registered_only"));
        // The refusal comes before the sheet, so a guest is never offered a choice he can't have.
        QVERIFY(guest.dialogs.open.isEmpty());
    }

    void savesSomebodysSticker()
    {
        StickerWorld chat;
        // An empty error stands for success. The limit has a text of its own; another error gets
        // the general one.
        for (const auto &[error, told] : {std::pair{"", "msg.sticker.saved"},
                                          {"limit_reached", "msg.sticker.limit_reached"},
                                          {"other", "msg.sticker.save_failed"}}) {
            chat.world.replies["save_sticker"] =
                *error ? QJsonObject{{"error", error}} : QJsonObject{{"success", true}};
            chat.dialogs.answers["StickerSheet"] = {"save"};
            chat.stickers().offerToSave("https://a.test/9");
            QVERIFY2(chat.wasTold(told), told);
            QCOMPARE(chat.world.http.body()["sticker_url"], "https://a.test/9");
        }
    }

    void makesPicturesAsLargeAsStickersAre()
    {
        // Gives name and size in one string, with "new" at the end if the bytes aren't those that
        // were handed in.
        const auto prepared = [](const char *kind, const QSize &size) {
            const QByteArray bytes = picture(size, kind);
            const StickerFile file =
                prepareStickerImage({.type = QString("image/") + QString(kind).toLower(), .bytes = bytes});
            const QSize now = QImage::fromData(file.bytes).size();
            return QString("%1 %2x%3%4")
                .arg(file.name)
                .arg(now.width())
                .arg(now.height())
                .arg(file.bytes == bytes ? "" : " new");
        };
        // The longer side grows to 512 and the other keeps the proportion: 200 * 512 / 300 = 341.
        QCOMPARE(prepared("PNG", {300, 200}), "sticker.png 512x341 new");
        // The bytes stay as they are; only the name is another.
        QCOMPARE(prepared("JPEG", {256, 256}), "sticker.webp 256x256");
        QCOMPARE(prepared("JPEG", {1000, 2000}), "sticker.png 256x512 new");

        // Nobody learns from a sticker where its picture was taken.
        for (const char *kind : {"PNG", "JPEG"}) {
            for (const int side : {100, 300}) {
                QImage taken = QImage::fromData(picture({side, side}));
                taken.setText("Place", "N 24.7136 E 46.6753");
                QBuffer file;
                taken.save(&file, kind);
                // Makes sure that the place was really written into the file. Otherwise the check
                // below would pass without proving anything.
                QVERIFY(!QImage::fromData(file.data()).text().isEmpty());
                const QString type = QString("image/") + QString(kind).toLower();
                // The same picture once as a file and once as pixels, since a QImage carries its
                // texts along too.
                for (const CopiedPicture &copied :
                     {CopiedPicture{.type = type, .bytes = file.data()}, {.pixels = taken}})
                    QVERIFY(QImage::fromData(prepareStickerImage(copied).bytes).text().isEmpty());
            }
        }

        // They are too large to be read as they are.
        const int usual = QImageReader::allocationLimit();
        // At 4 bytes a pixel, 2400 x 1200 takes about 11 MB, so reading it whole fails and it has
        // to be scaled down while it is read.
        QImageReader::setAllocationLimit(4); // MB
        QCOMPARE(prepared("JPEG", {2400, 1200}), "sticker.png 512x256 new");
        if (QT_VERSION < QT_VERSION_CHECK(6, 8, 0)) // which reads every PNG whole
            QCOMPARE(prepared("PNG", {2400, 1200}), "sticker.png 512x256 new");
        // The limit holds for the whole process, so later reads would fail without this.
        QImageReader::setAllocationLimit(usual);

        // These bytes are no complete GIF, yet they come out unchanged: a GIF is passed on without
        // being decoded.
        const StickerFile moving = prepareStickerImage({.type = "image/gif", .bytes = "GIF89a..."});
        QCOMPARE(moving.name + ' ' + moving.bytes, "sticker.gif GIF89a...");
        // Empty bytes are how a picture that can't be read is reported.
        QVERIFY(prepareStickerImage({.type = "image/webp", .bytes = "?"}).bytes.isEmpty());
        const StickerFile pixels = prepareStickerImage({.pixels = QImage(20, 10, QImage::Format_RGB32)});
        // Bare pixels come out as a PNG, and this small picture keeps its size. Only the size is
        // compared, as the pixels were never filled.
        QCOMPARE(QImage::fromData(pixels.bytes, "PNG").size(), QSize(20, 10));
    }
};

// The clipboard belongs to QGuiApplication, so the guiless main wouldn't do here.
QTEST_MAIN(StickersTest)
#include "test_stickers.moc"
