/*
 * Reads points in time from JSON into QDateTime, and writes times, dates and durations for the
 * user. Input that can't be read ends as an invalid QDateTime.
 */
#include "Times.h"

#include "Translations.h"

#include "Json.h"

#include <QLocale>

QDateTime parseFlexibleDateTime(const QJsonValue &value)
{
    if (value.isString())
        return tryParseDateTime(value.toString()).toUTC();
    const qint64 number = value.isDouble() ? jsonInteger(value).value_or(0) : 0;
    // Smaller numbers are seconds: 1'700'000'000 becomes 1'700'000'000'000 ms, while a present
    // time in milliseconds is far above the limit.
    const qint64 ms = number < 10'000'000'000 ? number * 1000 : number;
    return ms > 0 && ms <= latestTime ? QDateTime::fromMSecsSinceEpoch(ms, Qt::UTC) : QDateTime();
}

QDateTime tryParseDateTime(const QString &text)
{
    // Trimmed first, or a space at either end would become a "T", too.
    return QDateTime::fromString(text.trimmed().replace(u' ', u'T'), Qt::ISODateWithMs);
}

QString writtenTime(const Translations &texts, qint64 msSinceEpoch)
{
    return texts.locale() == "fr" ? QDateTime::fromMSecsSinceEpoch(msSinceEpoch).toString("HH:mm")
                                  : texts.messageTime(msSinceEpoch);
}

QString writtenDate(const Translations &texts, const QDate &date)
{
    return date.isValid() ? QString("%1 %2 %3")
                                .arg(date.day())
                                .arg(QLocale(texts.locale()).monthName(date.month()))
                                .arg(date.year())
                          : QString();
}

QString formatShortDuration(qint64 ms)
{
    // Fractions of a second are dropped: 65'999 ms are "1:05".
    return QString("%1:%2").arg(ms / 60'000).arg(ms / 1000 % 60, 2, 10, QChar(u'0'));
}

QString formatMinutesSeconds(qint64 ms)
{
    // Only pads: "100:00" stays whole.
    return formatShortDuration(ms).rightJustified(5, u'0');
}
