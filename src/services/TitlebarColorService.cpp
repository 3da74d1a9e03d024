#include "TitlebarColorService.h"

#include "engine/Messenger.h"
#include "services/UserSettings.h"

#include <QDebug>

void TitlebarColorService::setTitleBarColor(const QColor &color)
{
    const codec::Map components = {{"r", color.red()}, {"g", color.green()}, {"b", color.blue()}};
    m_messenger.call("tavuapp/titlebar", {"setTitleBarColor", components}, [](const codec::Reply &reply) {
        if (reply.kind != codec::Reply::Success)
            qWarning("TitlebarColorService: setColor failed: %s", reply.message.c_str());
    });
}

void TitlebarColorService::applyAppTitleBarColor()
{
    setTitleBarColor(m_settings.darkMode() ? "#1E1E1E" : "#1976D2");
}
