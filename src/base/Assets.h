// The files that come with the program, in the folder `assets` of its data folder.
#pragma once

#include <QString>
#include <QUrl>

namespace assets {

void setFolder(const QString &folder);
QString path(const QString &name);
QUrl url(const QString &name);

} // namespace assets
