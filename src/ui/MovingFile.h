// A file that holds a moving picture: Lottie, GIF or WebP. It is read frame by frame, in just the size in which it is
// shown. Any thread may read it, but only one at a time.
#pragma once

#include "Pictures.h"

struct MovingFrame {
    QImage image = {}; // null when the frame can't be read
    Clock::Duration duration{0};
};

class MovingFile
{
public:
    // Null for a file that can't be shown.
    static std::shared_ptr<MovingFile> open(const QByteArray &bytes, const PictureWish &wish);

    MovingFile() = default;
    Q_DISABLE_COPY_MOVE(MovingFile)
    virtual ~MovingFile() = default;

    virtual int count() const = 0; // of frames; 1 for a picture that doesn't move
    virtual MovingFrame frame(int number) = 0;
    virtual qint64 openBytes() const { return 0; } // the memory that it takes as long as it is open
    virtual int mostSkipped() const = 0; // how many frames can be left out at once without making the next one slower
};
