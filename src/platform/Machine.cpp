#include "Machine.h"

#include <QSysInfo>

#ifdef Q_OS_WIN

#include "base/Signal.h"

#include <QProcess>
#include <QSettings>
#include <QTimer>

// The tool prints a heading, then the number. It is missing on newer systems, and slow on some, where it is given up
// before whoever asks for the machine gives up all that is known of it.
static Task<QString> readSerial()
{
    QProcess tool;
    tool.start("wmic", {"bios", "get", "serialnumber"}, QProcess::ReadOnly);
    if (!tool.waitForStarted())
        co_return QString();
    QTimer::singleShot(std::chrono::seconds(4), &tool, &QProcess::kill);
    co_await emitted(&tool, &QProcess::finished);
    if (tool.exitStatus() != QProcess::NormalExit || tool.exitCode() != 0)
        co_return QString();
    const QStringList lines = QString::fromLocal8Bit(tool.readAllStandardOutput()).split(u'\n');
    for (const QString &line : lines) {
        if (const QString text = line.trimmed(); !text.isEmpty() && text != "SerialNumber")
            co_return text;
    }
    co_return QString();
}

Task<MachineFacts> readMachineFacts()
{
    const QSettings system("HKEY_LOCAL_MACHINE\\SOFTWARE\\Microsoft\\Windows NT\\CurrentVersion",
                           QSettings::Registry64Format);
    const QString version = system.value("DisplayVersion").toString();
    const QString serial = co_await readSerial();
    co_return MachineFacts{
        .id = QString::fromLatin1(QSysInfo::machineUniqueId()),
        .serial = serial,
        .product = system.value("ProductName").toString(),
        .osVersion = version.isEmpty() ? version : "Windows " + version,
    };
}

#else

// The hardware's serial number can be read by the administrator only, so it is left out.
Task<MachineFacts> readMachineFacts()
{
    co_return MachineFacts{
        .id = QString::fromLatin1(QSysInfo::machineUniqueId()),
        .product = QSysInfo::prettyProductName(),
        .osVersion = QSysInfo::kernelType() + u' ' + QSysInfo::kernelVersion(),
    };
}

#endif
