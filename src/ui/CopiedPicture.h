// A picture that lies on the clipboard, where there is no text to paste instead.
#pragma once

#include <QImage>

struct CopiedPicture {
    QString type = {};     // image/gif, image/webp, image/png or image/jpeg: the file as it was
    QByteArray bytes = {};
    QImage pixels = {};    // where only these are known

    bool isNone() const { return bytes.isEmpty() && pixels.isNull(); }

    static bool isAtHand();
    static CopiedPicture take();
};
