#include "DesktopUrlLauncher.h"

#include <QDesktopServices>

#ifdef Q_OS_LINUX

#include <QProcess>

// The toolkit starts the same program, but doesn't look whether it has found a browser.
static bool openWatched(const QUrl &address, std::function<void()> failed)
{
    auto *opener = new QProcess; // a browser may run in it until its last window closes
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

// Pages and letters. Other schemes could start programs on an address that came from outside.
bool DesktopUrlLauncher::canOpen(const QUrl &address) const
{
    return address.isValid()
        && (address.scheme() == "mailto"
            || ((address.scheme() == "https" || address.scheme() == "http") && !address.host().isEmpty()));
}

bool DesktopUrlLauncher::open(const QUrl &address, std::function<void()> failed)
{
    return canOpen(address) && (openWatched(address, std::move(failed)) || QDesktopServices::openUrl(address));
}
