// Awaiting a Qt signal: co_await emitted(socket, &QLocalSocket::connected)
#pragma once

#include "Task.h"

#include <QObject>

// Waits for the next emission of a signal; its arguments are not kept. The connection goes with the waiting flow.
template <typename Sender, typename Signal>
Task<> emitted(Sender *sender, Signal signal)
{
    Eventual<> came;
    struct Connection {
        QMetaObject::Connection handle;
        ~Connection() { QObject::disconnect(handle); }
    };
    const Connection connection{QObject::connect(sender, signal, sender, [came] { came.set(); })};
    co_await came;
}
