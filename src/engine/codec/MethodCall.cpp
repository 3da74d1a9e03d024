/*
 * Wraps method calls and answers in lists, which encode and decode turn into bytes and back. The
 * kind of an answer isn't written: decodeReply tells it from no bytes, one entry or three entries.
 * Malformed input gives nullopt.
 */
#include "MethodCall.h"

namespace codec {

// A call is the list [method, arguments]; an answer is [value] or [code, message, details].

Bytes encodeCall(const MethodCall &call)
{
    return encode(List{call.method, call.arguments});
}

std::optional<MethodCall> decodeCall(const uint8_t *data, size_t size)
{
    auto value = decode(data, size);
    auto list = value ? value->as<List>() : nullptr;
    if (!list || list->size() != 2)
        return {};
    // Null when the first entry isn't text, and such a call is refused.
    auto method = list->front().as<std::string>();
    if (!method)
        return {};
    return MethodCall{*method, list->back()};
}

Bytes encodeReply(const Reply &reply)
{
    switch (reply.kind) {
    case Reply::Success:
        return encode(List{reply.value});
    case Reply::Error:
        return encode(List{reply.code, reply.message, reply.value});
    case Reply::NotImplemented:
        break;
    }
    return {};
}

std::optional<Reply> decodeReply(const uint8_t *data, size_t size)
{
    // Must come before decode, which refuses empty input and would turn "not implemented" into a
    // malformed reply.
    if (size == 0)
        return Reply::notImplemented();
    auto value = decode(data, size);
    auto list = value ? value->as<List>() : nullptr;
    if (list && list->size() == 1)
        return Reply::success(list->front());
    if (!list || list->size() != 3)
        return {};
    auto code = (*list)[0].as<std::string>();
    auto message = (*list)[1].as<std::string>();
    if (!code || !message)
        return {};
    return Reply::error(*code, *message, (*list)[2]);
}

} // namespace codec
