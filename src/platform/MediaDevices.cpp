/*
 * Finds a device in a list by its id, and by its label only when no id matches.
 */
#include "MediaDevices.h"

#include <algorithm>

std::optional<MediaDevice> findByIdOrName(const QList<MediaDevice> &devices, const QString &id, const QString &label)
{
    const auto first = [&](const QString &wanted, auto matches) -> std::optional<MediaDevice> {
        const auto found = std::find_if(devices.begin(), devices.end(), matches);
        // An empty wish finds nothing, or else it would match a device whose label is empty.
        return wanted.isEmpty() || found == devices.end() ? std::nullopt : std::optional(*found);
    };
    const QString sameId = id.trimmed();
    // Case and outer spaces don't count: " USB Mic" finds "usb mic".
    const QString sameLabel = label.trimmed().toLower();
    const auto byId = first(sameId, [&](const MediaDevice &device) { return device.id == sameId; });
    return byId ? byId : first(sameLabel, [&](const MediaDevice &device) {
        return device.label.trimmed().toLower() == sameLabel;
    });
}
