// Reads and writes the media engine's messages (protocol buffers), as far as they are needed here.
#pragma once

#include <QStringList>
#include <QVarLengthArray>

#include <concepts>

class ProtoWriter
{
public:
    template <std::integral T>
    ProtoWriter &add(int field, T value)
    {
        return addNumber(field, quint64(value));
    }
    ProtoWriter &add(int field, double value);
    ProtoWriter &add(int field, const QString &text) { return addBytes(field, text.toUtf8()); }
    ProtoWriter &add(int field, const ProtoWriter &message) { return addBytes(field, message.m_bytes); }

    const QByteArray &bytes() const { return m_bytes; }

private:
    ProtoWriter &addNumber(int field, quint64 value);
    ProtoWriter &addBytes(int field, const QByteArray &value);
    void append(quint64 number);

    QByteArray m_bytes;
};

// A received message. Absent values are 0 or empty, and so is everything after a damaged place. The bytes must exist
// longer than this object.
class ProtoReader
{
public:
    explicit ProtoReader(QByteArrayView bytes = {});

    int lastField() const { return m_fields.isEmpty() ? 0 : m_fields.last().number; } // for messages that have only one
    bool has(int field) const { return find(field); }
    quint64 number(int field) const;
    QByteArrayView bytes(int field) const;
    QString text(int field) const { return QString::fromUtf8(bytes(field)); }
    QStringList texts(int field) const;
    ProtoReader message(int field) const { return ProtoReader(bytes(field)); }
    QList<ProtoReader> messages(int field) const;

private:
    struct Field {
        int number;
        quint64 value;
        QByteArrayView bytes;
    };

    const Field *find(int field) const;

    QVarLengthArray<Field, 12> m_fields;
};
