/*
 * A picture is made in memory, written into a temporary folder and given by its path to
 * makePictureToSend, whose result is decoded again and looked at. What counts is what the receiver
 * would get: the size, the colours, the ending and that no note of the place is left. Failures
 * arrive as a thrown FailureError, of which the kind is compared.
 */
#include "base/Failure.h"
#include "support/Wait.h"
#include "ui/PictureToSend.h"

#include <QBuffer>
#include <QImage>
#include <QTemporaryDir>

namespace {

// Stored both as a text of the picture and behind the Exif entry, so one search for these bytes
// covers the two.
constexpr QByteArrayView place = "N 24.7136 E 46.6753";

// Red at its left end, with a note of where it was taken.
QByteArray picture(const char *kind, QSize size, QImage::Format format = QImage::Format_RGB32)
{
    QImage image(size, format);
    image.fill(format == QImage::Format_ARGB32 ? Qt::transparent : Qt::blue);
    for (int x = 0; x < size.width() / 4; ++x) {
        for (int y = 0; y < size.height(); ++y)
            image.setPixelColor(x, y, Qt::red);
    }
    image.setText("Place", QString::fromLatin1(place));
    QBuffer file;
    image.save(&file, kind);
    return file.data();
}

// As a camera writes it that was held upright: the picture lies on its side, and a mark says how to turn it.
QByteArray fromCamera(QSize size)
{
    // Exif with a single entry: the orientation (0x0112) is 6, which means a quarter turn to the right.
    const QByteArray notes = QByteArray::fromHex("457869660000"
                                                 "49492a0008000000"
                                                 "0100"
                                                 "120103000100000006000000"
                                                 "00000000") +
                             place.toByteArray();
    // The length after the mark takes two bytes and counts itself, hence the 2: here 51 bytes of
    // notes give 53. Its high byte is fixed at zero, so the notes can't grow beyond 253 bytes.
    const QByteArray mark = QByteArray::fromHex("ffe1") + char(0) + char(notes.size() + 2) + notes;
    // The first two bytes of a JPEG are its start mark, and the notes must follow it.
    return picture("JPEG", size).insert(2, mark);
}

} // namespace

class PictureToSendTest : public QObject
{
    Q_OBJECT

    QTemporaryDir m_folder;

    // Gives the full path, or an empty one if not all was written. The file is closed before the
    // caller gets the path.
    QString write(const QString &name, const QByteArray &content)
    {
        QFile file(m_folder.filePath(name));
        return file.open(QFile::WriteOnly) && file.write(content) == content.size() ? file.fileName() : QString();
    }

private Q_SLOTS:
    void turnsShrinksAndForgetsThePlace()
    {
        const QByteArray taken = fromCamera({4000, 3000});
        // Without this, a place that was never written would pass for one that was removed.
        QVERIFY(taken.contains(place.toByteArray()));
        const PictureToSend sent = wait(makePictureToSend(write("a.jpg", taken), {1920, 1920}));
        QCOMPARE(sent.ending, ".jpg");
        QVERIFY(!sent.bytes.contains(place.toByteArray()));
        const QImage image = QImage::fromData(sent.bytes, "JPEG");
        // Turned, it is 3000 x 4000. To fit into 1920 the height shrinks by 0.48, and 3000 * 0.48
        // is 1440.
        QCOMPARE(image.size(), QSize(1440, 1920));
        QVERIFY(image.pixelColor(720, 100).red() > 200); // its left end is now above
        QVERIFY(image.pixelColor(100, 1800).blue() > 200);
    }

    void leavesAPngClear()
    {
        const QString path = write("a.png", picture("PNG", {80, 40}, QImage::Format_ARGB32));
        const PictureToSend sent = wait(makePictureToSend(path, {300, 300}));
        QCOMPARE(sent.ending, ".png");
        const QImage image = QImage::fromData(sent.bytes, "PNG");
        QCOMPARE(image.size(), QSize(80, 40));
        // Red ends at column 20 of 80, so column 70 was never painted.
        QCOMPARE(image.pixelColor(70, 20).alpha(), 0);
        QVERIFY(image.textKeys().isEmpty());
        const PictureToSend photo = wait(makePictureToSend(path, {300, 300}, 85, PictureKind::Jpeg));
        QCOMPARE(photo.ending, ".jpg");
        // JPEG knows no transparency, so what was clear has to become white.
        QCOMPARE(QImage::fromData(photo.bytes, "JPEG").pixelColor(70, 20), QColor(Qt::white));
    }

    void refusesWhatIsNoPicture()
    {
        const auto failure = [](const QString &path) {
            try {
                wait(makePictureToSend(path, {300, 300}));
            } catch (const FailureError &error) {
                return error.failure.kind;
            }
            // Reached when nothing was thrown, and no case below expects this kind.
            return Failure::Other;
        };
        QCOMPARE(failure(write("text.jpg", "Dear all")), Failure::Unreadable);
        QCOMPARE(failure(write("torn.jpg", picture("JPEG", {80, 40}).left(30))), Failure::Unreadable);
        QCOMPARE(failure(write("vector.png", "<svg xmlns='http://www.w3.org/2000/svg' width='9' height='9'/>")),
                 Failure::Unreadable);
        QCOMPARE(failure(m_folder.filePath("none.jpg")), Failure::FileNotFound);
    }
};

QTEST_GUILESS_MAIN(PictureToSendTest)
#include "test_picture_to_send.moc"
