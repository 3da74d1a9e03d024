// The pictures that move now, or did a moment ago.
#pragma once

#include "MovingPicture.h"

class MovingPictures
{
public:
    explicit MovingPictures(Pictures &pictures);

    // Also one that stands still: that shows only when it is read. Nothing when it can't be had.
    Task<std::shared_ptr<MovingPicture>> open(PictureWish wish);
    bool isStill(const PictureWish &wish) const { return m_still.contains(wish.key()); } // as far as we know

    // How long a Lottie animation goes on until it begins anew. 0 for all else.
    Task<Clock::Duration> length(QString address);

private:
    Task<std::shared_ptr<MovingPicture>> opened(PictureWish wish);

    Pictures &m_pictures;
    QThreadPool m_painter; // one thread: what is read is read by one at a time
    MovingNeeds m_needs;
    QHash<QString, std::weak_ptr<MovingPicture>> m_open;
    QList<std::shared_ptr<MovingPicture>> m_latest; // rows come back soon
    QSet<QString> m_still; // the keys of some that were read lately
    SharedWork<std::shared_ptr<MovingPicture>> m_opening;
};
