#include "TestEngine.h"

#include "engine/codec/MethodCall.h"
#include "engine/host.h"

#include <cstdio>
#include <cstring>
#include <map>
#include <sstream>
#include <thread>
#include <unistd.h>
#include <vector>

using namespace testengine;

struct TavuView {
    struct Channel {
        TavuHandler handler;
        void *context;
    };
    struct Waiting {
        void (*callback)(void *);
        void *context;
    };

    void *window;
    std::map<std::string, Channel> channels;
    std::vector<Waiting> nextFrame;
};

namespace {

codec::Value valueOf(const std::string &text)
{
    if (text == "true" || text == "false")
        return text == "true";
    if (text.find_first_not_of("-0123456789") == std::string::npos)
        return int32_t(std::stoi(text));
    return text;
}

void writeReply(void *, const uint8_t *envelope, size_t size)
{
    auto reply = codec::decodeReply(envelope, size);
    if (reply->kind == codec::Reply::Error)
        record("error " + reply->code + ": " + reply->message);
    else
        record(reply->kind == codec::Reply::Success ? "success" : "not implemented");
}

void callHost(TavuView &view, std::istream &words)
{
    std::string channel, word;
    codec::MethodCall call;
    words >> channel >> call.method;
    codec::Map arguments;
    while (words >> word) {
        auto sign = word.find('=');
        arguments.emplace_back(word.substr(0, sign), valueOf(word.substr(sign + 1)));
    }
    if (!arguments.empty())
        call.arguments = std::move(arguments);
    auto bytes = codec::encodeCall(call);
    auto served = view.channels.at(channel);
    served.handler(served.context, bytes.data(), bytes.size(), writeReply, nullptr);
}

void run(TavuView &view, const std::string &command)
{
    std::istringstream words(command);
    std::string verb;
    words >> verb;
    if (verb == "frame") {
        for (auto waiting : std::exchange(view.nextFrame, {}))
            waiting.callback(waiting.context);
        record("drawn");
    } else if (verb == "hang") {
        record("hangs");
        std::this_thread::sleep_for(std::chrono::hours(1));
    } else if (verb == "call") {
        callHost(view, words);
    } else {
        runPlatformCommand(command);
    }
}

void readCommands(TavuView *view)
{
    std::string line;
    for (char c; read(0, &c, 1) == 1;) {
        if (c != '\n') {
            line += c;
            continue;
        }
        bool last = line == "end"; // a thread that waits for more holds up the end of a Windows process
        runOnUserThread([view, command = std::exchange(line, {})] { run(*view, command); });
        if (last)
            return;
    }
}

TavuView *createView(const TavuProject *project, void *parent, int width, int height, const char *name)
{
    std::string line = "start";
    for (int i = 0; i < project->argumentCount; ++i)
        line += std::string(" [") + project->arguments[i] + ']';
    record(line);
    if (line.find("[--without-view]") != std::string::npos)
        return nullptr;
    auto view = new TavuView{makeWindow(parent, width, height, name), {}, {}};
    std::thread(readCommands, view).detach();
    return view;
}

void destroyView(TavuView *view)
{
    destroyWindow(view->window);
    record("view destroyed");
}

void onNextFrame(TavuView *view, void (*callback)(void *), void *context)
{
    view->nextFrame.push_back({callback, context});
}

bool windowMessage(TavuView *, void *, uint32_t message, uintptr_t, intptr_t lParam, intptr_t *result)
{
    *result = 0;
    return takeWindowMessage(message, lParam);
}

void serveChannel(TavuView *view, const char *channel, TavuHandler handler, void *context)
{
    view->channels[channel] = {handler, context};
}

void callMethod(TavuView *, const char *channel, const uint8_t *bytes, size_t size, TavuReply, void *)
{
    auto call = codec::decodeCall(bytes, size);
    auto text = call->arguments.as<std::string>();
    record(std::string(channel) + ' ' + call->method + (text ? " [" + *text + ']' : ""));
}

const TavuHostTable table = {
    TAVU_HOST_VERSION, createView,  destroyView,   [](TavuView *view) { return view->window; },
    [](TavuView *) {}, onNextFrame, windowMessage, [](TavuView *) { record("fonts reloaded"); },
    serveChannel,      callMethod,
};

} // namespace

void testengine::record(const std::string &line)
{
    std::puts(line.c_str());
    std::fflush(stdout);
}

extern "C"
#ifdef _WIN32
    __declspec(dllexport)
#else
    __attribute__((visibility("default")))
#endif
    const TavuHostTable *
    tavu_host_table(uint32_t version)
{
    return version == TAVU_HOST_VERSION ? &table : nullptr;
}
