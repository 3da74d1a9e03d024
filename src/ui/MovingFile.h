// A file that holds a moving picture: Lottie, GIF or WebP. It is read frame by frame, in just the size in which it is
// shown; on any thread, but by one at a time.
#pragma once

#include "Pictures.h"

struct MovingFrame {
    QImage image = {}; // none when it can't be read
    Clock::Duration stands{0};
};

class MovingFile
{
public:
    // Nothing when it is nothing that we show.
    static std::shared_ptr<MovingFile> open(const QByteArray &bytes, const PictureWish &wish);

    MovingFile() = default;
    Q_DISABLE_COPY_MOVE(MovingFile)
    virtual ~MovingFile() = default;

    virtual int count() const = 0; // 1: it stands still
    virtual MovingFrame frame(int number) = 0;
    virtual int mostSkipped() const = 0; // between two of them, without making it slower
};
