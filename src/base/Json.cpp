/*
 * Converts between JSON values and text, and reads loosely typed values, giving a default or
 * nothing where a value doesn't fit.
 */
#include "Json.h"

#include "Numbers.h"

#include <QJsonDocument>

// Inside a list, because a document alone may only be an object or a list.
QByteArray encodeJson(const QJsonValue &value)
{
    // The text "a" becomes ["a"], from which the two brackets are cut again.
    return QJsonDocument(QJsonArray{value}).toJson(QJsonDocument::Compact).mid(1).chopped(1);
}

QJsonValue decodeJson(const QByteArray &text)
{
    const QJsonArray list = QJsonDocument::fromJson('[' + text + ']').array();
    // Empty text gives no entry and "1,2" gives two; both count as unreadable. The text "null"
    // gives null, not undefined.
    return list.size() == 1 ? list.first() : QJsonValue(QJsonValue::Undefined);
}

QString jsonText(const QJsonValue &value, const QString &absent)
{
    const QString text = value.toString();
    return text.isEmpty() ? absent : text;
}

std::optional<qint64> jsonInteger(const QJsonValue &value)
{
    if (value.isString())
        return readWholeNumber(value.toString());
    const double number = value.toDouble(HUGE_VAL); // HUGE_VAL when it is no number: the next line refuses that
    // Written as a negation so that NaN is refused, too. The limit lies just below 2^63, so the
    // cast below can't overflow.
    if (!(std::abs(number) < 9.2e18))
        return std::nullopt;
    // Whole numbers are returned exactly, even where a double would round them; 2.7 falls back to
    // the cut-off 2.
    return value.toInteger(qint64(number));
}

std::optional<double> jsonReal(const QJsonValue &value)
{
    if (value.isDouble())
        return value.toDouble();
    bool isNumber = false;
    const double number = value.toString().trimmed().toDouble(&isNumber);
    return isNumber && std::isfinite(number) ? std::optional(number) : std::nullopt;
}

bool jsonBool(const QJsonValue &value)
{
    const QString text = value.toString().trimmed().toLower();
    return value.toBool() || value.toDouble() != 0 || text == "true" || text == "1";
}

bool isListOrAbsent(const QJsonValue &value)
{
    return value.isArray() || value.isNull() || value.isUndefined();
}

QString encodeB64Text(const QString &text)
{
    return text.isEmpty() ? text : "B64:" + QString::fromLatin1(text.toUtf8().toBase64());
}

QJsonObject decodeJwtPayload(const QString &token)
{
    const QStringList parts = token.split(u'.');
    if (parts.size() != 3)
        return {};
    return decodeJson(QByteArray::fromBase64(parts[1].toLatin1(), QByteArray::Base64UrlEncoding)).toObject();
}
