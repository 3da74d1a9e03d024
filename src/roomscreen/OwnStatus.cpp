/*
 * Looks up the icon and colour of a status in one fixed table, and lets the user choose his own
 * status from the same table. The choice runs as a task in m_choosing: it waits for the dialog,
 * sets the status on the local user and then shows a notice for two seconds. A change of the
 * session ends a choice that is still open.
 */
#include "OwnStatus.h"

#include "ui/Theme.h"

namespace {

struct Preset {
    QString name; // the name that is sent to the others; empty for "online"
    QString key;  // the key of its text
    QString icon;
    QColor color;
};

const QList<Preset> &presets()
{
    static const QList<Preset> presets = {
        {"", "online", "check-circle", Theme::successColor()},
        {"away", "away", "schedule", Theme::warningColor()},
        {"busy", "busy", "do-not-disturb-on", Theme::dangerColor()},
        {"on_phone", "on_phone", "phone-in-talk", "#2196F3"},
        {"in_car", "in_car", "directions-car", "#9C27B0"},
        {"eating", "eating", "restaurant", "#795548"},
        {"sleeping", "sleeping", "bedtime", "#3F51B5"},
    };
    return presets;
}

const Preset &presetOf(const QString &status)
{
    // Shares the empty name of "online", but is grey: "" is found in the table and gets the
    // success colour, while a name that isn't there gets #9E9E9E.
    static const Preset unknown{"", "online", "check-circle", "#9E9E9E"};
    const auto found = std::ranges::find(presets(), status, &Preset::name);
    return found == presets().end() ? unknown : *found;
}

} // namespace

OwnStatus::OwnStatus(const Ui &ui, RoomController &room) : m_ui(ui), m_room(room)
{
    connect(&room, &RoomController::sessionChanged, this, [this] { m_choosing.end(); });
}

QString OwnStatus::icon(const QString &status)
{
    return presetOf(status).icon;
}

QColor OwnStatus::color(const QString &status)
{
    return presetOf(status).color;
}

void OwnStatus::showStatusDialog()
{
    m_choosing.restart(chooseStatus());
}

Task<> OwnStatus::chooseStatus()
{
    QVariantList rows;
    for (const Preset &preset : presets())
        rows << QVariantMap{{"name", preset.name}, {"text", m_ui.text("room.status." + preset.key)}};
    const QVariantMap values{{"presets", rows}, {"current", m_room.localUser()->localStatus()}};
    const auto chosen = co_await m_ui.dialogs.showAppDialog("StatusDialog", values);
    // Tests whether there is an answer, not whether it is empty: the answer for "online" is an
    // empty string.
    if (!chosen)
        co_return;
    // The dialog returns only a name, but the notice needs the key, which differs from the name
    // for "online".
    const Preset preset = presetOf(chosen->toString());
    m_room.localUser()->setLocalStatus(preset.name);
    const QString text = m_ui.text("room.status." + preset.key);
    m_ui.notices.showSnackBar(m_ui.text("room.status.changed", {{"status", text}}), {}, std::chrono::seconds(2));
}
