/*
 * Builds a menu entry from a door's present state.
 */
#include "MenuAction.h"

MenuAction MenuAction::door(const Ui &ui, const QString &name, const QVariantMap &values, const QString &text)
{
    const std::optional<DoorEntry> entry = ui.openers.entry(name, values);
    if (!entry)
        return {.isOffered = false};
    // The name and values are copied, but `openers` is only referred to and must outlive the
    // entry.
    return {entry->icon, entry->color, text.isEmpty() ? entry->text : text,
            [&openers = ui.openers, name, values] { openers.open(name, values); }};
}
