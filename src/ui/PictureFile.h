// A picture's file as it came from somewhere, read in just the size in which it is shown: once, or frame by frame when
// it moves (GIF, WebP). Any thread may read it, but only one at a time.
#pragma once

#include "Pictures.h"

#include <QBuffer>
#include <QImageReader>

class PictureFile
{
public:
    PictureFile(QByteArray bytes, PictureWish wish);

    // The number of frames: 1 unless it moves, and 0 for a file that can't be shown.
    int count() const { return !m_reader ? 0 : m_moves ? std::max(1, m_reader->imageCount()) : 1; }
    qint64 wholeBytes() const { return m_wholeBytes; } // what a decoded frame takes before it is made smaller

    // The next frame; after the last one the first again. Null when it can't be read.
    QImage next();

    // How long the latest frame is to be shown.
    Clock::Duration delay() const;

private:
    void begin();
    QImage fitted(QImage image) const;

    QByteArray m_bytes;
    const PictureWish m_wish;
    QBuffer m_buffer{&m_bytes};
    std::unique_ptr<QImageReader> m_reader; // null for a file that can't be shown
    QSize m_shown;
    bool m_moves = false;
    qint64 m_wholeBytes = 0;
    bool m_hasBegun = false;
};
