// For records that are refused as a whole when a value has an unexpected type: each reader throws then. What is
// absent, null or an empty text has its default, as services write what is empty in any of these ways.
#pragma once

#include "Failure.h"

#include <QJsonArray>
#include <QJsonObject>

#include <cmath>

class JsonRecord
{
public:
    explicit JsonRecord(QJsonObject values) : m_values(std::move(values)) {}

    bool has(const QString &key) const { return !m_values.value(key).isNull() && m_values.contains(key); }
    QJsonValue value(const QString &key) const { return m_values.value(key); }
    const QJsonObject &values() const { return m_values; }

    QString text(const QString &key, const QString &absent = {}) const
    {
        const QString text = has(key) ? typed(key, QJsonValue::String).toString() : QString();
        return text.isEmpty() ? absent : text;
    }
    bool truth(const QString &key, bool absent = false) const
    {
        return has(key) ? typed(key, QJsonValue::Bool).toBool() : absent;
    }
    double number(const QString &key, double absent = 0) const
    {
        return has(key) ? typed(key, QJsonValue::Double).toDouble() : absent;
    }
    // A fraction is cut off.
    qint64 integer(const QString &key, qint64 absent = 0) const
    {
        if (!has(key))
            return absent;
        const QJsonValue value = typed(key, QJsonValue::Double);
        if (std::abs(value.toDouble()) > 9.2e18)
            refuse(key);
        return value.toInteger(qint64(value.toDouble()));
    }
    QJsonArray list(const QString &key) const
    {
        return has(key) ? typed(key, QJsonValue::Array).toArray() : QJsonArray();
    }
    QJsonObject object(const QString &key) const
    {
        return has(key) ? typed(key, QJsonValue::Object).toObject() : QJsonObject();
    }

    [[noreturn]] static void refuse(const QString &key)
    {
        throw FailureError({Failure::Unreadable, 0, {}, "unexpected value of " + key});
    }

private:
    QJsonValue typed(const QString &key, QJsonValue::Type type) const
    {
        const QJsonValue value = m_values.value(key);
        if (value.type() != type)
            refuse(key);
        return value;
    }

    QJsonObject m_values;
};
