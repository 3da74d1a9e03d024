// Makes FFmpeg's objects delete themselves, and turns its errors into exceptions.
#pragma once

#include <QByteArray>

#include <memory>
#include <stdexcept>

extern "C" {
#include <libavcodec/avcodec.h>
#include <libavformat/avformat.h>
#include <libswresample/swresample.h>
}

namespace ffmpeg {

inline int check(int result)
{
    if (result < 0)
        throw std::runtime_error("FFmpeg answers " + std::to_string(result));
    return result;
}

template <typename T>
T *check(T *made)
{
    check(made ? 0 : AVERROR(ENOMEM));
    return made;
}

template <auto release>
struct Release {
    template <typename T>
    void operator()(T *object) const
    {
        release(&object);
    }
};
using Codec = std::unique_ptr<AVCodecContext, Release<avcodec_free_context>>;
using Frame = std::unique_ptr<AVFrame, Release<av_frame_free>>;
using Packet = std::unique_ptr<AVPacket, Release<av_packet_free>>;
using Converter = std::unique_ptr<SwrContext, Release<swr_free>>;

struct Layout {
    int channels;
    AVSampleFormat format;
    int rate; // samples a second
    bool operator==(const Layout &) const = default;
};
Converter makeConverter(const Layout &from, const Layout &to);

// A file in memory, which FFmpeg reads or writes.
class MemoryFile
{
public:
    explicit MemoryFile(QByteArray content = {});
    ~MemoryFile();
    Q_DISABLE_COPY_MOVE(MemoryFile)

    AVIOContext *io() const { return m_io; }
    const QByteArray &content() const { return m_content; }

private:
    static int read(void *self, uint8_t *bytes, int size);
    template <typename Byte> // constant since FFmpeg 7
    static int write(void *self, Byte *bytes, int size);
    static int64_t seek(void *self, int64_t offset, int whence);

    AVIOContext *m_io = nullptr;
    QByteArray m_content;
    qsizetype m_place = 0;
};

} // namespace ffmpeg
