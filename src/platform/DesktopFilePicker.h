// The dialog that the system has for choosing a file.
#pragma once

#include "platform/FilePicker.h"

class DesktopFilePicker : public FilePicker
{
public:
    Task<QString> pickFile(FileWish wish) override;
};
