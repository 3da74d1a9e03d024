/*
 * Answers wishes for pictures from memory, disk or the web. load() shares its work by the wish's
 * key, and decoded() then draws an emoji, opens a moving picture or reads a file. Files from the
 * web are shared by address, so two sizes of one picture need one fetch. Decoded images go into
 * m_decoded, where atHand() finds them without waiting. Writing and cleaning the folder are queued
 * on the single thread of m_writer, so their order is the order in which they were started.
 */
#include "Pictures.h"

#include "base/Assets.h"
#include "base/Background.h"
#include "base/Failure.h"
#include "base/WholeFile.h"
#include "platform/PatientRequest.h"
#include "ui/Emoji.h"
#include "ui/MovingPictures.h"
#include "ui/PictureFile.h"

#include <QCryptographicHash>

using namespace std::chrono_literals;

namespace {

constexpr auto fetchLimit = 30s;
constexpr qint64 largestFile = 10 * 1024 * 1024;
constexpr int decodersAtOnce = 2;
// The cost of an image in the cache is counted in kilobytes, too.
constexpr int decodedKilobytes = 64 * 1024;
constexpr qint64 keptBytes = 200 * 1024 * 1024;
constexpr auto freshFor = std::chrono::hours(24 * 7);

// A file that can't be read counts as an empty one, which the callers take for none.
QByteArray content(const QString &path)
{
    return readWholeFile(path).value_or(QByteArray());
}

// The newest first. A file that was half written when the program ended is among them, and has an ending.
QFileInfoList keptIn(const QDir &folder)
{
    const QString hash = QString("[0-9a-f]").repeated(64);
    return folder.entryInfoList({hash, hash + ".*"}, QDir::Files, QDir::Time);
}

// Must run on m_writer, as a file with an ending could otherwise be one that is just being
// written. Removed files stay in the sum: if the newest take 198 MB, the next one of 5 MB goes,
// and so does everything older.
void removeOldest(const QDir &folder)
{
    qint64 bytes = 0;
    for (const QFileInfo &kept : keptIn(folder)) {
        bytes += kept.size();
        const bool isHalf = !kept.suffix().isEmpty();
        if (bytes > keptBytes || isHalf)
            QFile::remove(kept.filePath());
    }
}

bool isWebAddress(const QUrl &address)
{
    return address.isValid() && (address.scheme() == "https" || address.scheme() == "http") &&
           !address.host().isEmpty();
}

} // namespace

QString PictureWish::key() const
{
    // The address must stay last, behind a space, since drop() finds keys by their end. A square
    // of 40 pixels has the key "40 40 1 0 0 ", then asset or emoji, a space and the address.
    const QString look =
        QString("%1 %2 %3 %4 %5 ").arg(size.width()).arg(size.height()).arg(cover).arg(radius).arg(moves);
    return look + asset + emoji + u' ' + address;
}

Pictures::Pictures(HttpClient &http, Clock &clock, const QString &folder, const QUrl &service)
    : m_http(http), m_clock(clock), m_service(service), m_folder(folder), m_decoded(decodedKilobytes),
      m_moving(std::make_unique<MovingPictures>(*this))
{
    m_writer.setMaxThreadCount(1);
    m_decoders.setMaxThreadCount(decodersAtOnce);
    m_emojiPainter.setMaxThreadCount(1);
    // When the thread ends, the memory is freed in which the font has kept each emoji.
    m_emojiPainter.setExpiryTimeout(200);
    m_folder.mkpath(".");
    // Private photos are among them, and the folders above may be open to other users of the computer.
    QFile::setPermissions(m_folder.path(), QFile::ReadOwner | QFile::WriteOwner | QFile::ExeOwner);
    tidyUp();
}

// Stands here because the unique_ptr needs the whole type of MovingPictures to delete it. m_moving
// is the last member and so goes first, while the pools still exist.
Pictures::~Pictures() = default;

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
    // With three retries the waits are 250, 500 and 1000 ms. The drop makes the next try fetch the
    // file instead of reading the stored one again.
    for (int retry = 0; image.isNull() && retry < retries; ++retry) {
        co_await m_clock.sleep(250ms * (1 << retry));
        drop(wish.address);
        image = co_await m_images.result(wish.key(), once);
    }
    co_return image;
}

