#include "ReadSound.h"

#include "FFmpeg.h"
#include "Mpeg4Sound.h"
#include "platform/MediaSound.h"

#include <cstring>

using namespace ffmpeg;

namespace {

constexpr int fastest = 96'000; // highest rate of a file, in samples a second
constexpr int slowest = 7'350;

// Decodes packets into samples until there are enough.
class Samples
{
public:
    Samples(Codec decoder, int most)
        : m_decoder(std::move(decoder)), m_most(size_t(most) * MediaSound::sampleRate / 1000 * 2)
    {}

    // False when there are enough. A packet that can't be read is left out.
    bool take(const AVPacket *packet)
    {
        avcodec_send_packet(m_decoder.get(), packet);
        while (avcodec_receive_frame(m_decoder.get(), m_frame.get()) == 0 && m_samples.size() < m_most)
            append();
        return m_samples.size() < m_most;
    }

    void forget() { m_samples.clear(); }

    std::vector<qint16> finish()
    {
        take(nullptr);
        m_samples.resize(std::min(m_samples.size(), m_most));
        return std::move(m_samples);
    }

private:
    void append()
    {
        if (m_frame->sample_rate < slowest || m_frame->sample_rate > fastest)
            throw std::runtime_error("nobody records at such a rate");
        const Layout layout{m_frame->ch_layout.nb_channels, AVSampleFormat(m_frame->format), m_frame->sample_rate};
        if (!m_converter || layout != m_layout) // the layout may change in the middle of a file
            m_converter = makeConverter(m_layout = layout, {2, AV_SAMPLE_FMT_S16, MediaSound::sampleRate});
        const int room = check(swr_get_out_samples(m_converter.get(), m_frame->nb_samples));
        const size_t before = m_samples.size();
        m_samples.resize(before + size_t(room) * 2);
        auto *out = reinterpret_cast<uint8_t *>(m_samples.data() + before);
        const int written = check(swr_convert(
            m_converter.get(), &out, room, const_cast<const uint8_t **>(m_frame->extended_data), m_frame->nb_samples));
        m_samples.resize(before + size_t(written) * 2);
    }

    const Codec m_decoder;
    const size_t m_most;
    const Frame m_frame{check(av_frame_alloc())};
    Converter m_converter;
    Layout m_layout = {};
    std::vector<qint16> m_samples;
};

struct CloseFormat {
    void operator()(AVFormatContext *format) const { avformat_close_input(&format); }
};

} // namespace

std::vector<qint16> readNote(const QByteArray &file, int most)
{
    constexpr int samplesInFrame = 1024;
    const Mpeg4Sound sound = readMpeg4Sound(file, qsizetype(most) * fastest / samplesInFrame / 1000);
    if (sound.frames.isEmpty())
        throw std::runtime_error("no sound");
    const AVCodec *codec = check(avcodec_find_decoder(AV_CODEC_ID_AAC));
    Codec decoder(check(avcodec_alloc_context3(codec)));
    decoder->extradata =
        static_cast<uint8_t *>(check(av_mallocz(size_t(sound.setup.size()) + AV_INPUT_BUFFER_PADDING_SIZE)));
    decoder->extradata_size = int(sound.setup.size());
    std::memcpy(decoder->extradata, sound.setup.data(), size_t(sound.setup.size()));
    check(avcodec_open2(decoder.get(), codec, nullptr));

    Samples samples(std::move(decoder), most);
    for (const QByteArrayView &bytes : sound.frames) {
        const Packet packet(check(av_packet_alloc()));
        check(av_new_packet(packet.get(), int(bytes.size())));
        std::memcpy(packet->data, bytes.data(), size_t(bytes.size()));
        if (!samples.take(packet.get()))
            break;
        if (&bytes == &sound.frames.front())
            samples.forget(); // the first frame crackles, as each needs the one before it
    }
    return samples.finish();
}

std::vector<qint16> readOwnSound(const QByteArray &file, int most)
{
    const MemoryFile memory(file);
    AVFormatContext *made = check(avformat_alloc_context());
    made->pb = memory.io();
    check(avformat_open_input(&made, nullptr, av_find_input_format(file.startsWith("RIFF") ? "wav" : "mp3"), nullptr));
    const std::unique_ptr<AVFormatContext, CloseFormat> format(made);
    if (format->nb_streams == 0)
        throw std::runtime_error("no sound");
    const AVCodecParameters *parameters = format->streams[0]->codecpar;
    const AVCodec *codec = check(avcodec_find_decoder(parameters->codec_id));
    Codec decoder(check(avcodec_alloc_context3(codec)));
    check(avcodec_parameters_to_context(decoder.get(), parameters));
    check(avcodec_open2(decoder.get(), codec, nullptr));

    Samples samples(std::move(decoder), most);
    for (const Packet packet(check(av_packet_alloc())); av_read_frame(made, packet.get()) == 0;
         av_packet_unref(packet.get())) {
        if (!samples.take(packet.get()))
            break;
    }
    return samples.finish();
}
