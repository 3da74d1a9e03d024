// The system's dialog for choosing a file, and where it has none, our own (FileDialog.qml).
#pragma once

#include "platform/FilePicker.h"
#include "ui/Dialogs.h"

class AppFilePicker : public FilePicker
{
public:
    AppFilePicker(FilePicker &system, Dialogs &dialogs) : m_system(system), m_dialogs(dialogs) {}

    Task<QString> pickFile(FileWish wish) override;
    void forgetFolder() { m_folder.clear(); }

private:
    FilePicker &m_system;
    Dialogs &m_dialogs;
    QString m_folder; // of the last file: the next one often lies there, too
};
