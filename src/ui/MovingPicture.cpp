/*
 * Paces one animation. A step picks the next frame, has it drawn on the painter's thread, sleeps
 * until the beat on which it is due, and only then makes it the present one. Memory for kept
 * frames is taken from the shared budget at construction and given back at destruction.
 */
#include "MovingPicture.h"

#include "Beat.h"
#include "base/Background.h"

using namespace std::chrono_literals;

namespace {

constexpr auto longestDelay = 500ms; // after a longer pause the animation goes on where it was, and doesn't catch up

// All frames or none: 50 frames of 400 kB need 20 MB, and with less than that free the result is
// 0.
qint64 bytesToKeep(const MovingNeeds &needs, const MovingFile &file, const QImage &frame)
{
    const qint64 bytes = frame.sizeInBytes() * file.count();
    return bytes <= needs.freeBytes ? bytes : 0;
}

} // namespace

MovingPicture::MovingPicture(MovingNeeds &needs, std::shared_ptr<MovingFile> file, const MovingFrame &first)
    : m_needs(needs), m_file(std::move(file)), m_keptBytes(bytesToKeep(needs, *m_file, first.image)), m_present(first),
      m_due(needs.clock.elapsed() + first.duration)
{
    m_needs.freeBytes -= m_keptBytes;
    if (m_keptBytes > 0) {
        m_kept.resize(m_file->count());
        m_kept[0] = first;
    }
}

MovingPicture::~MovingPicture()
{
    m_needs.freeBytes += m_keptBytes;
}

Task<QImage> MovingPicture::next()
{
    const std::function<Task<QImage>()> once = [this] { return step(); };
    co_return co_await m_steps.result({}, once);
}

Task<QImage> MovingPicture::step()
{
    Clock &clock = m_needs.clock;
    const Clock::Duration start = clock.elapsed();
    Clock::Duration due = start - m_due > longestDelay ? start : m_due;
    int number = m_number + 1;
    const Clock::Duration pace = m_present.duration < Beat::slow ? Beat::length : Beat::slow;
    const Clock::Duration beat = Beat::next(std::max(due, start), pace);
    // Frames whose time would be over when they are shown are left out.
    for (int skipped = 0; due + m_present.duration <= beat && skipped < m_file->mostSkipped(); ++skipped) {
        // With a beat 100 ms after `due` and frames of 40 ms, up to two are left out, as the third
        // would end at 120. The present duration stands for theirs, since they aren't read.
        due += m_present.duration;
        ++number;
    }
    number %= m_file->count();
    const MovingFrame frame = co_await draw(number);
    const Clock::Duration now = clock.elapsed();
    // The beat is reckoned anew, as drawing may have outlasted the one aimed at.
    co_await clock.sleep(Beat::next(std::max(due, now), pace) - now);
    m_number = number;
    m_present = frame;
    m_due = due + frame.duration;
    co_return frame.image;
}

Task<MovingFrame> MovingPicture::draw(int number)
{
    if (const MovingFrame kept = m_kept.value(number); !kept.image.isNull())
        co_return kept;
    // The work holds the file itself, so it doesn't depend on this picture's life.
    const auto work = [file = m_file, number] { return file->frame(number); };
    const MovingFrame frame = co_await inBackground(m_needs.painter, work);
    if (m_keptBytes > 0)
        m_kept[number] = frame;
    co_return frame;
}
