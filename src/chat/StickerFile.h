// Turns a picture into a file that the service accepts as a sticker.
#pragma once

#include "ui/CopiedPicture.h"

struct StickerFile {
    QString name;
    QByteArray bytes;
};

// Small and animated pictures stay as they are. Others are reduced to 512 pixels. This may take a while.
StickerFile prepareStickerImage(const CopiedPicture &picture);
