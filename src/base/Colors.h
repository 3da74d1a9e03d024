// Colours as the service writes them, and mixed ones.
#pragma once

#include <QColor>

// "#RRGGBB" or "#AARRGGBB", the "#" may be missing; the fallback for any other text.
QColor parseColor(const QString &text, const QColor &fallback = {});

// For the colours of premium rooms, in which the opacity doesn't count: the last six digits are taken, however many
// there are. Invalid for a text that is no number.
QColor parseHexColor(const QString &text);

// Mixes two colours. `share` is how much of the other one is taken, from 0 to 1.
QColor blend(const QColor &color, const QColor &other, double share);

// How well one can be seen on the other: from 1 (the same colour) to 21 (black on white). Signs need 3, texts 4.5.
double contrast(const QColor &one, const QColor &other);

// Whether it is rather light than dark, by its luminance.
bool isLightColor(const QColor &color);

// The colour, made darker or lighter where that is needed to have the contrast `least` with the ground.
QColor distinctOn(const QColor &ground, const QColor &color, double least);

// The colour, opaque; black in place of one that is too light for texts.
QColor legibleTextColor(const QColor &color);
