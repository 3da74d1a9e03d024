// Opens addresses in the program that the system has for them, such as its browser.
#pragma once

#include <QUrl>

#include <functional>

class UrlLauncher
{
public:
    UrlLauncher() = default;
    Q_DISABLE_COPY_MOVE(UrlLauncher)
    virtual ~UrlLauncher() = default;

    virtual bool canOpen(const QUrl &address) const = 0;

    // False when nothing was opened. `failed` is called when that turns out only later.
    virtual bool open(const QUrl &address, std::function<void()> failed = {}) = 0;
};
