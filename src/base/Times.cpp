#include "Times.h"

#include "Json.h"

static constexpr qint64 farthest = 8'640'000'000'000'000; // milliseconds from the epoch

QDateTime parseFlexibleDateTime(const QJsonValue &value)
{
    if (value.isString())
        return tryParseDateTime(value.toString()).toUTC();
    const qint64 number = value.isDouble() ? jsonInteger(value).value_or(0) : 0;
    const qint64 ms = number < 10'000'000'000 ? number * 1000 : number;
    return ms > 0 && ms <= farthest ? QDateTime::fromMSecsSinceEpoch(ms, Qt::UTC) : QDateTime();
}

QDateTime tryParseDateTime(const QString &text)
{
    return QDateTime::fromString(text.trimmed().replace(u' ', u'T'), Qt::ISODateWithMs);
}
