// Marks the program's button in the taskbar while something waits for the user behind other windows.
#pragma once

class UserSettings;
class Messenger;

class DesktopTaskbarBadgeService
{
public:
    DesktopTaskbarBadgeService(Messenger &messenger, const UserSettings &settings)
        : m_messenger(messenger), m_settings(settings)
    {}

    void setWindowActive(bool active);

    // `count` is how many things wait for the user. When there are more than before, the button asks for attention.
    void updateTaskbarBadge(int count);

private:
    void show(int count, bool requestAttention);

    Messenger &m_messenger;
    const UserSettings &m_settings;
    bool m_isWindowActive = true;
    int m_count = 0;
    int m_shownCount = 0;
};
