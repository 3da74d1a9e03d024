// Several of the staff can have the same form open. So what the others have saved meanwhile is fetched before one of them
// saves, and only his own changes are laid over it.
#pragma once

#include "ui/Ui.h"

#include <QJsonObject>

struct FormMerge {
    QJsonObject loaded;  // what the user began with
    QJsonObject wanted;  // what he made of it
    QJsonObject present; // what the service has now

    // Those of his values that others have changed, too, to something else
    QStringList contested() const;

    // What to save. Of the contested values it has the user's own, or else the others'.
    QJsonObject merged(bool withContested = true) const;
};

// The same, and he is asked what becomes of the contested ones. `names` has the key of the text that a value is called by.
Task<QJsonObject> mergeAndAsk(const Ui &ui, FormMerge form, QHash<QString, QString> names);

// Whether a save has arrived, by what the service has now. It may have mended a text, so values that are no longer the old
// ones count.
bool hasTaken(const QJsonObject &saved, const QJsonObject &before, const QJsonObject &now);
