// For values that two members of the staff have changed at the same time.
#pragma once

#include "base/FormMerge.h"
#include "ui/Ui.h"

// Merges the form, and asks the user whose contested values to save. `names` maps each value to the key of its name's
// text. Nothing when he closes the question: then nothing is to be saved.
Task<std::optional<QJsonObject>> mergeAndAsk(const Ui &ui, FormMerge form, QHash<QString, QString> names);
