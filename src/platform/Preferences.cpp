/*
 * Reads settings of a certain type out of value(), which the store behind this class supplies, and
 * waits for a store that can't be reached yet.
 */
#include "Preferences.h"

#include <QJsonArray>

#include <cmath>

std::optional<bool> Preferences::boolean(const QString &key)
{
    const QJsonValue found = value(key);
    return found.isBool() ? std::optional(found.toBool()) : std::nullopt;
}

std::optional<qint64> Preferences::integer(const QString &key)
{
    // Only the QVariant tells whole numbers from fractions: 5 becomes a LongLong, while 5.5
    // becomes a Double and gives nothing.
    const QVariant found = value(key).toVariant();
    if (found.typeId() == QMetaType::LongLong)
        return found.toLongLong();
    return std::nullopt;
}

std::optional<double> Preferences::real(const QString &key)
{
    const QJsonValue found = value(key);
    return found.isDouble() ? std::optional(found.toDouble()) : std::nullopt;
}

std::optional<QString> Preferences::text(const QString &key)
{
    const QJsonValue found = value(key);
    return found.isString() ? std::optional(found.toString()) : std::nullopt;
}

std::optional<QStringList> Preferences::texts(const QString &key)
{
    const QJsonValue found = value(key);
    if (!found.isArray())
        return std::nullopt;
    QStringList texts;
    // Entries that aren't strings are left out: "a", 1, "b" gives "a" and "b". An empty array
    // gives an empty list, not nothing.
    for (const QJsonValue &entry : found.toArray()) {
        if (entry.isString())
            texts << entry.toString();
    }
    return texts;
}

void Preferences::write(const QString &key, const QStringList &texts)
{
    write(key, QJsonValue(QJsonArray::fromStringList(texts)));
}

Task<Preferences *> awaitPreferences(Clock &clock, Preferences &preferences)
{
    // Sleeps 150, 300 and 450 ms, 900 ms in all, and gives up when the fourth look fails too.
    for (int attempt = 1; !preferences.isAvailable(); ++attempt) {
        if (attempt == 4)
            co_return nullptr;
        co_await clock.sleep(std::chrono::milliseconds(150) * attempt);
    }
    co_return &preferences;
}
