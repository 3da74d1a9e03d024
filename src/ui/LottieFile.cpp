#include "LottieFile.h"

#include "Beat.h"
#include "LottieCheck.h"

#include <rlottie.h>

namespace {

constexpr int widest = 1280; // twice the width takes four times as long to draw

} // namespace

LottieFile::LottieFile(const QByteArray &bytes, const QSize &size)
{
    const CheckedLottie checked = checkLottie(bytes);
    if (checked.text.isEmpty())
        return;
    constexpr bool isCached = false; // the library would keep each file's content, beside our own frames of it
    m_animation = rlottie::Animation::loadFromData(checked.text.toStdString(), {}, {}, isCached);
    if (!m_animation)
        return;
    size_t width = 0;
    size_t height = 0;
    m_animation->size(width, height);
    m_size =
        QSize(int(width), int(height)).scaled(size.boundedTo({widest, widest}), Qt::KeepAspectRatio).expandedTo({1, 1});
    m_count = int(std::clamp<qint64>(checked.length / Beat::length, 1, qint64(m_animation->totalFrame())));
    m_frameDuration = checked.length / m_count;
}

LottieFile::~LottieFile() = default;

MovingFrame LottieFile::frame(int number)
{
    // A buffer may still be in use, as when all frames are kept. Then it must not be drawn on.
    const auto isFree = [](const QImage &buffer) { return buffer.isNull() || buffer.isDetached(); };
    QImage *buffer = std::ranges::find_if(m_buffers, isFree);
    if (buffer == m_buffers.end())
        *--buffer = {};
    if (buffer->isNull())
        *buffer = QImage(m_size, QImage::Format_ARGB32_Premultiplied);
    if (buffer->isNull())
        return {};
    buffer->fill(Qt::transparent);
    const rlottie::Surface surface(reinterpret_cast<uint32_t *>(buffer->bits()), size_t(m_size.width()),
                                   size_t(m_size.height()), size_t(buffer->bytesPerLine()));
    m_animation->renderSync(size_t(number) * m_animation->totalFrame() / size_t(m_count), surface);
    return {*buffer, m_frameDuration};
}
