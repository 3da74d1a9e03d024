/*
 * Turns a picture file into new bytes for sending, on a thread of the global pool. make() checks
 * the decoded format, reads the picture through readWithin(), redraws it with withoutNotes() and
 * encodes the copy in memory. What goes wrong there comes back as a value in Result, and is thrown
 * only in the coroutine that waits.
 */
#include "PictureToSend.h"

#include "base/Background.h"
#include "base/Failure.h"

#include <QBuffer>
#include <QColorSpace>
#include <QFile>
#include <QImageReader>
#include <QPainter>

namespace {

struct Result {
    PictureToSend picture = {};
    std::optional<Failure> failure = {};
};

Result make(const QString &path, QSize most, int quality, PictureKind wanted)
{
    QFile file(path);
    if (!file.open(QFile::ReadOnly))
        return {.failure = Failure{.kind = Failure::FileNotFound, .message = "The picture can't be opened"}};
    QImageReader reader(&file);
    reader.setDecideFormatFromContent(true);
    // Kinds that are only pixels: others can name further files.
    static const QList<QByteArray> known = {"jpeg", "jpg", "png", "webp", "gif", "bmp"};
    const QByteArray format = reader.format();
    const QImage image = known.contains(format) ? readWithin(reader, most) : QImage();
    if (file.error() == QFile::ReadError) // the rest of the picture would be grey
        return {.failure = Failure{.kind = Failure::FileNotFound, .message = "The picture can't be read"}};
    if (image.isNull())
        return {.failure = Failure{.kind = Failure::Unreadable, .message = "Not a picture"}};
    const bool isPng = format == "png" && wanted == PictureKind::Own;
    QBuffer written;
    withoutNotes(image, isPng).save(&written, isPng ? "PNG" : "JPEG", isPng ? -1 : quality);
    return {.picture = {written.data(), isPng ? ".png" : ".jpg"}};
}

} // namespace

QImage readWithin(QImageReader &reader, QSize most)
{
    reader.setAutoTransform(true);
    const bool isTurned = reader.transformation() & QImageIOHandler::TransformationRotate90;
    // Sizes in the file are those before turning. For 1920x1080, a turned 4000x3000 picture gets
    // 1080x1920 as room, is read as 1080x810 and comes out as 810x1080.
    const QSize room = isTurned ? most.transposed() : most;
    const QSize whole = reader.size();
    // A thin strip would lose a side: 10000x2 becomes 1920x0 without expandedTo().
    if (whole.width() > room.width() || whole.height() > room.height())
        reader.setScaledSize(whole.scaled(room, Qt::KeepAspectRatio).expandedTo({1, 1}));
    return reader.read();
}

QImage withoutNotes(QImage image, bool mayBeClear)
{
    // The new image has no colour space, so the colours must be converted before the pixels are
    // copied.
    if (image.colorSpace().isValid())
        image.convertToColorSpace(QColorSpace::SRgb);
    const bool isClear = mayBeClear && image.hasAlphaChannel();
    QImage result(image.size(), isClear ? QImage::Format_ARGB32 : QImage::Format_RGB32);
    // Without an alpha channel, clear parts blend into this white.
    result.fill(isClear ? Qt::transparent : Qt::white);
    QPainter(&result).drawImage(0, 0, image);
    return result;
}

Task<PictureToSend> makePictureToSend(QString path, QSize most, int quality, PictureKind kind)
{
    const auto work = [path, most, quality, kind] { return make(path, most, quality, kind); };
    const Result result = co_await inBackground(*QThreadPool::globalInstance(), work);
    if (result.failure)
        throw FailureError(*result.failure);
    co_return result.picture;
}
