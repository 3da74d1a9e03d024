// A picture of the user's own as others get it: upright, not larger than is of use, and free of all that a camera writes
// beside it, such as the place.
//
//     const PictureToSend photo = co_await makePictureToSend(path, {1920, 1920});
#pragma once

#include "base/Task.h"

#include <QByteArray>
#include <QSize>
#include <QString>

struct PictureToSend {
    QByteArray bytes;
    QString ending; // ".png" of one that was a PNG, else ".jpg"
};

enum class PictureKind { Own, Jpeg };

// Away from the interface. Throws FailureError: there is no such file, or it is no picture.
Task<PictureToSend> makePictureToSend(QString path, QSize most, int quality = 85, PictureKind kind = PictureKind::Own);
