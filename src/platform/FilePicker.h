// Lets the user choose a file of his own.
//
//     const FileWish wish{.title = m_ui.text("chat.photo.from_gallery"), .endings = FileWish::pictures()};
//     const QString path = co_await m_files.pickFile(wish); // empty: he chose none
#pragma once

#include "base/Task.h"

#include <QStringList>

struct FileWish {
    QString title;
    QStringList endings; // in lower case, without the dot

    static QStringList pictures() { return {"jpg", "jpeg", "png"}; }
};

class FilePicker
{
public:
    FilePicker() = default;
    Q_DISABLE_COPY_MOVE(FilePicker)
    virtual ~FilePicker() = default;

    // Empty when the user chose none. The file can hold anything, whatever its ending says. Ending the flow closes the
    // dialog, except on Windows. Throws a FailureError when the system has none.
    virtual Task<QString> pickFile(FileWish wish) = 0;
};
