// Emoji as small pictures. As text they cost many times the work and memory, and a font that lacks one shows boxes, or
// its parts side by side.
#pragma once

#include <QImage>

// On any thread.
QImage drawEmoji(const QString &emoji, const QSize &size);

// Whether this machine's font has it as one picture.
bool canDrawEmoji(const QString &emoji);
