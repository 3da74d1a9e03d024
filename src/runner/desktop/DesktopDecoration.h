// The title bar's colours and the badge, where the window manager and the launcher support them.
#pragma once

#include "runner/WindowChannels.h"

#include <QWindow>

#include <filesystem>

namespace runner {

class DesktopDecoration : public WindowDecoration
{
public:
    // `folder` is where the colour files for KDE's window manager are written.
    DesktopDecoration(QWindow *window, std::filesystem::path folder);

    void setCaptionColors(Color caption, Color text) override;
    void resetCaptionColors() override;
    void showBadge(int64_t count, bool requestAttention) override;
    void removeBadgeOverlay() override;

private:
    void updateLauncher(int64_t count, bool urgent);

    QWindow *m_window;
    std::filesystem::path m_folder;
    bool m_badgeShown = false;
};

} // namespace runner
