// Points in time as the service sends them.
#pragma once

#include <QDateTime>
#include <QJsonValue>

// Seconds or milliseconds since the epoch, or a text. In UTC; invalid for 0, for less, and for anything else.
QDateTime parseFlexibleDateTime(const QJsonValue &value);

// ISO 8601, with a "T" or a space between date and time. Without a zone it is local time. Invalid when unreadable.
QDateTime tryParseDateTime(const QString &text);
