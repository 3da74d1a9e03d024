// The program's one window, with the engine's view in it.
#pragma once

#include "Win32Decoration.h"
#include "Win32Window.h"
#include "runner/EngineView.h"

#include <optional>

namespace runner {

// Marks the WM_COPYDATA message by which a second start sends its link.
inline constexpr ULONG_PTR deepLinkTag = 0x54415655;

class MainWindow : public Win32Window
{
public:
    // The application's command-line arguments, without the program's own name.
    explicit MainWindow(std::vector<std::string> arguments) : m_arguments(std::move(arguments)) {}

protected:
    LRESULT handleMessage(HWND window, UINT message, WPARAM wParam, LPARAM lParam) override;
    bool onCreate() override;
    void onDestroy() override;

private:
    void endWithSession();
    bool forwardDeepLink(const COPYDATASTRUCT &record);

    std::vector<std::string> m_arguments;
    std::optional<Win32Decoration> m_decoration;
    std::unique_ptr<EngineView> m_view; // deleted first, as the application may still call this window
};

} // namespace runner
