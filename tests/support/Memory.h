// How much memory a test takes.
#pragma once

#include <QFile>
#include <QRegularExpression>

// The most that this process has used so far, in megabytes. With memory checks, even small files take some hundred.
inline qint64 mostMemory()
{
    QFile status("/proc/self/status");
    if (!status.open(QFile::ReadOnly))
        return 0;
    static const QRegularExpression peak("VmHWM:\\s+(\\d+) kB");
    return peak.match(QString::fromLatin1(status.readAll())).captured(1).toLongLong() / 1024;
}
