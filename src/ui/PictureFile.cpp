#include "PictureFile.h"

#include <QPainter>

using namespace std::chrono_literals;

namespace {

constexpr qint64 mostPixels = 12'500'000; // as many as a phone's camera makes; a file of a kilobyte can claim many more
// A moving picture keeps its frames in full size while it is open. A larger one stands still.
constexpr qint64 mostMovingPixels = 1'500'000;
constexpr int mostScans = 100; // a camera's progressive picture has ten

quint32 numberAt(const QByteArray &bytes, qsizetype position, int length)
{
    quint32 number = 0;
    for (int i = 0; i < length; ++i)
        number = number << 8 | quint8(bytes[position + i]);
    return number;
}

// A PNG without its compressed texts and colour profile: the decoder unfolds them whole, whatever size they grow to.
QByteArray withoutTexts(QByteArray bytes)
{
    static const QByteArray signature("\x89PNG\r\n\x1a\n");
    if (!bytes.startsWith(signature))
        return bytes;
    QByteArray kept = signature;
    for (qsizetype at = signature.size(); at + 12 <= bytes.size();) {
        const qint64 whole = qint64(numberAt(bytes, at, 4)) + 12; // with its length, kind and checksum
        const QByteArrayView kind = QByteArrayView(bytes).sliced(at + 4, 4);
        const qint64 end = std::min<qint64>(bytes.size(), at + whole);
        if (kind != "zTXt" && kind != "iTXt" && kind != "iCCP")
            kept.append(QByteArrayView(bytes).sliced(at, end - at));
        at = end;
    }
    return kept;
}

// Each scan of a JPEG goes over the whole picture once more.
bool hasTooManyScans(const QByteArray &bytes)
{
    constexpr int startOfPicture = 0xD8, endOfPicture = 0xD9, startOfScan = 0xDA, firstRestart = 0xD0, temporary = 0x01;
    if (!bytes.startsWith("\xFF\xD8"))
        return false;
    int scans = 0;
    qsizetype at = 2;
    while ((at = bytes.indexOf('\xFF', at)) >= 0 && at + 4 <= bytes.size()) {
        const int marker = quint8(bytes[++at]);
        if (marker == endOfPicture)
            break;
        // These marks have no length. Within a scan, 0xFF is followed by 0, or by a mark from which reading can
        // restart.
        if (marker == 0 || marker == 0xFF || marker == temporary ||
            (marker >= firstRestart && marker <= startOfPicture))
            continue;
        if (marker == startOfScan && ++scans > mostScans)
            return true;
        at += 1 + numberAt(bytes, at + 1, 2);
    }
    return false;
}

// Qt tells the size of a GIF's first frame, which may be a small part of the picture.
QSize sizeOfGif(const QByteArray &bytes)
{
    const auto length = [&](qsizetype at) { return quint8(bytes[at]) | quint8(bytes[at + 1]) << 8; };
    return bytes.size() < 10 ? QSize() : QSize(length(6), length(8));
}

QImage rounded(const QImage &image, double radius)
{
    QImage result(image.size(), QImage::Format_ARGB32_Premultiplied);
    result.fill(Qt::transparent);
    QPainter painter(&result);
    painter.setRenderHint(QPainter::Antialiasing);
    painter.setPen(Qt::NoPen);
    painter.setBrush(image);
    painter.drawRoundedRect(result.rect(), radius, radius);
    return result;
}

} // namespace

PictureFile::PictureFile(QByteArray bytes, PictureWish wish)
    : m_bytes(withoutTexts(std::move(bytes))), m_wish(std::move(wish))
{
    begin();
}

void PictureFile::begin()
{
    m_hasBegun = false;
    m_buffer.close();
    m_buffer.open(QBuffer::ReadOnly);
    m_reader = std::make_unique<QImageReader>(&m_buffer);
    m_reader->setAutoTransform(true);
    // Kinds that are only pixels: others can name further files.
    static const QList<QByteArray> known = {"png", "jpeg", "jpg", "webp", "gif", "bmp"};
    const bool isTurned = m_reader->transformation() & QImageIOHandler::TransformationRotate90;
    const QSize size = m_reader->format() == "gif" ? sizeOfGif(m_bytes) : m_reader->size();
    const QSize whole = isTurned ? size.transposed() : size;
    const qint64 pixels = qint64(whole.width()) * whole.height();
    const bool isTooMuch = pixels > mostPixels || hasTooManyScans(m_bytes);
    if (!known.contains(m_reader->format()) || whole.isEmpty() || isTooMuch) {
        m_reader.reset();
        return;
    }
    m_moves = m_reader->supportsAnimation() && pixels <= mostMovingPixels;
    m_wholeBytes = pixels * 4;
    m_shown = whole.scaled(m_wish.size, m_wish.cover ? Qt::KeepAspectRatioByExpanding : Qt::KeepAspectRatio)
                  .expandedTo({1, 1});
    // Frames of an animation build on each other, so they must have their full size.
    if (m_shown.width() < whole.width() && !m_reader->supportsAnimation())
        m_reader->setScaledSize(isTurned ? m_shown.transposed() : m_shown);
}

QImage PictureFile::next()
{
    if (!m_reader)
        return {};
    QImage image = m_reader->read();
    if (image.isNull() && m_hasBegun) {
        begin();
        image = m_reader->read();
    }
    m_hasBegun = true;
    return image.isNull() ? image : fitted(image);
}

QImage PictureFile::fitted(QImage image) const
{
    if (m_wish.cover) {
        // Cut before it is scaled: a long strip of a few pixels would otherwise need more memory than there is.
        const QSize seen = m_wish.size.scaled(image.size(), Qt::KeepAspectRatio).expandedTo({1, 1});
        if (image.size() != seen)
            image = image.copy(QRect({(image.width() - seen.width()) / 2, (image.height() - seen.height()) / 2}, seen));
    }
    const QSize shown = m_wish.cover ? m_wish.size : m_shown;
    if (image.size() != shown && (m_wish.cover || m_wish.radius > 0 || image.width() > shown.width()))
        image = image.scaled(shown, Qt::IgnoreAspectRatio, Qt::SmoothTransformation);
    return m_wish.radius > 0 ? rounded(image, m_wish.radius) : image;
}

// As browsers do it: a frame without a time of its own stands for a tenth of a second.
Clock::Duration PictureFile::delay() const
{
    const Clock::Duration told(m_reader->nextImageDelay());
    return told < 20ms ? 100ms : told;
}
