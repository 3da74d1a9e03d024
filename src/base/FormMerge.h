// The same form can be open in several places: staff share a room's settings, and the user may edit his profile on two
// devices. Before one of them saves, the present values are fetched from the service, and only what was changed in this
// form is laid over them. So nobody undoes the changes of others.
#pragma once

#include <QJsonObject>

struct FormMerge {
    QJsonObject loaded; // the values when the user opened the form
    QJsonObject wanted; // the values after his changes
    QJsonObject present; // what the service has now

    // The values that both the user and others have changed, to different ones
    QStringList contested() const;

    // The values to save. For contested ones this takes the user's own, or with `withContested`
    // false those of the others.
    QJsonObject merged(bool withContested = true) const;
};

// Whether a save has reached the service, judged by its present values. The service may have corrected a text, so a
// value counts as saved when it is no longer the one from before.
bool hasTaken(const QJsonObject &saved, const QJsonObject &before, const QJsonObject &now);
