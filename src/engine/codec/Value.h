// The values that a method channel carries, and their binary form, which is our own. Plain C++: the host is
// built without Qt.
#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <utility>
#include <variant>
#include <vector>

namespace codec {

struct Value;
using Bytes = std::vector<uint8_t>;
using List = std::vector<Value>;
using Map = std::vector<std::pair<Value, Value>>; // in the order in which it was written

struct Value : std::variant<std::monostate, bool, int32_t, int64_t, double, std::string, Bytes, List, Map> {
    using variant::variant;

    Value(const char *text) : variant(std::string(text)) {}

    bool isNull() const { return index() == 0; }

    template <typename T>
    const T *as() const
    {
        return std::get_if<T>(static_cast<const variant *>(this));
    }

    // An entry of a map by its text key; null where this is no map or has no such key.
    const Value *find(const char *key) const;

    // A whole number of either width.
    std::optional<int64_t> integer() const;
};

Bytes encode(const Value &value);

// Nothing when the bytes are cut short, hold an unknown kind, nest too deep, or go on after the value.
std::optional<Value> decode(const uint8_t *data, size_t size);

} // namespace codec
