/*
 * Cuts a text into runs in three steps: buildMessageText() takes out the mentions, linkifyText()
 * finds links in the pieces between them, and splitEmojiRuns() divides the rest into letters and
 * emoji. Each step keeps the order of the text.
 */
#include "MessageRuns.h"

#include "base/ChatText.h"
#include "chat/Mentions.h"

#include <algorithm>

QList<MessageRun> splitEmojiRuns(const QString &text)
{
    QList<MessageRun> runs;
    // Goes by code points, as many emoji take two UTF-16 units and would be torn apart otherwise.
    for (const uint codePoint : removeLoneSurrogates(text).toUcs4()) {
        const char32_t c = codePoint;
        const bool joinsAny = c == 0x200D || c == 0xFE0F; // these only change or join the emoji beside them
        const MessageRun::Kind kind = isEmoji(c) ? MessageRun::Emoji : MessageRun::Letters;
        // A joining sign stays in the current run whatever its kind; only at the very beginning
        // does it open one.
        if (runs.isEmpty() || (runs.last().kind != kind && !joinsAny))
            runs << MessageRun{kind, {}};
        runs.last().text += QString::fromUcs4(&c, 1);
    }
    return runs;
}

QList<MessageRun> linkifyText(const QString &text, bool clickableLinks)
{
    if (!clickableLinks)
        return splitEmojiRuns(text);
    static const QRegularExpression punctuation("[)\\],;.!?؟،:]+$");
    QList<MessageRun> runs;
    qsizetype done = 0;
    for (auto links = chatLinkPattern().globalMatch(text); links.hasNext();) {
        const QRegularExpressionMatch match = links.next();
        const QString link = match.captured().remove(punctuation);
        runs << splitEmojiRuns(text.mid(done, match.capturedStart() - done)) << MessageRun{MessageRun::Link, link};
        // Punctuation cut from the link goes to the next piece: a match of 20 characters at 5 that
        // ends in a full stop gives a link of 19, and `done` is 24, the full stop's place.
        done = match.capturedStart() + link.size();
    }
    return runs << splitEmojiRuns(text.mid(done));
}

QList<MessageRun> buildMessageText(const QString &text, const MessageReader &reader)
{
    // Mentions are searched and cut in this same string, since their places wouldn't fit the
    // uncleaned text.
    const QString drawable = removeLoneSurrogates(text);
    if (drawable.trimmed().isEmpty())
        return {};
    QList<MessageRun> runs;
    qsizetype done = 0;
    // The own name stands first, so it wins over another of equal length that is written the same.
    for (const Mention &mention : findMentions(drawable, QStringList(reader.ownName) + reader.knownNames)) {
        runs << linkifyText(drawable.mid(done, mention.start - done), reader.clickableLinks);
        const bool isOwn = mention.name == reader.ownName;
        runs << MessageRun{isOwn ? MessageRun::OwnName : MessageRun::Name, drawable.mid(mention.start, mention.length)};
        done = mention.start + mention.length;
    }
    return runs << linkifyText(drawable.mid(done), reader.clickableLinks);
}
