// The fonts that come with the program.
#pragma once

#include <QString>

namespace fonts {

// Adds one file of assets/fonts to the program's fonts and returns the name of its family.
QString load(const QString &file);

// All weights of the program's own font, and how letters are drawn in all views.
void loadAppFont();

// To be called when the system's fonts have changed.
void reload();

} // namespace fonts
