#include "CopiedPicture.h"

#include <QClipboard>
#include <QFile>
#include <QGuiApplication>
#include <QMimeData>
#include <QMimeDatabase>
#include <QUrl>

// Programs copy a picture in several kinds. The first ones can move.
static const QStringList pictures = {"image/gif", "image/webp", "image/png", "image/jpeg"};
static const QString pixelsAlone = "application/x-qt-image";
static const QString files = "text/uri-list";

static const QMimeData *clipboard()
{
    return QGuiApplication::clipboard()->mimeData();
}

// Its kind follows from what is in it, whatever its name says.
static CopiedPicture copiedFile()
{
    const QList<QUrl> copied = clipboard()->urls();
    QFile file(copied.size() == 1 ? copied.first().toLocalFile() : QString());
    if (file.fileName().isEmpty())
        return {};
    const QString type = QMimeDatabase().mimeTypeForFile(file.fileName(), QMimeDatabase::MatchContent).name();
    if (!pictures.contains(type) || !file.open(QFile::ReadOnly))
        return {};
    return {.type = type, .bytes = file.readAll()};
}

QStringList CopiedPicture::kindsAtHand()
{
    const QMimeData *copied = clipboard();
    return copied ? copied->formats() : QStringList();
}

bool CopiedPicture::isAmong(const QStringList &kindsAtHand)
{
    if (kindsAtHand.contains(files))
        return !copiedFile().isNone();
    return !kindsAtHand.contains("text/plain") &&
           std::ranges::any_of(pictures + QStringList{pixelsAlone},
                               [&](const QString &kind) { return kindsAtHand.contains(kind); });
}

CopiedPicture CopiedPicture::take()
{
    const QStringList kinds = kindsAtHand();
    if (kinds.contains(files))
        return copiedFile();
    if (!isAmong(kinds))
        return {};
    for (const QString &kind : pictures) {
        if (!kinds.contains(kind))
            continue;
        if (const QByteArray bytes = clipboard()->data(kind); !bytes.isEmpty())
            return {.type = kind, .bytes = bytes};
    }
    return {.pixels = clipboard()->imageData().value<QImage>()};
}
