/*
 * Chooses a reader by the first character of the bytes that isn't white space: a brace means
 * Lottie, whatever else goes to the film reader.
 */
#include "MovingFile.h"

#include "LottieFile.h"
#include "PictureFile.h"

namespace {

// GIF and WebP, whose frames build on each other, and pictures without movement.
class FilmFile : public MovingFile
{
public:
    FilmFile(const QByteArray &bytes, const PictureWish &wish)
        : m_file(std::in_place, bytes, wish), m_count(m_file->count())
    {}

    int count() const override { return m_count; }
    qint64 openBytes() const override { return m_file ? m_file->wholeBytes() : 0; }
    int mostSkipped() const override { return 1; }

    MovingFrame frame(int number) override
    {
        // Reading goes only forwards and counts on the file beginning again after its last frame.
        // With 10 frames, getting from 7 to 2 takes five reads: 8, 9, 0, 1 and 2. The same number
        // again reads nothing.
        while (m_number != number) {
            m_latest = {.image = m_file->next()};
            if (m_latest.image.isNull())
                return {};
            if (m_count > 1)
                m_latest.duration = m_file->delay();
            m_number = (m_number + 1) % m_count;
        }
        // The one frame stays in m_latest, so the file can go, and openBytes() falls to 0.
        if (m_count == 1)
            m_file.reset();
        return m_latest;
    }

private:
    std::optional<PictureFile> m_file; // closed when there is nothing more to read
    const int m_count;
    int m_number = -1; // the latest frame's number
    MovingFrame m_latest;
};

} // namespace

std::shared_ptr<MovingFile> MovingFile::open(const QByteArray &bytes, const PictureWish &wish)
{
    std::shared_ptr<MovingFile> file;
    if (bytes.trimmed().startsWith('{'))
        file = std::make_shared<LottieFile>(bytes, wish.size);
    else
        file = std::make_shared<FilmFile>(bytes, wish);
    return file->count() > 0 ? file : nullptr;
}
