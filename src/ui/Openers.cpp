/*
 * Finds a door by its name and asks isOpen at every call, so a door that has closed since a menu
 * showed it isn't opened.
 */
#include "Openers.h"

std::optional<DoorEntry> Openers::entry(const QString &door, const QVariantMap &values) const
{
    const auto found = m_doors.constFind(door);
    if (found == m_doors.constEnd() || (found->entry.isOpen && !found->entry.isOpen(values)))
        return std::nullopt;
    // A copy, so that adapt() changes what is shown now and not the registered entry.
    DoorEntry entry = found->entry;
    if (entry.adapt)
        entry.adapt(entry, values);
    return entry;
}

void Openers::open(const QString &door, const QVariantMap &values) const
{
    const auto found = m_doors.constFind(door);
    if (found != m_doors.constEnd() && found->open && offers(door, values))
        found->open(values);
}

void Openers::hold(const QString &door, const QVariantMap &values) const
{
    const auto held = entry(door, values);
    if (held && held->hold && held->state == DoorEntry::Active)
        held->hold(values);
}
