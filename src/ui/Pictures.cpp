#include "Pictures.h"

#include "base/Assets.h"
#include "base/Background.h"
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
constexpr qint64 mostPixels = 12'500'000; // what a phone's camera makes; a file of a kilobyte can hold many more
constexpr int decodersAtOnce = 2;
constexpr int decodedKilobytes = 64 * 1024;
constexpr qint64 keptBytes = 200 * 1024 * 1024;
constexpr auto freshFor = std::chrono::hours(24 * 7);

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

QByteArray content(const QString &path)
{
    QFile file(path);
    return file.open(QFile::ReadOnly) ? file.readAll() : QByteArray();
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
    if (whole.isEmpty() || qint64(whole.width()) * whole.height() > mostPixels)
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

template <typename T>
Task<T> Pictures::Shared<T>::result(QString name, std::function<Task<T>()> work)
{
    auto running = m_running.value(name).lock();
    if (!running) {
        m_running.removeIf([](std::pair<const QString &, std::weak_ptr<Running> &> entry) { return entry.second.expired(); });
        running = std::make_shared<Running>();
        m_running.insert(name, running);
        running->flow.run([work, result = running->result]() -> Task<> { result.set(co_await work()); });
    }
    co_return co_await running->result;
}

QString PictureWish::key() const
{
    return QString("%1 %2 %3 %4 %5 ").arg(size.width()).arg(size.height()).arg(cover).arg(radius).arg(asset) + address;
}

Pictures::Pictures(HttpClient &http, Clock &clock, const QString &folder, const QUrl &service)
    : m_http(http), m_clock(clock), m_service(service), m_folder(folder), m_decoded(decodedKilobytes)
{
    m_writer.setMaxThreadCount(1);
    m_decoders.setMaxThreadCount(decodersAtOnce);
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
    const std::function<Task<QImage>()> once = [this, wish] { return decoded(wish); };
    QImage image = co_await m_images.result(wish.key(), once);
    for (int retry = 0; image.isNull() && retry < retries; ++retry) {
        co_await m_clock.sleep(250ms * (1 << retry));
        drop(wish.address);
        image = co_await m_images.result(wish.key(), once);
    }
    co_return image;
}

Task<QImage> Pictures::decoded(PictureWish wish)
{
    std::function<QByteArray()> bytes = [wish] { return content(assets::path(wish.asset)); };
    if (wish.asset.isEmpty()) {
        const QByteArray received = co_await file(wish.address);
        if (received.isEmpty())
            co_return QImage();
        bytes = [received] { return received; };
    }
    const auto work = [bytes, wish] { return decode(bytes(), wish); };
    const QImage image = co_await inBackground(m_decoders, work);
    if (image.isNull())
        drop(wish.address); // what can't be read isn't worth keeping
    else
        m_decoded.insert(wish.key(), new QImage(image), std::max<qsizetype>(1, image.sizeInBytes() / 1024));
    co_return image;
}

Task<QByteArray> Pictures::file(QString address)
{
    const std::function<Task<QByteArray>()> once = [this, address] { return fetched(address); };
    co_return co_await m_files.result(address, once);
}

Task<QByteArray> Pictures::fetched(QString address)
{
    const QUrl url(address);
    if (!isWebAddress(url))
        co_return QByteArray();

    QByteArray kept;
    if (const QFileInfo stored(place(address)); stored.exists()) {
        const auto read = [path = stored.filePath()] { return content(path); };
        kept = co_await inBackground(*QThreadPool::globalInstance(), read);
        const qint64 age = stored.lastModified().msecsTo(m_clock.now());
        if (!kept.isEmpty() && age < std::chrono::milliseconds(freshFor).count())
            co_return kept;
    }
    try {
        const HttpRequest request{.address = url, .longestReply = largestFile, .onlyPublic = true, .service = m_service};
        const auto reply = co_await within(m_clock, fetchLimit, m_http.send(request));
        if (reply && reply->status == 200 && !reply->body.isEmpty()) {
            m_fetchedBytes += reply->body.size();
            if (m_fetchedBytes > keptBytes / 4)
                tidyUp();
            m_writer.start([name = place(address), body = reply->body, now = m_clock.now()] {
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
    if (address.isEmpty())
        return;
    const QString name = place(address);
    QFile::remove(name);
    m_writer.start([name] { QFile::remove(name); }); // also when it was still being written
    const QString end = ' ' + address;
    for (const QString &key : m_decoded.keys()) {
        if (key.endsWith(end))
            m_decoded.remove(key);
    }
}

// The name tells nothing of the address, which may carry a token.
QString Pictures::place(const QString &address) const
{
    return m_folder.filePath(QString::fromLatin1(QCryptographicHash::hash(address.toUtf8(), QCryptographicHash::Sha256).toHex()));
}
