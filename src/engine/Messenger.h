// The method channels between the host and the application. Calls stay in the process.
#pragma once

#include "engine/codec/MethodCall.h"
#include "engine/host.h"

#include <functional>
#include <map>
#include <string>

class Messenger
{
public:
    using Handler = std::function<codec::Reply(const codec::MethodCall &)>;

    // The application's side: handles the host's calls to a channel.
    void setHandler(const std::string &channel, Handler handler);
    void call(const std::string &channel, const codec::MethodCall &call, std::function<void(codec::Reply)> answered);

    // The host's side: handles the application's calls. When nobody serves a channel, the answer has no bytes.
    void serveFromHost(const std::string &channel, TavuHandler handler, void *context);
    void callFromHost(const std::string &channel, const uint8_t *call, size_t size, TavuReply reply, void *context);

private:
    struct HostHandler {
        TavuHandler handler;
        void *context;
    };

    std::map<std::string, Handler> m_handlers;
    std::map<std::string, HostHandler> m_hostHandlers;
};
