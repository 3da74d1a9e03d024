// Awaiting a Qt signal: co_await emitted(socket, &QLocalSocket::connected)
#pragma once

#include "Task.h"

#include <QObject>

// Waits until the signal is emitted. Its arguments are not kept. The connection ends with the waiting flow.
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
