// JSON as texts, and readers for values that come from the service or from other people's programs: a value of an
// unexpected type is absent, not a failure.
#pragma once

#include <QJsonArray>
#include <QJsonObject>
#include <QString>

#include <optional>

QByteArray encodeJson(const QJsonValue &value);
QJsonValue decodeJson(const QByteArray &text); // undefined when it can't be read

QString jsonText(const QJsonValue &value, const QString &absent = {});
std::optional<qint64> jsonInteger(const QJsonValue &value); // a fraction is cut off, a text is read
std::optional<double> jsonReal(const QJsonValue &value);
bool jsonBool(const QJsonValue &value); // true, a number that is not 0, "true" and "1"
bool isListOrAbsent(const QJsonValue &value); // the service may leave out an empty list, or write null

// Reads a list. `read` is given each entry's object. It may return an optional: entries for which that is empty are left
// out.
template <typename Read>
auto jsonList(const QJsonValue &value, Read read)
{
    // An optional stays as it is; anything else is put into one.
    const auto readItem = [&](const QJsonObject &entry) { return std::optional(read(entry)); };
    QList<typename std::invoke_result_t<decltype(readItem), QJsonObject>::value_type> list;
    const QJsonArray entries = value.toArray();
    for (const auto &entry : entries) {
        if (auto item = entry.isObject() ? readItem(entry.toObject()) : std::nullopt)
            list.append(std::move(*item));
    }
    return list;
}

// How names and free texts are sent: "B64:" and their UTF-8 bytes in Base64; an empty text stays empty.
QString encodeB64Text(const QString &text);

// What a token says of itself. It is not checked; empty for a text that is no token.
QJsonObject decodeJwtPayload(const QString &token);
