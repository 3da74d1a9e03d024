/*
 * Turns a Value tree into bytes and back. write puts down a kind byte and then the content, and
 * calls itself for the entries of lists and maps. decode runs a Reader over the bytes: value()
 * branches on the kind byte, and list() and map() call value() again, one level deeper. A failed
 * read passes up through each level as nullopt, so the caller gets the whole value or nothing.
 */
#include "Value.h"

#include <cstring>

namespace codec {
namespace {

constexpr int deepest = 64; // lists and maps within each other

// A value's kind is written as its place in the variant. Lengths and numbers are little-endian, and a length has four
// bytes.

template <typename Number>
void append(Bytes &out, Number number)
{
    // Copying the bits instead of converting the number lets one function serve negative numbers
    // and doubles, too. An int32_t of 258 becomes the bytes 2, 1, 0, 0.
    uint64_t bits = 0;
    std::memcpy(&bits, &number, sizeof number);
    for (size_t i = 0; i < sizeof number; ++i)
        out.push_back(uint8_t(bits >> (8 * i)));
}

void write(Bytes &out, const Value &value)
{
    // This byte must agree with the cases in Reader::value, so reordering the variant's types
    // breaks the format. Null has no branch below, as the kind byte is all of it.
    out.push_back(uint8_t(value.index()));
    if (auto flag = value.as<bool>()) {
        out.push_back(*flag ? 1 : 0);
    } else if (auto number = value.as<int32_t>()) {
        append(out, *number);
    } else if (auto number = value.as<int64_t>()) {
        append(out, *number);
    } else if (auto number = value.as<double>()) {
        append(out, *number);
    } else if (auto text = value.as<std::string>()) {
        append(out, uint32_t(text->size()));
        out.insert(out.end(), text->begin(), text->end());
    } else if (auto bytes = value.as<Bytes>()) {
        append(out, uint32_t(bytes->size()));
        out.insert(out.end(), bytes->begin(), bytes->end());
    } else if (auto list = value.as<List>()) {
        append(out, uint32_t(list->size()));
        for (const Value &entry : *list)
            write(out, entry);
    } else if (auto map = value.as<Map>()) {
        append(out, uint32_t(map->size()));
        for (const auto &[key, entry] : *map) {
            write(out, key);
            write(out, entry);
        }
    }
}

// A cursor over bytes that it doesn't own, which must outlive it. m_at only moves forward and
// doesn't pass m_end, as each read first compares its size with what is left.
class Reader
{
public:
    Reader(const uint8_t *data, size_t size) : m_at(data), m_end(data + size) {}

    bool atEnd() const { return m_at == m_end; }

    std::optional<Value> value(int depth = 0)
    {
        // The outermost value has depth 0. So a value inside 64 lists is still read and one inside
        // 65 is refused, which bounds the recursion whatever the input holds.
        if (depth > deepest || m_at == m_end)
            return {};
        switch (*m_at++) {
        case 0:
            return Value();
        case 1:
            // Any byte but 0 counts as true.
            return number<uint8_t>([](uint8_t flag) { return Value(flag != 0); });
        case 2:
            return number<int32_t>([](int32_t n) { return Value(n); });
        case 3:
            return number<int64_t>([](int64_t n) { return Value(n); });
        case 4:
            return number<double>([](double n) { return Value(n); });
        case 5:
            return sequence<std::string>();
        case 6:
            return sequence<Bytes>();
        case 7:
            return list(depth);
        case 8:
            return map(depth);
        }
        // An unknown kind gives nullopt, unlike case 0, which gives a Value that holds null.
        return {};
    }

private:
    template <typename Number>
    bool take(Number &number)
    {
        // Compares sizes instead of moving the pointer first, which could take it beyond the end
        // of the buffer.
        if (size_t(m_end - m_at) < sizeof number)
            return false;
        uint64_t bits = 0;
        for (size_t i = 0; i < sizeof number; ++i)
            bits |= uint64_t(m_at[i]) << (8 * i);
        std::memcpy(&number, &bits, sizeof number);
        m_at += sizeof number;
        return true;
    }

    template <typename Number, typename Make>
    std::optional<Value> number(Make make)
    {
        Number number;
        return take(number) ? std::optional<Value>(make(number)) : std::nullopt;
    }

    // Every element has at least one byte. So a count that is larger than the rest of the bytes is refused, before any
    // memory is taken for it.
    bool count(uint32_t &count) { return take(count) && count <= size_t(m_end - m_at); }

    template <typename Sequence>
    std::optional<Value> sequence()
    {
        uint32_t size = 0;
        if (!count(size))
            return {};
        // count() has made sure that this many bytes are left. A size of 0 gives an empty text or
        // byte array.
        Sequence bytes(m_at, m_at + size);
        m_at += size;
        return Value(std::move(bytes));
    }

    std::optional<Value> list(int depth)
    {
        uint32_t size = 0;
        if (!count(size))
            return {};
        List list;
        for (uint32_t i = 0; i < size; ++i) {
            auto entry = value(depth + 1);
            if (!entry)
                return {};
            list.push_back(std::move(*entry));
        }
        return Value(std::move(list));
    }

    std::optional<Value> map(int depth)
    {
        uint32_t size = 0;
        if (!count(size))
            return {};
        Map map;
        for (uint32_t i = 0; i < size; ++i) {
            auto key = value(depth + 1);
            // After a failed key nothing more is read, so the one check below covers both halves
            // of the pair.
            auto entry = key ? value(depth + 1) : std::nullopt;
            if (!entry)
                return {};
            // Keys may be of any kind, and duplicates are kept in their order.
            map.emplace_back(std::move(*key), std::move(*entry));
        }
        return Value(std::move(map));
    }

    const uint8_t *m_at;
    const uint8_t *m_end;
};

} // namespace

// Searches from the front, so the first of several equal keys wins. The result points into this
// map and is valid only until the map changes or goes away.
const Value *Value::find(const char *key) const
{
    if (auto map = as<Map>()) {
        for (const auto &[name, value] : *map) {
            if (auto text = name.as<std::string>(); text && *text == key)
                return &value;
        }
    }
    return nullptr;
}

// A double gives nothing, even when it holds a whole number.
std::optional<int64_t> Value::integer() const
{
    if (auto narrow = as<int32_t>())
        return *narrow;
    if (auto wide = as<int64_t>())
        return *wide;
    return {};
}

Bytes encode(const Value &value)
{
    Bytes out;
    write(out, value);
    return out;
}

std::optional<Value> decode(const uint8_t *data, size_t size)
{
    Reader reader(data, size);
    auto value = reader.value();
    // The bytes 0, 0 are refused here: the first is a complete null, but the second is left over.
    if (!reader.atEnd())
        return {};
    return value;
}

} // namespace codec
