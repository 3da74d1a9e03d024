// A moving picture, for all who show it in the same size: each frame is drawn once, away from the interface and ahead of
// its time. It moves as long as somebody waits for its next frame; who can't be seen doesn't (see Sight.h).
#pragma once

#include "MovingFile.h"
#include "base/SharedWork.h"

#include <QThreadPool>

// What all of them share.
struct MovingNeeds {
    Clock &clock;
    QThreadPool &painter;
    qint64 freeBytes; // for frames that are kept
};

class MovingPicture
{
public:
    MovingPicture(MovingNeeds &needs, std::shared_ptr<MovingFile> file, const MovingFrame &first);
    Q_DISABLE_COPY_MOVE(MovingPicture)
    ~MovingPicture();

    bool moves() const { return m_file->count() > 1; }
    const QImage &present() const { return m_present.image; }

    // The one after the present one, when its time has come. None when the file can't be read on.
    Task<QImage> next();

private:
    Task<QImage> step();
    Task<MovingFrame> draw(int number);

    MovingNeeds &m_needs;
    const std::shared_ptr<MovingFile> m_file;
    const qint64 m_keptBytes; // 0: they would be too many, and are drawn each time
    QList<MovingFrame> m_kept;
    MovingFrame m_present;
    int m_number = 0;
    Clock::Duration m_due; // the end of the present one
    SharedWork<QImage> m_steps;
};
