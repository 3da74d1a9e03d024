#include "StickerFile.h"

#include "ui/PictureToSend.h"

#include <QBuffer>
#include <QImageReader>

namespace {

constexpr int smallSide = 256;
constexpr int longSide = 512;

QImage decode(const CopiedPicture &picture)
{
    if (picture.bytes.isEmpty())
        return picture.pixels;
    QByteArray bytes = picture.bytes;
    QBuffer buffer(&bytes);
    QImageReader reader(&buffer, picture.type.section(u'/', 1).toLatin1());
    reader.setAutoDetectImageFormat(false); // some formats can refer to other files, which must not be opened
    return readWithin(reader, {longSide, longSide});
}

// Whether the file tells more than the picture, such as the place where a camera took it. No camera makes what moves.
bool hasNotes(const CopiedPicture &picture)
{
    static const QHash<QString, QByteArrayList> notes{{"image/jpeg", {"Exif", "ns.adobe.com", "Photoshop", "\xFF\xFE"}},
                                                      {"image/png", {"eXIf", "tEXt", "zTXt", "iTXt"}},
                                                      {"image/webp", {"EXIF", "XMP "}}};
    const auto has = [&](const QByteArray &mark) { return picture.bytes.contains(mark); };
    return std::ranges::any_of(notes.value(picture.type), has) && !has("acTL") && !has("ANIM");
}

} // namespace

StickerFile prepareStickerImage(const CopiedPicture &picture)
{
    // The service takes only these three endings. Agreed: a small JPEG file is sent as it is, but called ".webp".
    const QString ending = picture.type == "image/gif" ? ".gif" : picture.type == "image/png" ? ".png" : ".webp";
    const StickerFile asItIs{"sticker" + ending, picture.bytes};
    if (picture.type == "image/gif")
        return asItIs;
    QImage image = decode(picture);
    if (image.isNull())
        return {};
    const bool isSmall = std::max(image.width(), image.height()) <= smallSide;
    if (isSmall && !picture.bytes.isEmpty() && !hasNotes(picture))
        return asItIs;
    if (!isSmall) {
        const QSize size = image.size().scaled(longSide, longSide, Qt::KeepAspectRatio).expandedTo({1, 1});
        image = image.scaled(size, Qt::IgnoreAspectRatio, Qt::SmoothTransformation);
    }
    QBuffer png;
    withoutNotes(image, true).save(&png, "PNG");
    return {"sticker.png", png.data()};
}
