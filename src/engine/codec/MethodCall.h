// A call on a method channel and the three kinds of answer, as bytes.
#pragma once

#include "Value.h"

namespace codec {

struct MethodCall {
    std::string method;
    Value arguments;
};

struct Reply {
    enum Kind { Success, Error, NotImplemented };

    Kind kind = NotImplemented;
    Value value; // the result, or an error's details
    std::string code;
    std::string message;

    static Reply success(Value value = {}) { return {Success, std::move(value), {}, {}}; }
    static Reply error(std::string code, std::string message, Value details = {})
    {
        return {Error, std::move(details), std::move(code), std::move(message)};
    }
    static Reply notImplemented() { return {}; }
};

Bytes encodeCall(const MethodCall &call);
std::optional<MethodCall> decodeCall(const uint8_t *data, size_t size);

// "Not implemented" has no bytes, like a channel that nobody serves.
Bytes encodeReply(const Reply &reply);
std::optional<Reply> decodeReply(const uint8_t *data, size_t size);

} // namespace codec
