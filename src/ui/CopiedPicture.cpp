#include "CopiedPicture.h"

#include <QClipboard>
#include <QGuiApplication>
#include <QMimeData>

// Programs copy a picture in several kinds. The first ones can move.
static const QStringList kinds = {"image/gif", "image/webp", "image/png", "image/jpeg"};

bool CopiedPicture::isAtHand()
{
    const QMimeData *copied = QGuiApplication::clipboard()->mimeData();
    return copied && !copied->hasText() && (copied->hasImage() || std::ranges::any_of(kinds, [&](const QString &kind) {
                                                return copied->hasFormat(kind);
                                            }));
}

CopiedPicture CopiedPicture::take()
{
    if (!isAtHand())
        return {};
    const QMimeData *copied = QGuiApplication::clipboard()->mimeData();
    for (const QString &kind : kinds) {
        if (const QByteArray bytes = copied->data(kind); !bytes.isEmpty())
            return {.type = kind, .bytes = bytes};
    }
    return {.pixels = copied->imageData().value<QImage>()};
}
