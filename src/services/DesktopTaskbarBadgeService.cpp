/*
 * The latest count is remembered apart from the number on the button. While the window is active
 * the button is cleared; when it stops being active, the remembered count returns without a call
 * for attention.
 */
#include "DesktopTaskbarBadgeService.h"

#include "engine/Messenger.h"
#include "services/UserSettings.h"

void DesktopTaskbarBadgeService::setWindowActive(bool active)
{
    m_isWindowActive = active;
    show(active ? 0 : m_count, false);
}

void DesktopTaskbarBadgeService::updateTaskbarBadge(int count)
{
    m_count = count;
    // With 2 shown, a count of 3 may ask for attention, but 1 just lowers the number.
    if (!m_isWindowActive)
        show(count, count > m_shownCount && !m_settings.silentPrivateAlerts());
}

void DesktopTaskbarBadgeService::show(int count, bool requestAttention)
{
    if (count == m_shownCount)
        return;
    m_shownCount = count;
    const codec::Map badge = {{"count", count}, {"requestAttention", requestAttention}};
    const codec::MethodCall call =
        count > 0 ? codec::MethodCall{"setBadge", badge} : codec::MethodCall{"clearBadge", {}};
    m_messenger.call("tavuapp/taskbar_badge", call, [](const codec::Reply &reply) {
        if (reply.kind != codec::Reply::Success)
            qWarning("DesktopTaskbarBadgeService: setBadge failed: %s", reply.message.c_str());
    });
}
