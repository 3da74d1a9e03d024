// The name under which a user joins a room.
#pragma once

#include <QRegularExpression>

// The emoji that a name may not hold, and the marks that join and colour them; one code point at a time.
const QRegularExpression &nameEmojiPattern();

// What a field for names keeps of what is typed or pasted into it.
QString filterDisplayNameInput(const QString &text);

// The key of the text that says what is wrong with a name; empty for a valid one.
QString validateDisplayName(const QString &name);

// Without emoji and control characters, with single spaces, and not too long.
QString normalizeDisplayName(const QString &name);
