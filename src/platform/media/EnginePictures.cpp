/*
 * Carries camera pictures between the engine's messages and Qt's QVideoFrame, in both directions.
 * A received frame is copied by take(), kept in m_newest under m_lock, and fetched by
 * showNewest(), which runs on the engine object's thread and hands it to m_show. As m_newest holds
 * a single picture, a slow receiver skips pictures instead of falling behind. The other way,
 * capture() describes a picture to the engine by the addresses of its memory, so that memory has
 * to stay mapped until the request has been made.
 */
#include "EnginePictures.h"

#include "platform/MediaRoom.h"

#include <QImage>

#include <algorithm>
#include <cstring>

#ifdef __GLIBC__
#include <malloc.h>
#endif

using namespace fields;

namespace {

// A picture takes up to 1.5 MB. Normally the C library returns so large a block to the system each time and asks for it
// anew, thirty times a second, which costs more than everything else that is done with a picture here.
void keepMemoryForPictures()
{
#ifdef __GLIBC__
    // Blocks below 4 MB now come from the heap, where a new picture can reuse the memory of an
    // earlier one.
    mallopt(M_MMAP_THRESHOLD, 4 << 20);
    // Up to 16 MB of free memory at the heap's end are kept, else freeing a picture could still
    // return it to the system.
    mallopt(M_TRIM_THRESHOLD, 16 << 20);
#endif
}

QVideoFrame::RotationAngle rotationOf(quint64 quarters)
{
    // The remainder keeps the result within Qt's four angles: 3 gives 270 degrees, 5 gives 90.
    return QVideoFrame::RotationAngle(90 * (quarters % 4));
}

// Copies a received picture: three planes, one for brightness and two of half the size for colour.
QVideoFrame copy(const ProtoReader &info)
{
    const QSize size(int(info.number(VideoBufferInfo::Width)), int(info.number(VideoBufferInfo::Height)));
    const auto planes = info.messages(VideoBufferInfo::Components);
    QVideoFrame picture(QVideoFrameFormat(size, QVideoFrameFormat::Format_YUV420P));
    // The mapping is tried last, so an early return leaves nothing mapped. The invalid picture
    // makes take() drop the frame.
    if (info.number(VideoBufferInfo::Type) != engine::I420 || planes.size() != 3 ||
        !picture.map(QVideoFrame::WriteOnly))
        return {};
    for (int plane = 0; plane < 3; ++plane) {
        const auto *from = reinterpret_cast<const uchar *>(planes[plane].number(ComponentInfo::DataPtr));
        const auto stride = int(planes[plane].number(ComponentInfo::Stride));
        // Halves are rounded up, as an odd last row or column has colour, too: 361 rows of
        // brightness go with 181 of colour.
        const int height = plane == 0 ? size.height() : (size.height() + 1) / 2;
        const int width = plane == 0 ? size.width() : (size.width() + 1) / 2;
        // Rows are copied one by one because the engine and Qt may pad them differently.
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
    const ProtoReader info = frame.message(FrameReceived::Buffer).message(Owned::Info);
    // Tested before copy() reserves memory for the picture. The longer side counts, so upright
    // pictures are measured like wide ones.
    if (std::max(info.number(VideoBufferInfo::Width), info.number(VideoBufferInfo::Height)) > MediaRoom::longestPicture)
        return later(&EnginePictures::refuseAll);
    QVideoFrame picture = copy(info);
    if (!picture.isValid())
        return;
    picture.setRotationAngle(rotationOf(frame.number(FrameReceived::Rotation)));

    const std::lock_guard lock(m_lock);
    // A valid picture here means that showNewest() is already queued and will find the new one
    // instead. Three frames that come before it runs lead to one call, with the third.
    const bool isAwaited = m_newest.isValid();
    m_newest = picture;
    if (!isAwaited)
        later(&EnginePictures::showNewest);
}

void EnginePictures::later(void (EnginePictures::*act)())
{
    // The queued call holds only a weak pointer, so it does nothing once this object is gone. That
    // requires the object to be owned by a shared_ptr.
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
        // Leaving an invalid picture behind lets the next take() queue a call again.
        picture = std::exchange(m_newest, {});
    }
    // Called without the lock, so that take() needn't wait while the picture is shown.
    m_show(picture);
}

void capture(const MediaEngine &engine, quint64 source, const QVideoFrame &picture)
{
    const QVideoFrameFormat::PixelFormat format = picture.pixelFormat();
    const bool isPlanar = format == QVideoFrameFormat::Format_YUV420P || format == QVideoFrameFormat::Format_NV12;
    // This and `image` are declared out here because `buffer` holds only addresses into them,
    // which must outlast the branches.
    QVideoFrame planes = picture;
    QImage image;
    ProtoWriter buffer;
    if (isPlanar) {
        if (!planes.map(QVideoFrame::ReadOnly))
            return;
        const auto type = format == QVideoFrameFormat::Format_NV12 ? engine::Nv12 : engine::I420;
        buffer.add(VideoBufferInfo::Type, int(type))
            .add(VideoBufferInfo::Width, picture.width())
            .add(VideoBufferInfo::Height, picture.height())
            .add(VideoBufferInfo::DataPtr, quintptr(planes.bits(0)));
        // NV12 has two planes, with both colour parts in the second, and YUV420P has three.
        for (int plane = 0; plane < planes.planeCount(); ++plane) {
            buffer.add(VideoBufferInfo::Components, ProtoWriter()
                                                        .add(ComponentInfo::DataPtr, quintptr(planes.bits(plane)))
                                                        .add(ComponentInfo::Stride, planes.bytesPerLine(plane))
                                                        .add(ComponentInfo::Size, planes.mappedBytes(plane)));
        }
    } else {
        // All other formats are converted to RGBA, which has a single plane and needs no
        // components.
        image = picture.toImage().convertToFormat(QImage::Format_RGBA8888);
        if (image.isNull())
            return;
        buffer.add(VideoBufferInfo::Type, int(engine::Rgba))
            .add(VideoBufferInfo::Width, image.width())
            .add(VideoBufferInfo::Height, image.height())
            .add(VideoBufferInfo::DataPtr, quintptr(image.constBits()))
            .add(VideoBufferInfo::Stride, image.bytesPerLine());
    }

    using std::chrono::microseconds;
    const auto now = std::chrono::steady_clock::now().time_since_epoch();
    // A planar picture is sent unturned with its angle in quarters, so 270 degrees become 3. A
    // converted one is sent with 0, as toImage() has turned it already.
    const auto captured =
        ProtoWriter()
            .add(CaptureVideoRequest::Source, source)
            .add(CaptureVideoRequest::Buffer, buffer)
            .add(CaptureVideoRequest::TimestampUs, std::chrono::duration_cast<microseconds>(now).count())
            .add(CaptureVideoRequest::Rotation, isPlanar ? int(picture.rotationAngle()) / 90 : 0);
    engine.request(engine::captureVideo, captured);
    if (isPlanar)
        planes.unmap();
}
