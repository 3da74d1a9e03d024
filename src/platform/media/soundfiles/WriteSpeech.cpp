#include "WriteSpeech.h"

#include "FFmpeg.h"
#include "platform/MediaSound.h"

using namespace ffmpeg;

namespace {

constexpr int speechRate = 22'050; // samples a second

struct ReleaseFormat {
    void operator()(AVFormatContext *format) const { avformat_free_context(format); }
};
using Format = std::unique_ptr<AVFormatContext, ReleaseFormat>;

Codec openEncoder(int bitRate)
{
    const AVCodec *codec = check(avcodec_find_encoder_by_name("aac"));
    Codec encoder(check(avcodec_alloc_context3(codec)));
    encoder->bit_rate = bitRate;
    encoder->sample_rate = speechRate;
    encoder->sample_fmt = AV_SAMPLE_FMT_FLTP;
    encoder->time_base = {1, speechRate};
    encoder->flags |= AV_CODEC_FLAG_GLOBAL_HEADER;
    av_channel_layout_default(&encoder->ch_layout, 1);
    check(avcodec_open2(encoder.get(), codec, nullptr));
    return encoder;
}

std::vector<float> convert(const std::vector<qint16> &samples)
{
    const Converter converter =
        makeConverter({1, AV_SAMPLE_FMT_S16, MediaSound::sampleRate}, {1, AV_SAMPLE_FMT_FLTP, speechRate});
    const int count = int(samples.size());
    std::vector<float> levels(size_t(check(swr_get_out_samples(converter.get(), count))));
    auto *out = reinterpret_cast<uint8_t *>(levels.data());
    const auto *in = reinterpret_cast<const uint8_t *>(samples.data());
    int written = check(swr_convert(converter.get(), &out, int(levels.size()), &in, count));
    out = reinterpret_cast<uint8_t *>(levels.data() + written);
    // The rest that the converter still holds.
    written += check(swr_convert(converter.get(), &out, int(levels.size()) - written, nullptr, 0));
    levels.resize(size_t(written));
    return levels;
}

Frame makeFrame(const AVCodecContext &encoder, const float *levels, int count, int64_t place)
{
    Frame frame(check(av_frame_alloc()));
    frame->format = encoder.sample_fmt;
    frame->sample_rate = encoder.sample_rate;
    frame->nb_samples = count;
    frame->pts = place;
    check(av_channel_layout_copy(&frame->ch_layout, &encoder.ch_layout));
    check(av_frame_get_buffer(frame.get(), 0));
    std::copy_n(levels, count, reinterpret_cast<float *>(frame->data[0]));
    return frame;
}

} // namespace

QByteArray writeSpeech(const std::vector<qint16> &samples, int bitRate)
{
    const Codec encoder = openEncoder(bitRate);
    const std::vector<float> levels = convert(samples);
    const MemoryFile file;
    AVFormatContext *made = nullptr;
    check(avformat_alloc_output_context2(&made, nullptr, "ipod", nullptr)); // FFmpeg's name for MPEG-4 with sound only
    const Format format(made);
    format->pb = file.io();
    AVStream *stream = check(avformat_new_stream(made, nullptr));
    stream->time_base = encoder->time_base;
    check(avcodec_parameters_from_context(stream->codecpar, encoder.get()));
    check(avformat_write_header(made, nullptr));

    const Packet packet(check(av_packet_alloc()));
    const auto pass = [&](const AVFrame *frame) {
        check(avcodec_send_frame(encoder.get(), frame));
        while (avcodec_receive_packet(encoder.get(), packet.get()) == 0) {
            av_packet_rescale_ts(packet.get(), encoder->time_base, stream->time_base);
            check(av_interleaved_write_frame(made, packet.get()));
        }
    };
    const int whole = encoder->frame_size;
    const int count = int(levels.size());
    for (int place = 0; place < count; place += whole)
        pass(makeFrame(*encoder, levels.data() + place, std::min(whole, count - place), place).get());
    pass(nullptr);
    check(av_write_trailer(made));
    avio_flush(file.io());
    return file.content();
}