Task<QImage> Pictures::decoded(PictureWish wish)
{
    QImage image;
    if (!wish.emoji.isEmpty()) {
        const auto draw = [wish] { return drawEmoji(wish.emoji, wish.size); };
        image = co_await inBackground(m_emojiPainter, draw);
    } else if (wish.moves) {
        const auto moving = co_await m_moving->open(wish);
        image = moving ? moving->present() : QImage();
    } else {
        const QByteArray bytes = co_await file(wish);
        if (bytes.isEmpty())
            co_return QImage();
        // The job holds copies of the wish and the bytes, and its PictureFile lives on one thread
        // only.
        const auto read = [wish, bytes] { return PictureFile(bytes, wish).next(); };
        image = co_await inBackground(m_decoders, read);
    }
    // An image of 1000x1000 pixels with 4 bytes each costs 3906 of the 65536 kilobytes. Tiny ones
    // would cost 0 and never fill the cache, hence the 1. The cache owns its copy and may delete
    // it at once, so the local image is returned.
    if (image.isNull())
        drop(wish.address); // a file that can't be read isn't kept
    else
        m_decoded.insert(wish.key(), new QImage(image), std::max<qsizetype>(1, image.sizeInBytes() / 1024));
    co_return image;
}

Task<QByteArray> Pictures::file(PictureWish wish)
{
    // An asset goes before an address, and is read from its path without the folder of kept files.
    if (wish.asset.isEmpty())
        co_return co_await file(wish.address);
    const auto read = [path = assets::path(wish.asset)] { return content(path); };
    co_return co_await inBackground(m_decoders, read);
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
        // Younger than a week, the stored file is the answer and nothing is requested. An older
        // one remains in `kept` in case the request brings nothing.
        const qint64 age = stored.lastModified().msecsTo(m_clock.now());
        if (!kept.isEmpty() && age < std::chrono::milliseconds(freshFor).count())
            co_return kept;
    }
    try {
        const HttpRequest request{
            .address = url, .longestReply = largestFile, .onlyPublic = true, .service = m_service};
        const auto reply = co_await sendPatiently(m_clock, m_http, request, fetchLimit);
        // Any other reply leaves the stored file as it is, so the next call asks again.
        if (reply && reply->status == 200 && !reply->body.isEmpty()) {
            m_fetchedBytes += reply->body.size();
            // Cleaning lists the whole folder, so it waits for 50 MB of new files. Until then the
            // folder may outgrow its limit by about that much.
            if (m_fetchedBytes > keptBytes / 4)
                tidyUp();
            // The reply doesn't wait for the disk. The job has its own copies and uses nothing of
            // this object.
            m_writer.start([name = place(address), body = reply->body, now = m_clock.now()] {
                writeWholeFile(name, body, forItsUserAlone, now);
            });
            co_return reply->body;
        }
    } catch (const FailureError &) {
    }
    co_return kept; // better an old picture than none
}

void Pictures::drop(const QString &address)
{
    // Keys of assets and emoji end with a space and no address, so an empty one would match them
    // all.
    if (address.isEmpty())
        return;
    const QString name = place(address);
    // Removed at once, so that a load that starts right after this doesn't find it.
    QFile::remove(name);
    // Again behind the writing of that file, which may not be done yet.
    m_writer.start([name] { QFile::remove(name); });
    const QString end = ' ' + address; // as PictureWish::key() puts it there
    // One address can be there in several sizes and shapes, and all of them go. keys() is a list
    // of its own, so removing while going through it is fine.
    for (const QString &key : m_decoded.keys()) {
        if (key.endsWith(end))
            m_decoded.remove(key);
    }
}

void Pictures::forgetAll()
{
    m_decoded.clear();
    // Files whose writing was queued before this are written first, and then deleted with the
    // others.
    m_writer.start([folder = m_folder] {
        for (const QFileInfo &kept : keptIn(folder))
            QFile::remove(kept.filePath());
    });
}

// The file's name is a hash, as the address may carry a token.
QString Pictures::place(const QString &address) const
{
    // SHA-256 in hex gives the 64 digits that keptIn() looks for. Another form of name would
    // escape the cleaning and forgetAll().
    return m_folder.filePath(
        QString::fromLatin1(QCryptographicHash::hash(address.toUtf8(), QCryptographicHash::Sha256).toHex()));
}
