// Rules for texts that one member can put in front of others: what is taken out, how long they may be, what
// counts as an emoji, what is a link.
#pragma once

#include <QRegularExpression>
#include <QString>

#include <optional>

inline constexpr QStringView clearAllMarker = u"__CLEAR_ALL_MESSAGES__"; // this text from staff clears the chat
inline constexpr QLatin1StringView clearsChat{"clearsChat"}; // so does this value; older programs know only the text
inline constexpr int mostEmoji = 10; // in one message
inline constexpr int longestChatText = 1000; // in code points

enum class Lines { One, Many };

// Takes out what can't be seen or turns the order of letters, and cuts after `longest` code points. A text that
// would look empty is empty. In many lines, what shapes the letters beside it stays; in one, a name with it would look
// like another's.
QString sanitizeText(const QString &text, Lines lines, int longest);
QString sanitizeChatText(const QString &text); // at most longestChatText, in many lines; keeps the clearAllMarker
QString sanitizeMultilineText(const QString &text); // at most 200
QString sanitizeSingleLine(const QString &text); // at most 64, for names and labels
QString sanitizeShortName(const QString &text); // at most 16, for an emoji

bool isVisuallyBlank(const QString &text);
bool isClearAllMarker(const QString &text);

// Half a surrogate pair can't be drawn, or written as UTF-8.
QString removeLoneSurrogates(const QString &text);

// ":)" and its like become emoji, but not within links, nor where a letter or a digit touches them.
QString replaceEmoticonsWithEmoji(const QString &text);

// The emoticon at the caret, so that it can be replaced while the user types.
struct TypedEmoticon {
    int length;    // of what is replaced before the caret
    QString emoji; // and what stands there then
};
std::optional<TypedEmoticon> emoticonBefore(const QString &text, qsizetype caret);

// Counts emoji as older clients do, which take East Asian letters for emoji, too. They drop a message with more than
// `mostEmoji`, so the sender must be told before it is sent.
int countEmojiAsOlderClients(const QString &text);

// Whether it is an emoji, to draw it larger and to judge what others send.
bool isEmoji(char32_t codePoint);
int countRealEmoji(const QString &text);
int countShownEmoji(const QString &text); // a family counts once, though it is made of several
// Whether the text is a single emoji. Flags and families count as one.
bool isSingleEmoji(const QString &text);

const QRegularExpression &chatLinkPattern();
