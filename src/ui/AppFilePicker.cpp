/*
 * Asks the system for a file first, and shows the program's own dialog only when that throws a
 * FailureError.
 */
#include "AppFilePicker.h"

#include "base/Failure.h"
#include "ui/FileRows.h"

Task<QString> AppFilePicker::pickFile(FileWish wish)
{
    try {
        co_return co_await m_system.pickFile(wish);
    } catch (const FailureError &) {
        // The system has no dialog for files, so ours follows.
    }
    const QVariantMap values{{"title", wish.title},
                             {"endings", wish.endings},
                             {"folder", m_folder.isEmpty() ? FileRows::places().value(0) : m_folder}};
    const auto answer = co_await m_dialogs.showAppDialog("FileDialog", values);
    const QString path = answer ? answer->toString() : QString();
    // Without an answer the path is empty, and the folder remembered from the last file stays.
    if (!path.isEmpty())
        m_folder = QFileInfo(path).path();
    co_return path;
}
