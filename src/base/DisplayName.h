// The name under which a user joins a room.
#pragma once

#include <QRegularExpression>

inline constexpr int longestDisplayName = 30; // in code points

// The emoji that a name may not hold, and the marks that join and colour them; one code point at a time.
const QRegularExpression &nameEmojiPattern();

// What a field for names keeps of what is typed or pasted into it.
QString filterDisplayNameInput(const QString &text);

// The key of the text that says what is wrong with a name; empty for a valid one.
QString validateDisplayName(const QString &name);

// The name as the others will read it: without emoji and without what can't be seen, with single spaces, and not too
// long. A name with an invisible letter would else pass for another one.
QString normalizeDisplayName(const QString &name);
