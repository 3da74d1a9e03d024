// Makes the system hand addresses of a scheme to this program, for the user who runs it.
#pragma once

#include <QString>

// Called at each start, so that the entry is right after the program was moved. `name` is what people read.
void registerUrlScheme(const QString &scheme, const QString &name);
