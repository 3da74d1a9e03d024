// The program's one window, with the engine's view in it.
#pragma once

#include "Win32Decoration.h"
#include "Win32Window.h"
#include "runner/EngineView.h"

#include <optional>

namespace runner {

// The text of a link that a second start sends with WM_COPYDATA.
inline constexpr ULONG_PTR deepLinkTag = 0x54415655;

class MainWindow : public Win32Window
{
public:
    // The application's command-line arguments, without the program's own name.
    explicit MainWindow(std::vector<std::string> arguments) : m_arguments(std::move(arguments)) {}

protected:
    LRESULT MessageHandler(HWND window, UINT message, WPARAM wParam, LPARAM lParam) override;
    bool OnCreate() override;
    void OnDestroy() override;

private:
    void endWithSession();
    bool forwardDeepLink(const COPYDATASTRUCT &record);

    std::vector<std::string> m_arguments;
    std::optional<Win32Decoration> m_decoration;
    std::unique_ptr<EngineView> m_view; // deleted first, as the application may still call this window
};

} // namespace runner
