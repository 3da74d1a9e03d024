#include "Mpeg4Sound.h"

#include <QtEndian>

namespace {

// Reads numbers from bytes. After the end it reads zeros.
class Reader
{
public:
    explicit Reader(QByteArrayView bytes) : m_bytes(bytes) {}

    template <typename Number>
    Number take()
    {
        const QByteArrayView bytes = take(sizeof(Number));
        return bytes.size() == sizeof(Number) ? qFromBigEndian<Number>(bytes.data()) : Number(0);
    }
    QByteArrayView take(quint64 size)
    {
        const auto taken = qsizetype(std::min(size, quint64(m_bytes.size())));
        const QByteArrayView result = m_bytes.first(taken);
        m_bytes = m_bytes.sliced(taken);
        return result;
    }
    bool isAtEnd() const { return m_bytes.isEmpty(); }

private:
    QByteArrayView m_bytes;
};

struct Box {
    QByteArrayView type, content;
};

Box takeBox(Reader &reader)
{
    quint64 size = reader.take<quint32>(), header = 8;
    const QByteArrayView type = reader.take(4);
    if (size == 1) {
        size = reader.take<quint64>();
        header = 16;
    } else if (size == 0) {
        size = std::numeric_limits<quint64>::max(); // the box reaches to the end of the file
    }
    return {type, reader.take(size > header ? size - header : 0)};
}

QByteArrayView find(QByteArrayView boxes, QByteArrayView type)
{
    for (Reader reader(boxes); !reader.isAtEnd();) {
        if (const Box box = takeBox(reader); box.type == type)
            return box.content;
    }
    return {};
}

// The content of a table, without its version.
Reader table(QByteArrayView boxes, QByteArrayView type)
{
    Reader reader(find(boxes, type));
    reader.take(4);
    return reader;
}

// How a sound has to be decoded is told by descriptors within each other: the decoder's is part of the stream's, and
// holds the setup.
enum class Descriptor : quint8 { Stream = 3, Decoder = 4, Setup = 5 };

// Reads one descriptor. Its length is written in up to four bytes, with seven bits in each.
QByteArrayView takeDescriptor(Reader &reader, Descriptor kind)
{
    if (Descriptor(reader.take<quint8>()) != kind)
        return {};
    quint32 length = 0;
    for (int place = 0; place < 4; ++place) {
        const auto byte = reader.take<quint8>();
        length = length << 7 | (byte & 0x7F);
        if (!(byte & 0x80))
            break;
    }
    return reader.take(length);
}

QByteArrayView findSetup(QByteArrayView tables)
{
    Reader kinds = table(tables, "stsd");
    kinds.take(4); // the number of kinds; we read the first
    const Box kind = takeBox(kinds);
    if (kind.type != "mp4a")
        return {};
    Reader sound(kind.content);
    sound.take(28); // what this box tells of the sound stands in the setup, too
    Reader streams = table(sound.take(std::numeric_limits<quint64>::max()), "esds");
    Reader stream(takeDescriptor(streams, Descriptor::Stream));
    constexpr quint8 dependsOnAnother = 0x80, hasAddress = 0x40, hasClock = 0x20, aac = 0x40;
    stream.take(2); // its number
    const auto flags = stream.take<quint8>();
    stream.take(flags & dependsOnAnother ? 2 : 0);
    if (flags & hasAddress)
        stream.take(stream.take<quint8>());
    stream.take(flags & hasClock ? 2 : 0);
    Reader decoder(takeDescriptor(stream, Descriptor::Decoder));
    const bool isAac = decoder.take<quint8>() == aac;
    decoder.take(12); // sizes and rates
    return isAac ? takeDescriptor(decoder, Descriptor::Setup) : QByteArrayView();
}

// Frames lie in chunks. One table tells where each chunk begins, one how many frames it holds, and one how long each
// is.
QList<QByteArrayView> findFrames(QByteArrayView file, QByteArrayView tables, qsizetype most)
{
    Reader sizes = table(tables, "stsz");
    const auto sameSize = sizes.take<quint32>();
    sizes.take(4);
    Reader counts = table(tables, "stsc");
    counts.take(4);
    const bool isLarge = !find(tables, "co64").isEmpty();
    Reader places = table(tables, isLarge ? "co64" : "stco");
    places.take(4);

    QList<QByteArrayView> frames;
    quint32 count = 0, nextChange = counts.take<quint32>();
    for (quint32 chunk = 1; !places.isAtEnd(); ++chunk) {
        if (chunk == nextChange) {
            count = counts.take<quint32>();
            counts.take(4);
            nextChange = counts.take<quint32>();
        }
        const quint64 place = isLarge ? places.take<quint64>() : places.take<quint32>();
        if (place >= quint64(file.size()))
            return frames;
        Reader content(file.sliced(qsizetype(place)));
        for (quint32 frame = 0; frame < count; ++frame) {
            const QByteArrayView bytes = content.take(sameSize ? sameSize : sizes.take<quint32>());
            if (bytes.isEmpty() || frames.size() == most)
                return frames;
            frames << bytes;
        }
    }
    return frames;
}

} // namespace

Mpeg4Sound readMpeg4Sound(QByteArrayView file, qsizetype most)
{
    const QByteArrayView movie = find(file, "moov");
    for (Reader tracks(movie); !tracks.isAtEnd();) {
        const Box track = takeBox(tracks);
        if (track.type != "trak")
            continue;
        const QByteArrayView tables = find(find(find(track.content, "mdia"), "minf"), "stbl");
        if (const QByteArrayView setup = findSetup(tables); !setup.isEmpty())
            return {setup, findFrames(file, tables, most)};
    }
    return {};
}
