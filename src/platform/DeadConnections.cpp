#include "DeadConnections.h"

#include <QtGlobal>

#ifdef Q_OS_LINUX

#include <QDir>

#include <fcntl.h>
#include <netinet/in.h>
#include <netinet/tcp.h>
#include <sys/ioctl.h>
#include <sys/socket.h>
#include <unistd.h>

static bool isDead(int socket)
{
    tcp_info state = {};
    socklen_t length = sizeof state;
    if (getsockopt(socket, IPPROTO_TCP, TCP_INFO, &state, &length) != 0)
        return false; // a file, or another kind of socket
    int isKeptAlive = 0; // Qt asks for that
    length = sizeof isKeptAlive;
    getsockopt(socket, SOL_SOCKET, SO_KEEPALIVE, &isKeptAlive, &length);
    int unconfirmed = 0; // bytes
    return !isKeptAlive && state.tcpi_last_ack_recv > 5000 && ioctl(socket, TIOCOUTQ, &unconfirmed) == 0 &&
           unconfirmed > 0;
}

void endDeadConnections()
{
    const QStringList files = QDir("/proc/self/fd").entryList(QDir::Files | QDir::System);
    for (const QString &file : files) {
        // The number may be given to another file at any moment, but not that of the copy.
        const int copy = fcntl(file.toInt(), F_DUPFD_CLOEXEC, 0);
        if (copy < 0)
            continue;
        if (isDead(copy))
            shutdown(copy, SHUT_RDWR);
        close(copy);
    }
}

#else

void endDeadConnections() {}

#endif
