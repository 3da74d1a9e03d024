// A reply of the service to each call that reads something, in full, and what the program shows of it.
#pragma once

#include <QJsonObject>
#include <QStringList>

#include <functional>

struct ServiceReply {
    const char *name;
    QJsonObject full;
    QStringList needed; // keys without which the reply says nothing
    std::function<QString(const QJsonObject &reply, int status)> shown; // as one text, for comparison
};

QList<ServiceReply> serviceReplies();
