// Plays a user who chooses a file.
#pragma once

#include "base/Failure.h"
#include "platform/FilePicker.h"

class ScriptedFilePicker : public FilePicker
{
public:
    Task<QString> pickFile(FileWish wish) override
    {
        asked << wish;
        if (isMissing)
            throw FailureError({.kind = Failure::Other, .message = "scripted"});
        if (!choice)
            co_await Eventual<>(); // the dialog stays open
        co_return *choice;
    }

    std::optional<QString> choice; // a path, or empty when he takes none
    bool isMissing = false;        // the system has no such dialog
    QList<FileWish> asked;
};
