// Opens addresses in the program that the system has for them, such as its browser.
#pragma once

#include <QUrl>

class UrlLauncher
{
public:
    UrlLauncher() = default;
    Q_DISABLE_COPY_MOVE(UrlLauncher)
    virtual ~UrlLauncher() = default;

    virtual bool canOpen(const QUrl &address) const = 0;
    virtual bool open(const QUrl &address) = 0; // false when nothing was opened
};
