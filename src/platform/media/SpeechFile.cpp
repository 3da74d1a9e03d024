/*
 * Encodes 16-bit samples as AAC and packs them into an MPEG-4 file held in memory.
 * writeSpeechFile() calls encode() with ever lower bit rates until the result is small enough.
 * Samples become frames, the encoder turns these into packets, and the muxer writes them through
 * the callbacks of MemoryFile. FFmpeg's objects are held by unique_ptr, so they are also released
 * when check() throws.
 */
#include "SpeechFile.h"

#include "base/Failure.h"

#include <cstring>
#include <memory>

extern "C" {
#include <libavcodec/avcodec.h>
#include <libavformat/avformat.h>
}

namespace {

// FFmpeg reports errors as negative numbers; other results are passed through, so calls can be
// wrapped in place.
int check(int result)
{
    if (result < 0)
        throw FailureError({.kind = Failure::Recording, .message = "the encoder answers " + QString::number(result)});
    return result;
}

template <typename T>
T *check(T *made)
{
    check(made ? 0 : AVERROR(ENOMEM));
    return made;
}

// A file in memory. Its table of contents is written last, and the places before it are filled in then.
class MemoryFile
{
public:
    MemoryFile()
    {
        constexpr int size = 4096;
        auto *buffer = static_cast<unsigned char *>(check(av_malloc(size)));
        m_io = check(avio_alloc_context(buffer, size, 1, this, nullptr, write, seek));
    }
    ~MemoryFile()
    {
        // The buffer is taken from the context, as FFmpeg may have replaced the one allocated at
        // the start. Freeing the context doesn't free it.
        av_freep(&m_io->buffer);
        avio_context_free(&m_io);
    }
    Q_DISABLE_COPY_MOVE(MemoryFile)

    AVIOContext *io() const { return m_io; }
    const QByteArray &content() const { return m_content; }

private:
    // Overwrites from the present place and grows the content only for what goes beyond its end:
    // 20 bytes at place 90 of 100 make it 110 long.
    static int write(void *self, uint8_t *bytes, int size)
    {
        auto *file = static_cast<MemoryFile *>(self);
        const qsizetype end = file->m_place + size;
        if (end > file->m_content.size())
            file->m_content.resize(end);
        std::memcpy(file->m_content.data() + file->m_place, bytes, size_t(size));
        file->m_place = end;
        return size;
    }
    static int64_t seek(void *self, int64_t offset, int whence)
    {
        auto *file = static_cast<MemoryFile *>(self);
        // FFmpeg asks for the size this way; the place must not move.
        if (whence == AVSEEK_SIZE)
            return file->m_content.size();
        const int64_t from = whence == SEEK_CUR ? file->m_place : whence == SEEK_END ? file->m_content.size() : 0;
        // Places beyond the end are refused, so write() never leaves a gap of undefined bytes.
        if (from + offset < 0 || from + offset > file->m_content.size())
            return AVERROR(EINVAL);
        return file->m_place = from + offset;
    }

