/*
 * Wraps the host table's functions, which take plain function pointers with a context, in an
 * object that owns one view. Calls from the application arrive as bytes, are decoded, pass through
 * their channel's handler and go back as an encoded reply. Calls to the application are encoded
 * and sent without a way to answer.
 */
#include "EngineView.h"

#include "DebugOutput.h"
#include "Links.h"

namespace runner {

std::unique_ptr<EngineView> EngineView::create(const TavuHostTable &table, const Start &start)
{
    std::vector<const char *> arguments;
    for (const std::string &argument : start.arguments)
        arguments.push_back(argument.c_str());
    // The project only borrows the strings of start and the array above, so both must last until
    // createView returns.
    TavuProject project{start.dataFolder.c_str(), int(arguments.size()), arguments.data()};
    TavuView *view = table.createView(&project, start.parent, start.width, start.height, "Tavu");
    return std::unique_ptr<EngineView>(view ? new EngineView(table, view) : nullptr);
}

EngineView::~EngineView()
{
    // This runs before the members are destroyed, so the handlers still exist while the engine
    // takes the view down.
    m_table.destroyView(m_view);
}

void EngineView::drawFirstFrame(std::function<void()> drawn)
{
    m_firstFrameDrawn = std::move(drawn);
    // Only a lambda without captures converts to a function pointer, so the callback waits in a
    // member and is reached through self.
    m_table.onNextFrame(m_view, [](void *self) { static_cast<EngineView *>(self)->m_firstFrameDrawn(); }, this);
    m_table.redraw(m_view);
}

void EngineView::serve(const char *channel, Handler handler)
{
    auto answer = [](void *context, const uint8_t *bytes, size_t size, TavuReply reply, void *replyContext) {
        auto call = codec::decodeCall(bytes, size);
        // Bytes that can't be decoded get the same answer as an unknown method.
        auto result = call ? (*static_cast<Handler *>(context))(*call) : codec::Reply::notImplemented();
        codec::Bytes envelope = codec::encodeReply(result);
        reply(replyContext, envelope.data(), envelope.size());
    };
    m_handlers.push_back(std::move(handler));
    m_table.serveChannel(m_view, channel, answer, &m_handlers.back());
}

void EngineView::call(const char *channel, const codec::MethodCall &call)
{
    codec::Bytes bytes = codec::encodeCall(call);
    m_table.callMethod(m_view, channel, bytes.data(), bytes.size(), nullptr, nullptr);
}

void forwardDeepLink(EngineView *view, std::string_view text)
{
    std::string_view link = trimForwardedLink(text);
    debugLine("TAVU Deep Link received: ", withoutQuery(link));
    if (view)
        view->call("tavuapp/deeplink", {"onDeepLink", std::string(link)});
}

void reportCloseRequest(EngineView &view)
{
    view.call("tavuapp/lifecycle", {"onWindowCloseRequested", {}});
}

void reportSessionEnd(EngineView &view)
{
    view.call("tavuapp/lifecycle", {"onSessionEnding", {}});
}

} // namespace runner
