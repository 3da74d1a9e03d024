// For values that two members of the staff have changed at the same time.
#pragma once

#include "base/FormMerge.h"
#include "ui/Ui.h"

#include <QPointer>

// Asks the user whose contested values to save, and returns all values as he has decided. By then the service may have
// others again, so merge them with its present ones. `names` maps each value to the key of its name's text. Nothing when he
// closes the question: then nothing is to be saved. When he has closed the form's view meanwhile, the question waits until
// he is free.
Task<std::optional<QJsonObject>> askWhose(Ui ui, FormMerge form, QHash<QString, QString> names, QPointer<QObject> view);