    AVIOContext *m_io = nullptr;
    QByteArray m_content;
    qsizetype m_place = 0;
};

// FFmpeg's functions take the address of the pointer to set it to null. Here that is only the
// parameter, as unique_ptr has given up its own by then.
template <auto release>
struct Release {
    template <typename T>
    void operator()(T *object) const
    {
        release(&object);
    }
};
using Encoder = std::unique_ptr<AVCodecContext, Release<avcodec_free_context>>;
using Frame = std::unique_ptr<AVFrame, Release<av_frame_free>>;
using Packet = std::unique_ptr<AVPacket, Release<av_packet_free>>;
struct ReleaseFormat {
    void operator()(AVFormatContext *format) const { avformat_free_context(format); }
};
using Format = std::unique_ptr<AVFormatContext, ReleaseFormat>;

Encoder openEncoder(int bitRate)
{
    const AVCodec *codec = check(avcodec_find_encoder_by_name("aac"));
    Encoder encoder(check(avcodec_alloc_context3(codec)));
    encoder->bit_rate = bitRate;
    encoder->sample_rate = speechRate;
    encoder->sample_fmt = AV_SAMPLE_FMT_FLTP;
    // One tick is one sample, so a frame's pts is simply the index of its first sample.
    encoder->time_base = {1, speechRate};
    // MPEG-4 keeps the encoder's setup in the file's header instead of in the packets. The flag
    // must be set before the encoder is opened.
    encoder->flags |= AV_CODEC_FLAG_GLOBAL_HEADER;
    av_channel_layout_default(&encoder->ch_layout, 1);
    check(avcodec_open2(encoder.get(), codec, nullptr));
    return encoder;
}

Frame makeFrame(const AVCodecContext &encoder, const qint16 *samples, int count, int64_t place)
{
    Frame frame(check(av_frame_alloc()));
    frame->format = encoder.sample_fmt;
    frame->sample_rate = encoder.sample_rate;
    frame->nb_samples = count;
    frame->pts = place;
    check(av_channel_layout_copy(&frame->ch_layout, &encoder.ch_layout));
    // Allocates by the format, the number of samples and the channel layout, so these must be set
    // before.
    check(av_frame_get_buffer(frame.get(), 0));
    auto *levels = reinterpret_cast<float *>(frame->data[0]);
    // Brings the samples into the range from -1 to just below 1: -32,768 becomes -1 and 16,384
    // becomes 0.5.
    for (int i = 0; i < count; ++i)
        levels[i] = float(samples[i]) / 32'768;
    return frame;
}

QByteArray encode(const std::vector<qint16> &samples, int bitRate)
{
    const Encoder encoder = openEncoder(bitRate);
    // Declared before the format, so that it is destroyed after it: the format writes through its
    // io().
    const MemoryFile file;
    AVFormatContext *made = nullptr;
    check(avformat_alloc_output_context2(&made, nullptr, "ipod", nullptr));
    const Format format(made);
    format->pb = file.io();
    AVStream *stream = check(avformat_new_stream(made, nullptr));
    stream->time_base = encoder->time_base;
    check(avcodec_parameters_from_context(stream->codecpar, encoder.get()));
    check(avformat_write_header(made, nullptr));

    const Packet packet(check(av_packet_alloc()));
    const auto pass = [&](const AVFrame *frame) {
        check(avcodec_send_frame(encoder.get(), frame));
        // A frame may yield no packet yet or several, as the encoder holds some sound back.
        while (avcodec_receive_packet(encoder.get(), packet.get()) == 0) {
            // Writing the header may have changed the stream's time base, so the packet's times
            // are converted.
            av_packet_rescale_ts(packet.get(), encoder->time_base, stream->time_base);
            check(av_interleaved_write_frame(made, packet.get()));
        }
    };
    const int whole = encoder->frame_size;
    const int count = int(samples.size());
    // With a frame size of 1,024, 2,500 samples make frames of 1,024, 1,024 and 452. Only the last
    // one may be shorter.
    for (int place = 0; place < count; place += whole)
        pass(makeFrame(*encoder, samples.data() + place, std::min(whole, count - place), place).get());
    // No frame means the end: the encoder gives out what it still holds. This must come before the
    // trailer.
    pass(nullptr);
    check(av_write_trailer(made));
    avio_flush(file.io());
    return file.content();
}

} // namespace

// Some sounds need more bits than were asked for.
QByteArray writeSpeechFile(const std::vector<qint16> &samples, qsizetype most)
{
    av_log_set_level(AV_LOG_ERROR);
    for (int bitRate = 32'000; bitRate >= 8'000; bitRate = bitRate * 3 / 4) {
        if (const QByteArray file = encode(samples, bitRate); file.size() <= most)
            return file;
    }
    throw FailureError({.kind = Failure::FileTooLarge, .message = "the recording is too long"});
}
