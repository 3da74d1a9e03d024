#include "WholeFile.h"

#include <QDir>
#include <QSaveFile>

bool writeWholeFile(const QString &path, const QByteArray &content, QFile::Permissions permissions,
                    const QDateTime &changedAt)
{
    QDir().mkpath(QFileInfo(path).path());
    QSaveFile file(path);
    if (!file.open(QFile::WriteOnly))
        return false;
    if (permissions)
        file.setPermissions(permissions);
    // Only the flush tells of a full disk; without it an empty file would take the old one's place.
    if (file.write(content) != content.size() || !file.flush())
        return false;
    if (changedAt.isValid())
        file.setFileTime(changedAt, QFile::FileModificationTime);
    return file.commit();
}

std::optional<QByteArray> readWholeFile(const QString &path)
{
    QFile file(path);
    if (!file.open(QFile::ReadOnly))
        return {};
    const QByteArray content = file.readAll();
    return file.error() == QFile::NoError ? std::optional(content) : std::nullopt;
}
