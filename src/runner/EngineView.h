// The engine and its view as the host holds them.
#pragma once

#include "engine/codec/MethodCall.h"
#include "engine/host.h"

#include <functional>
#include <list>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace runner {

class EngineView
{
public:
    struct Start {
        std::string dataFolder;
        std::vector<std::string> arguments; // without the program's own name
        void *parent = nullptr;
        int width = 0;
        int height = 0;
    };
    using Handler = std::function<codec::Reply(const codec::MethodCall &)>;

    // Null when the engine or its view can't be made.
    static std::unique_ptr<EngineView> create(const TavuHostTable &table, const Start &start);
    ~EngineView();
    EngineView(const EngineView &) = delete;
    EngineView &operator=(const EngineView &) = delete;

    void *nativeWindow() const { return m_table.nativeWindow(m_view); }
    void reloadFonts() { m_table.reloadFonts(m_view); }
    bool windowMessage(void *window, uint32_t message, uintptr_t wParam, intptr_t lParam, intptr_t *result)
    {
        return m_table.windowMessage(m_view, window, message, wParam, lParam, result);
    }

    // Calls back after the first frame, which is drawn while the window is still hidden.
    void drawFirstFrame(std::function<void()> drawn);

    void serve(const char *channel, Handler handler);

    // Returns at once, without the application's answer.
    void call(const char *channel, const codec::MethodCall &call);

private:
    EngineView(const TavuHostTable &table, TavuView *view) : m_table(table), m_view(view) {}

    const TavuHostTable &m_table;
    TavuView *m_view;
    std::list<Handler> m_handlers; // a list, as the engine keeps the addresses of its elements
    std::function<void()> m_firstFrameDrawn;
};

// Hands over a link from a second start. Before there is an engine, it is only written to the debug output.
void forwardDeepLink(EngineView *view, std::string_view text);
void reportCloseRequest(EngineView &view);

// Called when the user's session on this computer ends, or when the program is told to end. The application leaves its
// room without asking, and then ends the process.
void reportSessionEnd(EngineView &view);

} // namespace runner
