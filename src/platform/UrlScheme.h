// Makes the system hand addresses of a scheme to this program, for the user who runs it.
#pragma once

#include <QString>

// At each start, so that the entry follows a program that was moved. `name` is what people read.
void registerUrlScheme(const QString &scheme, const QString &name);
