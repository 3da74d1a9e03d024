#include "TitlebarColorService.h"

#include "engine/Messenger.h"
#include "services/UserSettings.h"

#include <QDebug>

TitlebarColorService::TitlebarColorService(Messenger &messenger, const UserSettings &settings, QObject *parent)
    : QObject(parent), m_messenger(messenger), m_settings(settings)
{
    connect(&settings, &UserSettings::changed, this, [this] {
        if (m_shownAppColor.isValid() && m_shownAppColor != appColor())
            applyAppTitleBarColor();
    });
}

QColor TitlebarColorService::appColor() const
{
    return m_settings.darkMode() ? "#1E1E1E" : "#1976D2";
}

void TitlebarColorService::setTitleBarColor(const QColor &color)
{
    m_shownAppColor = QColor();
    const codec::Map components = {{"r", color.red()}, {"g", color.green()}, {"b", color.blue()}};
    m_messenger.call("tavuapp/titlebar", {"setTitleBarColor", components}, [](const codec::Reply &reply) {
        if (reply.kind != codec::Reply::Success)
            qWarning("TitlebarColorService: setColor failed: %s", reply.message.c_str());
    });
}

void TitlebarColorService::applyAppTitleBarColor()
{
    const QColor color = appColor();
    setTitleBarColor(color);
    m_shownAppColor = color;
}
