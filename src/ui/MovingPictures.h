// The pictures that move now, or moved a moment ago.
#pragma once

#include "MovingPicture.h"

class MovingPictures
{
public:
    explicit MovingPictures(Pictures &pictures);

    // Returns a picture without movement, too, as that can be told only by reading the file. Null when it can't be had.
    Task<std::shared_ptr<MovingPicture>> open(PictureWish wish);
    // False for a picture that wasn't read yet.
    bool isStill(const PictureWish &wish) const { return m_still.contains(wish.key()); }

    // How long a Lottie animation runs until it begins again. 0 for other files.
    Task<Clock::Duration> length(QString address);

private:
    Task<std::shared_ptr<MovingPicture>> read(PictureWish wish);

    Pictures &m_pictures;
    QThreadPool m_painter; // one thread, as a file must not be read by two at once
    MovingNeeds m_needs;
    QHash<QString, std::weak_ptr<MovingPicture>> m_open;
    QList<std::shared_ptr<MovingPicture>> m_latest; // kept for a while: rows of lists often come back into sight
    QSet<QString> m_still; // the keys of some that were read lately
    SharedWork<std::shared_ptr<MovingPicture>> m_opening;
};
