/*
 * Carries method calls in both directions, with one table of handlers by channel for each side.
 * Calls and replies cross to the host as encoded bytes, and a reply comes back through a plain
 * function with a context pointer.
 */
#include "Messenger.h"

#include <memory>

void Messenger::setHandler(const std::string &channel, Handler handler)
{
    m_handlers[channel] = std::move(handler);
}

void Messenger::call(const std::string &channel, const codec::MethodCall &call,
                     std::function<void(codec::Reply)> answered)
{
    const auto host = m_hostHandlers.find(channel);
    if (host == m_hostHandlers.end()) {
        answered(codec::Reply::notImplemented());
        return;
    }
    using Answered = decltype(answered);
    // It captures nothing, as only then can it become a plain function pointer; the callback
    // travels as the context instead. The first reply deletes that callback, so the host must
    // reply exactly once.
    const auto reply = [](void *context, const uint8_t *envelope, size_t size) {
        const std::unique_ptr<Answered> then(static_cast<Answered *>(context));
        (*then)(codec::decodeReply(envelope, size).value_or(codec::Reply::notImplemented()));
    };
    const codec::Bytes bytes = codec::encodeCall(call);
    host->second.handler(host->second.context, bytes.data(), bytes.size(), reply, new Answered(std::move(answered)));
}

void Messenger::serveFromHost(const std::string &channel, TavuHandler handler, void *context)
{
    if (handler)
        m_hostHandlers[channel] = {handler, context};
    else
        m_hostHandlers.erase(channel);
}

void Messenger::callFromHost(const std::string &channel, const uint8_t *bytes, size_t size, TavuReply reply,
                             void *context)
{
    codec::Bytes envelope;
    const auto handler = m_handlers.find(channel);
    const auto call = codec::decodeCall(bytes, size);
    // Without a handler or a readable call the envelope stays empty, and the host still gets its
    // reply.
    if (handler != m_handlers.end() && call)
        envelope = codec::encodeReply(handler->second(*call));
    // The bytes only live until this method returns, so the host must copy what it wants to keep.
    if (reply)
        reply(context, envelope.data(), envelope.size());
}
