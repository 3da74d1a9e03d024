/*
 * Opens moving pictures by the key of their wish. One that is still alive is handed out again;
 * otherwise its bytes are fetched, its first frame is drawn on the painter's thread, and older
 * pictures are let go to make room.
 */
#include "MovingPictures.h"

#include "LottieCheck.h"
#include "base/Background.h"

#include <numeric>

namespace {

constexpr qint64 keptBytes = 32 * 1024 * 1024; // for the frames of all pictures together
constexpr int keptOpen = 12;
constexpr qint64 mostOpenBytes = 32 * 1024 * 1024;
constexpr int knownStill = 1000;

} // namespace

// Each picture refers to m_needs and writes to it when destroyed, so none may outlive this object.
MovingPictures::MovingPictures(Pictures &pictures)
    : m_pictures(pictures), m_needs{pictures.clock(), m_painter, keptBytes}
{
    m_painter.setMaxThreadCount(1);
}

Task<std::shared_ptr<MovingPicture>> MovingPictures::open(PictureWish wish)
{
    const std::function<Task<std::shared_ptr<MovingPicture>>()> once = [this, wish] { return read(wish); };
    co_return co_await m_opening.result(wish.key(), once);
}

Task<std::shared_ptr<MovingPicture>> MovingPictures::read(PictureWish wish)
{
    if (const auto open = m_open.value(wish.key()).lock())
        co_return open;
    const QByteArray bytes = co_await m_pictures.file(wish);
    const auto readFirst = [bytes, wish] {
        const auto file = MovingFile::open(bytes, wish);
        // The first frame shows whether the file can be read, and its size serves to reckon the
        // memory for all frames.
        return std::pair(file, file ? file->frame(0) : MovingFrame());
    };
    const auto [file, first] = co_await inBackground(m_painter, readFirst);
    if (first.image.isNull())
        co_return nullptr;
    if (file->count() == 1) {
        // Emptied as a whole when full. A forgotten key only makes isStill() false until that
        // picture is read again.
        if (m_still.size() >= knownStill)
            m_still.clear();
        m_still.insert(wish.key());
        co_return std::make_shared<MovingPicture>(m_needs, file, first);
    }
    const auto isTooMuch = [this, bytes = file->openBytes(), kept = first.image.sizeInBytes() * file->count()] {
        const auto add = [](qint64 sum, const auto &picture) { return sum + picture->openBytes(); };
        // The sum begins with the new file's own bytes, as if it were open already.
        return m_latest.size() >= keptOpen || kept > m_needs.freeBytes ||
               std::accumulate(m_latest.begin(), m_latest.end(), bytes, add) > mostOpenBytes;
    };
    // The one opened longest ago goes first. If an item still holds it, it lives on and frees no
    // memory yet, so the loop may go further. With the list empty, the new picture is let in
    // whatever its size.
    while (!m_latest.isEmpty() && isTooMuch())
        m_latest.removeLast();
    const auto moving = std::make_shared<MovingPicture>(m_needs, file, first);
    m_latest.prepend(moving);
    // Without this the table would keep an entry for each wish ever opened.
    m_open.removeIf(
        [](std::pair<const QString &, std::weak_ptr<MovingPicture> &> entry) { return entry.second.expired(); });
    m_open.insert(wish.key(), moving);
    co_return moving;
}

Task<Clock::Duration> MovingPictures::length(QString address)
{
    const QByteArray bytes = co_await m_pictures.file(address);
    const auto read = [bytes] { return checkLottie(bytes).length; };
    co_return co_await inBackground(m_painter, read);
}
