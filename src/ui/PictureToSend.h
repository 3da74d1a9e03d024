// Makes a picture of the user's own ready for others: upright, no larger than needed, and without what a camera notes
// in the file, such as the place.
//
//     const PictureToSend photo = co_await makePictureToSend(path, {1920, 1920});
#pragma once

#include "base/Task.h"

#include <QByteArray>
#include <QImage>
#include <QSize>
#include <QString>

class QImageReader;

struct PictureToSend {
    QByteArray bytes;
    QString ending; // ".png" of one that was a PNG, else ".jpg"
};

enum class PictureKind { Own, Jpeg }; // Own: a PNG stays one, so that it can be transparent

// Works on another thread. Throws FailureError: there is no such file, or it is no picture.
Task<PictureToSend> makePictureToSend(QString path, QSize most, int quality = 85, PictureKind kind = PictureKind::Own);

// Reads the picture upright and within this size. It is made smaller while reading where the format allows that, as a
// camera's picture takes 50 MB and more.
QImage readWithin(QImageReader &reader, QSize most);

// Copies only the pixels, in the colours of common screens. An image that was read also carries the notes in its file,
// and would write them into the next.
QImage withoutNotes(QImage image, bool mayBeClear);
