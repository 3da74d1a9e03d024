// Points in time as the service sends them.
#pragma once

#include <QDateTime>
#include <QJsonValue>

class Translations;

// Seconds or milliseconds since the epoch, or a text. In UTC; invalid for 0, for less, and for anything else.
QDateTime parseFlexibleDateTime(const QJsonValue &value);

// ISO 8601, with a "T" or a space between date and time. Without a zone it is local time. Invalid when unreadable.
QDateTime tryParseDateTime(const QString &text);

// The latest that views can show, in milliseconds from the epoch
constexpr qint64 latestTime = 8'640'000'000'000'000;

// "3:05 PM", in French "15:05": the time of day where the user is. Agreed: beside messages it is as Translations::messageTime()
// has it, with twelve hours in French, too.
QString writtenTime(const Translations &texts, qint64 msSinceEpoch);

// "3 March 2026"; empty for an invalid one.
QString writtenDate(const Translations &texts, const QDate &date);

// How long something lasts. There are no hours: 75 minutes are "75:00".
QString formatShortDuration(qint64 ms); // "1:05"
QString formatMinutesSeconds(qint64 ms); // "01:05"
