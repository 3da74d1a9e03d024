#include "ConnectionOwner.h"

#ifdef Q_OS_LINUX

#include <QFile>
#include <QtEndian>

#include <cstring>
#include <unistd.h>

// An address and port as the system's table writes them: its bytes in words of four, each as this processor reads it.
static QByteArray inTable(const QHostAddress &address, quint16 port, bool isLong)
{
    uchar bytes[16] = {0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0xff, 0xff}; // before a short address in the table of long ones
    bool isShort = false;
    const quint32 number = address.toIPv4Address(&isShort);
    if (isShort) {
        qToBigEndian(number, bytes + 12);
    } else {
        const Q_IPV6ADDR all = address.toIPv6Address();
        std::memcpy(bytes, all.c, sizeof bytes);
    }
    QByteArray text;
    for (int word = isLong ? 0 : 12; word < 16; word += 4) {
        quint32 read;
        std::memcpy(&read, bytes + word, sizeof read);
        text += QByteArray::number(read, 16).rightJustified(8, '0');
    }
    return (text + ':' + QByteArray::number(port, 16).rightJustified(4, '0')).toUpper();
}

bool isFromThisUser(const QTcpSocket &connection)
{
    bool isTold = false;
    for (const bool isLong : {false, true}) {
        QFile table(isLong ? "/proc/net/tcp6" : "/proc/net/tcp");
        if (!table.open(QFile::ReadOnly))
            continue;
        isTold = true;
        const QByteArray its = inTable(connection.peerAddress(), connection.peerPort(), isLong);
        const QByteArray ours = inTable(connection.localAddress(), connection.localPort(), isLong);
        const QList<QByteArray> lines = table.readAll().split('\n');
        for (const QByteArray &line : lines) {
            const QList<QByteArray> columns = line.simplified().split(' ');
            if (columns.size() > 7 && columns[1] == its && columns[2] == ours)
                return columns[7].toUInt() == getuid();
        }
    }
    return !isTold; // whoever has hung up at once is in no table, or in it without his name
}

#else

bool isFromThisUser(const QTcpSocket &)
{
    return true;
}

#endif
