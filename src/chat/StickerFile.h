// A picture as the service takes it for a sticker.
#pragma once

#include "ui/CopiedPicture.h"

struct StickerFile {
    QString name;
    QByteArray bytes;
};

// Small ones, and those that move, stay as they are; others become 512 pixels long. May take a while.
StickerFile prepareStickerImage(const CopiedPicture &picture);
