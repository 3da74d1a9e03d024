/*
 * Tells whether the clipboard holds a picture, and fetches it. A list of files goes before all
 * other kinds, and then only the file's content decides. Otherwise the bytes are taken in the
 * first known kind that is there, and bare pixels only when there is none.
 */
#include "CopiedPicture.h"

#include "base/WholeFile.h"

#include <QClipboard>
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
static CopiedPicture read(const QList<QUrl> &copied)
{
    const QString path = copied.size() == 1 ? copied.first().toLocalFile() : QString();
    // Several files at once, or one that isn't local, leave the path empty and count as no
    // picture.
    if (path.isEmpty())
        return {};
    const QString type = QMimeDatabase().mimeTypeForFile(path, QMimeDatabase::MatchContent).name();
    const auto bytes = pictures.contains(type) ? readWholeFile(path) : std::nullopt;
    return bytes ? CopiedPicture{.type = type, .bytes = *bytes} : CopiedPicture();
}

QStringList CopiedPicture::kindsAtHand()
{
    const QMimeData *copied = clipboard();
    return copied ? copied->formats() : QStringList();
}

std::optional<bool> CopiedPicture::isAmong(const QStringList &kindsAtHand)
{
    // No value means that it can't be told, which is not the same as false: ChatKeys then keeps a
    // paste from its field, but hasPicture() says no.
    if (kindsAtHand.isEmpty())
        return std::nullopt;
    if (kindsAtHand.contains(files)) {
        const QList<QUrl> copied = clipboard()->urls();
        return copied.isEmpty() ? std::nullopt : std::optional(!read(copied).isNone());
    }
    // Text wins: with "text/plain" among the kinds, "image/png" beside it doesn't count.
    return !kindsAtHand.contains("text/plain") &&
           std::ranges::any_of(pictures + QStringList{pixelsAlone},
                               [&](const QString &kind) { return kindsAtHand.contains(kind); });
}

CopiedPicture CopiedPicture::take()
{
    const QStringList kinds = kindsAtHand();
    if (kinds.contains(files))
        return read(clipboard()->urls());
    if (!isAmong(kinds).value_or(false))
        return {};
    const auto best = std::ranges::find_if(pictures, [&](const QString &kind) { return kinds.contains(kind); });
    if (best != pictures.end())
        return {.type = *best, .bytes = clipboard()->data(*best)};
    // isAmong() has said yes and none of the four kinds was found, so only pixelsAlone is left.
    return {.pixels = clipboard()->imageData().value<QImage>()};
}
