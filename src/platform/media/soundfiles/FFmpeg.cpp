#include "FFmpeg.h"

#include <cstring>

namespace ffmpeg {

Converter makeConverter(const Layout &from, const Layout &to)
{
    AVChannelLayout in = {}, out = {};
    av_channel_layout_default(&in, from.channels);
    av_channel_layout_default(&out, to.channels);
    SwrContext *made = nullptr;
    check(swr_alloc_set_opts2(&made, &out, to.format, to.rate, &in, from.format, from.rate, 0, nullptr));
    Converter converter(made);
    const double both[] = {1, 1};
    if (from.channels == 1 && to.channels == 2)
        check(swr_set_matrix(made, both, 1)); // the converter's own choice would make it quieter
    check(swr_init(made));
    return converter;
}

MemoryFile::MemoryFile(QByteArray content) : m_content(std::move(content))
{
    constexpr int size = 4096;
    auto *buffer = static_cast<unsigned char *>(check(av_malloc(size)));
    m_io = check(avio_alloc_context(buffer, size, m_content.isEmpty(), this, read, write, seek));
}

MemoryFile::~MemoryFile()
{
    av_freep(&m_io->buffer);
    avio_context_free(&m_io);
}

int MemoryFile::read(void *self, uint8_t *bytes, int size)
{
    auto *file = static_cast<MemoryFile *>(self);
    const auto taken = int(std::min<qsizetype>(size, file->m_content.size() - file->m_place));
    if (taken <= 0)
        return AVERROR_EOF;
    std::memcpy(bytes, file->m_content.constData() + file->m_place, size_t(taken));
    file->m_place += taken;
    return taken;
}

template <typename Byte>
int MemoryFile::write(void *self, Byte *bytes, int size)
{
    auto *file = static_cast<MemoryFile *>(self);
    const qsizetype end = file->m_place + size;
    if (end > file->m_content.size())
        file->m_content.resize(end);
    std::memcpy(file->m_content.data() + file->m_place, bytes, size_t(size));
    file->m_place = end;
    return size;
}

int64_t MemoryFile::seek(void *self, int64_t offset, int whence)
{
    auto *file = static_cast<MemoryFile *>(self);
    if (whence == AVSEEK_SIZE)
        return file->m_content.size();
    const int64_t from = whence == SEEK_CUR ? file->m_place : whence == SEEK_END ? file->m_content.size() : 0;
    if (from + offset < 0 || from + offset > file->m_content.size())
        return AVERROR(EINVAL);
    return file->m_place = from + offset;
}

} // namespace ffmpeg
