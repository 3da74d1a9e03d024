// A picture's file as it came from somewhere, read in just the size in which it is shown: once, or frame by frame when
// it moves (GIF, WebP). May be used on any thread, by one at a time.
#pragma once

#include "Pictures.h"

#include <QBuffer>
#include <QImageReader>

class PictureFile
{
public:
    PictureFile(QByteArray bytes, PictureWish wish);

    // Its frames: one, unless it moves. None when it is nothing that we show.
    int count() const { return !m_reader ? 0 : m_reader->supportsAnimation() ? std::max(1, m_reader->imageCount()) : 1; }

    // The next frame; behind the last one it begins anew. Nothing when it can't be read.
    QImage next();

    // How long the latest one stands.
    Clock::Duration delay() const;

private:
    void begin();
    QImage fitted(QImage image) const;

    QByteArray m_bytes;
    const PictureWish m_wish;
    QBuffer m_buffer{&m_bytes};
    std::unique_ptr<QImageReader> m_reader; // none when it is nothing that we show
    QSize m_shown;
    bool m_hasBegun = false;
};
