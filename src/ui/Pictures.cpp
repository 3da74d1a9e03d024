#include "Pictures.h"

#include "base/Assets.h"
#include "base/Failure.h"
#include "platform/HttpClient.h"

#include <QBuffer>
#include <QCryptographicHash>
#include <QImageReader>
#include <QPainter>

using namespace std::chrono_literals;

namespace {

constexpr auto fetchLimit = 30s;
constexpr qint64 largestFile = 10 * 1024 * 1024;
constexpr int decodedKilobytes = 64 * 1024;
constexpr qint64 keptBytes = 200 * 1024 * 1024;
constexpr auto freshFor = std::chrono::hours(24 * 7);

// Runs it on another thread and goes on here with its result.
template <typename Work>
auto inBackground(Work work) -> Task<decltype(work())>
{
    Eventual<decltype(work())> result;
    QThreadPool::globalInstance()->start([work = std::move(work), result] {
        QMetaObject::invokeMethod(
            QCoreApplication::instance(), [result, value = work()] { result.set(value); }, Qt::QueuedConnection);
    });
    co_return co_await result;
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

QImage decode(QByteArray bytes, const PictureWish &wish)
{
    QBuffer buffer(&bytes);
    QImageReader reader(&buffer);
    // Kinds that are only pixels: others can name further files.
    static const QList<QByteArray> known = {"png", "jpeg", "jpg", "webp", "gif", "bmp"};
    if (!known.contains(reader.format()))
        return {};
    reader.setAutoTransform(true);
    const bool turned = reader.transformation() & QImageIOHandler::TransformationRotate90;
    const QSize whole = turned ? reader.size().transposed() : reader.size();
    if (whole.isEmpty())
        return {};
    const QSize scaled =
        whole.scaled(wish.size, wish.cover ? Qt::KeepAspectRatioByExpanding : Qt::KeepAspectRatio).expandedTo({1, 1});
    if (scaled.width() < whole.width())
        reader.setScaledSize(turned ? scaled.transposed() : scaled);
    QImage image = reader.read();
    if (image.isNull())
        return {};
    if (wish.cover) {
        // Cut first: a strip of a few pixels would otherwise grow beyond all memory.
        const QSize seen = wish.size.scaled(image.size(), Qt::KeepAspectRatio).expandedTo({1, 1});
        if (image.size() != seen)
            image = image.copy(QRect({(image.width() - seen.width()) / 2, (image.height() - seen.height()) / 2}, seen));
    }
    const QSize shown = wish.cover ? wish.size : scaled;
    if (image.size() != shown && (wish.cover || wish.radius > 0))
        image = image.scaled(shown, Qt::IgnoreAspectRatio, Qt::SmoothTransformation);
    return wish.radius > 0 ? rounded(image, wish.radius) : image;
}

void removeOldest(const QDir &folder)
{
    qint64 bytes = 0;
    for (const QFileInfo &kept : folder.entryInfoList(QDir::Files, QDir::Time)) { // the newest first
        bytes += kept.size();
        if (bytes > keptBytes || kept.suffix() == "part")
            QFile::remove(kept.filePath());
    }
}

bool isWebAddress(const QUrl &address)
{
    return address.isValid() && (address.scheme() == "https" || address.scheme() == "http") && !address.host().isEmpty();
}

} // namespace

// One fetch for all who wait for the same address. When nobody waits any longer it ends.
struct Pictures::Download {
    Eventual<QByteArray> bytes;
    Scope flow;
};

QString PictureWish::key() const
{
    return QString("%1 %2 %3 %4 %5 ").arg(size.width()).arg(size.height()).arg(cover).arg(radius).arg(asset) + address;
}

Pictures::Pictures(HttpClient &http, Clock &clock, const QString &folder, QObject *parent)
    : QObject(parent), m_http(http), m_clock(clock), m_folder(folder), m_decoded(decodedKilobytes)
{
    m_writer.setMaxThreadCount(1);
    m_folder.mkpath(".");
    tidyUp();
}

void Pictures::tidyUp()
{
    m_fetchedBytes = 0;
    m_writer.start([folder = m_folder] { removeOldest(folder); });
}

QImage Pictures::atHand(const PictureWish &wish) const
{
    const QImage *image = m_decoded.object(wish.key());
    return image ? *image : QImage();
}

Task<QImage> Pictures::load(PictureWish wish, int retries)
{
    QImage image = co_await loadOnce(wish);
    for (int retry = 0; image.isNull() && retry < retries; ++retry) {
        co_await m_clock.sleep(250ms * (1 << retry));
        drop(wish.address);
        image = co_await loadOnce(wish);
    }
    co_return image;
}

Task<QImage> Pictures::loadOnce(PictureWish wish)
{
    QByteArray content;
    if (!wish.asset.isEmpty()) {
        QFile own(assets::path(wish.asset));
        if (own.open(QFile::ReadOnly))
            content = own.readAll();
    } else {
        content = co_await bytes(wish.address);
    }
    if (content.isEmpty())
        co_return QImage();
    const auto work = [content, wish] { return decode(content, wish); };
    const QImage image = co_await inBackground(work);
    if (image.isNull())
        drop(wish.address); // what can't be read isn't worth keeping
    else
        m_decoded.insert(wish.key(), new QImage(image), std::max<qsizetype>(1, image.sizeInBytes() / 1024));
    co_return image;
}

Task<QByteArray> Pictures::bytes(QString address)
{
    auto download = m_downloads.value(address).lock();
    if (!download) {
        m_downloads.removeIf([](std::pair<const QString &, std::weak_ptr<Download> &> entry) { return entry.second.expired(); });
        download = std::make_shared<Download>();
        m_downloads.insert(address, download);
        download->flow.run([this, address, bytes = download->bytes]() -> Task<> { bytes.set(co_await fetch(address)); });
    }
    co_return co_await download->bytes;
}

Task<QByteArray> Pictures::fetch(QString address)
{
    const QUrl url(address);
    if (!isWebAddress(url))
        co_return QByteArray();

    QByteArray kept;
    QFile stored(file(address));
    if (stored.open(QFile::ReadOnly)) {
        kept = stored.readAll();
        const QDateTime since = stored.fileTime(QFile::FileModificationTime);
        if (!kept.isEmpty() && since.msecsTo(m_clock.now()) < std::chrono::milliseconds(freshFor).count())
            co_return kept;
    }
    try {
        const HttpRequest request{.address = url};
        const auto reply = co_await within(m_clock, fetchLimit, m_http.send(request));
        if (reply && reply->status == 200 && !reply->body.isEmpty() && reply->body.size() <= largestFile) {
            m_fetchedBytes += reply->body.size();
            if (m_fetchedBytes > keptBytes / 4)
                tidyUp();
            m_writer.start([name = file(address), body = reply->body, now = m_clock.now()] {
                QFile part(name + ".part");
                if (part.open(QFile::WriteOnly) && part.write(body) == body.size() && part.flush()
                    && part.setFileTime(now, QFile::FileModificationTime)) {
                    part.close();
                    QFile::remove(name);
                    part.rename(name);
                }
            });
            co_return reply->body;
        }
    } catch (const FailureError &) {
    }
    co_return kept; // better an old picture than none
}

void Pictures::drop(const QString &address)
{
    const QString name = file(address);
    QFile::remove(name);
    m_writer.start([name] { QFile::remove(name); }); // also when it was still being written
    const QString end = ' ' + address;
    for (const QString &key : m_decoded.keys()) {
        if (key.endsWith(end))
            m_decoded.remove(key);
    }
}

// The name tells nothing of the address, which may carry a token.
QString Pictures::file(const QString &address) const
{
    return m_folder.filePath(QString::fromLatin1(QCryptographicHash::hash(address.toUtf8(), QCryptographicHash::Sha256).toHex()));
}
