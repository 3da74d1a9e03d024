// Turns a picture into a file that the service accepts as a sticker.
#pragma once

#include "ui/CopiedPicture.h"

struct StickerFile {
    QString name;
    QByteArray bytes;
};

// Small and animated pictures stay as they are. Of others the longer side becomes 512 pixels. Agreed: also when it was
// shorter. What a camera notes in the file, such as the place, is left out, so what can't be read gives an empty file. This
// may take a while.
StickerFile prepareStickerImage(const CopiedPicture &picture);
