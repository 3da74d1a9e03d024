/*
 * Lists a folder for views as a model whose rows are filled by a flow. Both setters store their
 * value and restart read(), which empties the rows, lists the folder on a thread of the pool and
 * then puts the result in. Views learn of both steps through a model reset and changed().
 */
#include "FileRows.h"

#include "base/Background.h"
#include "platform/FilePicker.h"

#include <QDir>
#include <QStandardPaths>

void FileRows::setEndings(const QStringList &endings)
{
    if (endings == m_endings)
        return;
    // Without a folder they are only kept: setFolder() starts the reading that uses them.
    m_endings = endings;
    if (!m_folder.isEmpty())
        m_flows.restart(read());
}

void FileRows::setFolder(const QString &folder)
{
    if (folder == m_folder)
        return;
    m_folder = folder;
    Q_EMIT folderChanged();
    m_flows.restart(read());
}

QString FileRows::parentFolder() const
{
    QDir folder(m_folder);
    return folder.cdUp() ? folder.path() : QString();
}

// Read in the background: some folders hold thousands of files, or lie on another computer.
Task<> FileRows::read()
{
    // Set before the rows go, so that isEmpty() stays false until the folder has really been read.
    m_isReading = true;
    beginResetModel();
    m_files.clear();
    endResetModel();
    Q_EMIT changed();
    QStringList patterns;
    for (const QString &ending : m_endings)
        patterns << "*." + ending;
    // Works on copies of the folder and patterns, so the other thread touches no member.
    const auto list = [folder = QDir(m_folder), patterns] {
        // AllDirs lists folders whatever the patterns say; without patterns, files of any ending
        // come too.
        return folder.entryInfoList(patterns, QDir::AllDirs | QDir::Files | QDir::Readable | QDir::NoDotAndDotDot,
                                    QDir::DirsFirst | QDir::Time);
    };
    const QFileInfoList files = co_await inBackground(*QThreadPool::globalInstance(), list);
    m_isReading = false;
    beginResetModel();
    m_files = files;
    endResetModel();
    Q_EMIT changed();
}

QVariant FileRows::data(const QModelIndex &index, int role) const
{
    const QFileInfo &file = m_files.at(index.row());
    switch (role) {
    case NameRole:
        return file.fileName();
    case PathRole:
        return file.filePath();
    case IsFolderRole:
        return file.isDir();
    case PictureRole:
        // "A.PNG" is looked up as "png", and a folder named "a.png" gets no picture.
        return FileWish::pictures().contains(file.suffix().toLower()) && file.isFile()
                   ? QUrl::fromLocalFile(file.filePath())
                   : QUrl();
    default:
        return {};
    }
}

QHash<int, QByteArray> FileRows::roleNames() const
{
    return {{NameRole, "name"}, {PathRole, "path"}, {IsFolderRole, "isFolder"}, {PictureRole, "picture"}};
}

QStringList FileRows::places()
{
    QStringList places;
    for (const auto place :
         {QStandardPaths::PicturesLocation, QStandardPaths::MusicLocation, QStandardPaths::DownloadLocation,
          QStandardPaths::DesktopLocation, QStandardPaths::HomeLocation}) {
        const QString folder = QStandardPaths::writableLocation(place);
        // Two places may be the same folder, which then keeps its first position.
        if (QFileInfo(folder).isDir() && !places.contains(folder))
            places << folder;
    }
    return places;
}
