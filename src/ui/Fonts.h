// The fonts that come with the program.
#pragma once

#include <QString>

namespace fonts {

// Takes in one file of assets/fonts and answers its family.
QString load(const QString &file);

// All weights of the program's own font, and how letters are drawn in all views.
void loadAppFont();

// The system's fonts have changed.
void reload();

} // namespace fonts
