// The picture on the clipboard. There is none when the clipboard also holds a text, which is pasted instead.
#pragma once

#include <QImage>

struct CopiedPicture {
    QString type = {};     // image/gif, image/webp, image/png or image/jpeg: the file as it was
    QByteArray bytes = {};
    QImage pixels = {};    // when the clipboard doesn't have the file

    bool isNone() const { return bytes.isEmpty() && pixels.isNull(); }

    static bool isAtHand();
    static CopiedPicture take();
};
