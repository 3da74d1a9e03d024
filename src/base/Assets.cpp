/*
 * Keeps one folder path for the whole program, from which file paths and URLs are built once
 * setFolder has run.
 */
#include "Assets.h"

#include <QDir>

namespace assets {
namespace {

QString &folder()
{
    static QString path;
    return path;
}

} // namespace

void setFolder(const QString &path)
{
    folder() = QDir(path).absolutePath();
}

QString path(const QString &name)
{
    return folder() + u'/' + name;
}

QUrl url(const QString &name)
{
    return QUrl::fromLocalFile(path(name));
}

} // namespace assets
