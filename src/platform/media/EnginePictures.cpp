#include "EnginePictures.h"

#include "platform/MediaRoom.h"

#include <QImage>

#include <algorithm>
#include <cstring>

#ifdef __GLIBC__
#include <malloc.h>
#endif

namespace {

// A picture takes up to 1.5 MB. Normally the C library returns so large a block to the system each time and asks for it
// anew, thirty times a second, which costs more than everything else that is done with a picture here.
void keepMemoryForPictures()
{
#ifdef __GLIBC__
    mallopt(M_MMAP_THRESHOLD, 4 << 20);
    mallopt(M_TRIM_THRESHOLD, 16 << 20);
#endif
}

QVideoFrame::RotationAngle rotationOf(quint64 quarters)
{
    return QVideoFrame::RotationAngle(90 * (quarters % 4));
}

// Copies a received picture: three planes, one for brightness and two of half the size for colour.
QVideoFrame copy(const ProtoReader &info)
{
    const QSize size(int(info.number(2)), int(info.number(3)));
    const auto planes = info.messages(7);
    QVideoFrame picture(QVideoFrameFormat(size, QVideoFrameFormat::Format_YUV420P));
    if (info.number(1) != engine::I420 || planes.size() != 3 || !picture.map(QVideoFrame::WriteOnly))
        return {};
    for (int plane = 0; plane < 3; ++plane) {
        const auto *from = reinterpret_cast<const uchar *>(planes[plane].number(1));
        const auto stride = int(planes[plane].number(2));
        const int height = plane == 0 ? size.height() : (size.height() + 1) / 2;
        const int width = plane == 0 ? size.width() : (size.width() + 1) / 2;
        for (int row = 0; row < height; ++row)
            std::memcpy(picture.bits(plane) + row * picture.bytesPerLine(plane), from + row * stride, size_t(width));
    }
    picture.unmap();
    return picture;
}

} // namespace

EnginePictures::EnginePictures(MediaEngine &engine, std::function<void(const QVideoFrame &)> show,
                               std::function<void()> refuse)
    : m_engine(engine), m_show(std::move(show)), m_refuse(std::move(refuse))
{
    keepMemoryForPictures();
}

void EnginePictures::take(const ProtoReader &frame)
{
    const ProtoReader info = frame.message(1).message(2);
    if (std::max(info.number(2), info.number(3)) > MediaRoom::longestPicture)
        return later(&EnginePictures::refuseAll);
    QVideoFrame picture = copy(info);
    if (!picture.isValid())
        return;
    picture.setRotationAngle(rotationOf(frame.number(3)));

    const std::lock_guard lock(m_lock);
    const bool isAwaited = m_newest.isValid();
    m_newest = picture;
    if (!isAwaited)
        later(&EnginePictures::showNewest);
}

void EnginePictures::later(void (EnginePictures::*act)())
{
    QMetaObject::invokeMethod(
        &m_engine,
        [pictures = weak_from_this(), act] {
            if (const auto present = pictures.lock())
                (present.get()->*act)();
        },
        Qt::QueuedConnection);
}

void EnginePictures::showNewest()
{
    QVideoFrame picture;
    {
        const std::lock_guard lock(m_lock);
        picture = std::exchange(m_newest, {});
    }
    m_show(picture);
}

void capture(const MediaEngine &engine, quint64 source, const QVideoFrame &picture)
{
    const QVideoFrameFormat::PixelFormat format = picture.pixelFormat();
    const bool isPlanar = format == QVideoFrameFormat::Format_YUV420P || format == QVideoFrameFormat::Format_NV12;
    QVideoFrame planes = picture;
    QImage image;
    ProtoWriter buffer;
    if (isPlanar) {
        if (!planes.map(QVideoFrame::ReadOnly))
            return;
        buffer.add(1, int(format == QVideoFrameFormat::Format_NV12 ? engine::Nv12 : engine::I420));
        buffer.add(2, picture.width()).add(3, picture.height()).add(4, quintptr(planes.bits(0)));
        for (int plane = 0; plane < planes.planeCount(); ++plane) {
            buffer.add(7, ProtoWriter()
                              .add(1, quintptr(planes.bits(plane)))
                              .add(2, planes.bytesPerLine(plane))
                              .add(3, planes.mappedBytes(plane)));
        }
    } else {
        image = picture.toImage().convertToFormat(QImage::Format_RGBA8888);
        if (image.isNull())
            return;
        buffer.add(1, int(engine::Rgba)).add(2, image.width()).add(3, image.height());
        buffer.add(4, quintptr(image.constBits())).add(6, image.bytesPerLine());
    }

    const auto now = std::chrono::steady_clock::now().time_since_epoch();
    engine.request(engine::captureVideo, ProtoWriter()
                                             .add(1, source)
                                             .add(2, buffer)
                                             .add(3, std::chrono::duration_cast<std::chrono::microseconds>(now).count())
                                             .add(4, isPlanar ? int(picture.rotationAngle()) / 90 : 0));
    if (isPlanar)
        planes.unmap();
}
