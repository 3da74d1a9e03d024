#include "DesktopUrlLauncher.h"

#include <QDesktopServices>

#ifdef Q_OS_LINUX

#include <QProcess>

// Qt starts the same program, but doesn't notice when that finds no browser.
static bool openWatched(const QUrl &address, std::function<void()> failed)
{
    // Not limited in time: a browser may run in this process until its last window is closed.
    auto *opener = new QProcess;
    opener->setStandardInputFile(QProcess::nullDevice());
    opener->setStandardOutputFile(QProcess::nullDevice());
    opener->setStandardErrorFile(QProcess::nullDevice());
    QObject::connect(opener, &QProcess::finished, opener, [opener, failed](int code, QProcess::ExitStatus status) {
        opener->deleteLater();
        if (failed && (code != 0 || status != QProcess::NormalExit))
            failed();
    });
    opener->start("xdg-open", {QString::fromLatin1(address.toEncoded())});
    if (opener->waitForStarted())
        return true;
    delete opener;
    return false;
}

#else

static bool openWatched(const QUrl &, const std::function<void()> &)
{
    return false;
}

#endif

// Web pages and mail. An address of another scheme may come from outside, and could start any program.
bool DesktopUrlLauncher::canOpen(const QUrl &address) const
{
    return address.isValid() &&
           (address.scheme() == "mailto" ||
            ((address.scheme() == "https" || address.scheme() == "http") && !address.host().isEmpty()));
}

bool DesktopUrlLauncher::open(const QUrl &address, std::function<void()> failed)
{
    return canOpen(address) && (openWatched(address, std::move(failed)) || QDesktopServices::openUrl(address));
}
