// A moving picture, shared by all items that show it in the same size. Each frame is drawn once, in the background and
// ahead of its time. It moves as long as an item waits for the next frame; items that can't be seen don't (see
// Sight.h).
#pragma once

#include "MovingFile.h"
#include "base/SharedWork.h"

#include <QThreadPool>

// Shared by all moving pictures.
struct MovingNeeds {
    Clock &clock;
    QThreadPool &painter;
    qint64 freeBytes; // memory that is left for frames that are kept
};

class MovingPicture
{
public:
    MovingPicture(MovingNeeds &needs, std::shared_ptr<MovingFile> file, const MovingFrame &first);
    Q_DISABLE_COPY_MOVE(MovingPicture)
    ~MovingPicture();

    bool moves() const { return m_file->count() > 1; }
    qint64 openBytes() const { return m_file->openBytes(); }
    const QImage &present() const { return m_present.image; }

    // Waits until it is time for the next frame, and returns it. Null when the file can't be read on.
    Task<QImage> next();

private:
    Task<QImage> step();
    Task<MovingFrame> draw(int number);

    MovingNeeds &m_needs;
    const std::shared_ptr<MovingFile> m_file;
    const qint64 m_keptBytes; // 0 when the frames need too much memory: then each is drawn every time
    QList<MovingFrame> m_kept;
    MovingFrame m_present;
    int m_number = 0;
    Clock::Duration m_due; // when the present frame's time is over
    SharedWork<QImage> m_steps;
};
