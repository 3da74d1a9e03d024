/*
 * Encodes and decodes protocol buffer fields, each a key followed by its value. The writer appends
 * fields in the order of the calls, and a nested message as plain bytes. The reader splits one
 * level into views when it is constructed; nested messages are split only when message() or
 * messages() asks for them.
 */
#include "Proto.h"

#include <QtEndian>

#include <bit>
#include <optional>

namespace {

enum WireType { Varint = 0, Fixed64 = 1, Bytes = 2, Fixed32 = 5 };

// Each byte carries seven bits, the lowest first, and a set top bit means that more follow: AC 02
// gives 0x2c + (2 << 7) = 300. When the number is cut off or longer than ten bytes, the result is
// empty and `bytes` stays as it was.
std::optional<quint64> takeVarint(QByteArrayView &bytes)
{
    quint64 value = 0;
    for (int place = 0; place < 10 && place < bytes.size(); ++place) {
        const auto byte = quint8(bytes[place]);
        value |= quint64(byte & 0x7f) << (7 * place);
        if (byte < 0x80) {
            bytes = bytes.sliced(place + 1);
            return value;
        }
    }
    return {};
}

} // namespace

void ProtoWriter::append(quint64 number)
{
    while (number >= 0x80) {
        m_bytes.append(char(number | 0x80));
        number >>= 7;
    }
    m_bytes.append(char(number));
}

ProtoWriter &ProtoWriter::addNumber(int field, quint64 value)
{
    // The key holds the wire type in its lowest three bits: field 5 as a Varint gives 40.
    append(quint64(field) << 3 | Varint);
    append(value);
    return *this;
}

ProtoWriter &ProtoWriter::add(int field, double value)
{
    append(quint64(field) << 3 | Fixed64);
    const auto bits = qToLittleEndian(std::bit_cast<quint64>(value));
    m_bytes.append(reinterpret_cast<const char *>(&bits), sizeof bits);
    return *this;
}

ProtoWriter &ProtoWriter::addBytes(int field, const QByteArray &value)
{
    append(quint64(field) << 3 | Bytes);
    append(quint64(value.size()));
    m_bytes.append(value);
    return *this;
}

ProtoReader::ProtoReader(QByteArrayView bytes)
{
    while (!bytes.isEmpty()) {
        const auto key = takeVarint(bytes);
        if (!key)
            return;
        Field field{int(*key >> 3), 0, {}};
        qsizetype length = 0;
        switch (*key & 7) {
        case Varint: {
            const auto value = takeVarint(bytes);
            if (!value)
                return;
            field.value = *value;
            break;
        }
        case Bytes: {
            const auto size = takeVarint(bytes);
            // Compared unsigned, before the conversion, as a huge size could turn negative in a
            // qsizetype.
            if (!size || *size > quint64(bytes.size()))
                return;
            length = qsizetype(*size);
            break;
        }
        // Values of fixed width are kept as bytes only, so number() returns 0 for them.
        case Fixed64:
            length = 8;
            break;
        case Fixed32:
            length = 4;
            break;
        default:
            return;
        }
        if (length > bytes.size())
            return;
        field.bytes = bytes.first(length);
        bytes = bytes.sliced(length);
        m_fields.append(field);
    }
}

const ProtoReader::Field *ProtoReader::find(int field) const
{
    // Of a repeated field, this finds the first; texts() and messages() return each one.
    for (const Field &each : m_fields) {
        if (each.number == field)
            return &each;
    }
    return nullptr;
}

quint64 ProtoReader::number(int field) const
{
    const Field *found = find(field);
    return found ? found->value : 0;
}

QByteArrayView ProtoReader::bytes(int field) const
{
    const Field *found = find(field);
    return found ? found->bytes : QByteArrayView();
}

QStringList ProtoReader::texts(int field) const
{
    QStringList texts;
    for (const Field &each : m_fields) {
        if (each.number == field)
            texts.append(QString::fromUtf8(each.bytes));
    }
    return texts;
}

QList<ProtoReader> ProtoReader::messages(int field) const
{
    QList<ProtoReader> messages;
    for (const Field &each : m_fields) {
        if (each.number == field)
            messages.append(ProtoReader(each.bytes));
    }
    return messages;
}
