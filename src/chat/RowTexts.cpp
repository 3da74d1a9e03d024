#include "RowTexts.h"

#include "base/ChatText.h"
#include "base/Translations.h"
#include "chat/MessageRuns.h"

#include <QRegularExpression>

namespace {

struct Pattern {
    QRegularExpression expression;
    QList<bool> highlighted; // which of the pattern's groups are names; the groups are joined with blanks
};

// The chat keeps a line as plain text, in the language in which it was written. So its names are found by patterns, one
// for each sentence and language.
const QList<Pattern> &patterns()
{
    static const QList<Pattern> patterns = {
        {QRegularExpression("^(قام)\\s+(.+?)\\s+(بحذف رسالة)\\s+(.+)$"), {false, true, false, true}},
        {QRegularExpression("^(.+?)\\s+(deleted a message from)\\s+(.+)$"), {true, false, true}},
        {QRegularExpression("^(.+?)\\s+(a supprimé un message de)\\s+(.+)$"), {true, false, true}},
        {QRegularExpression("^(قام)\\s+(.+?)\\s+(بمشاهدة ملفك الشخصي)$"), {false, true, false}},
        {QRegularExpression("^(.+?)\\s+(viewed your profile|a consulté votre profil)$"), {true, false}},
        {QRegularExpression("^(.*للمستخدم)\\s+(.+?)\\s+(بواسطة[:：])\\s*(.+)$"), {false, true, false, true}},
        {QRegularExpression("^(.+?)\\s+(انضم للغرفة|غادر الغرفة|joined the room|left the room|a rejoint le salon|"
                            "a quitté le salon)$"),
         {true, false}},
        // Any other sentence that ends in a colon and a name
        {QRegularExpression("^([^:：\\n]*[:：])\\s*(\\S.{0,79})$"), {false, true}},
    };
    return patterns;
}

} // namespace

QList<SystemTextPart> splitSystemText(const QString &text)
{
    for (const Pattern &pattern : patterns()) {
        const QRegularExpressionMatch match = pattern.expression.match(text);
        if (!match.hasMatch())
            continue;
        QList<SystemTextPart> parts;
        for (int i = 0; i < pattern.highlighted.size(); ++i) {
            const bool isHighlighted = pattern.highlighted[i];
            const QString before = i > 0 && !isHighlighted ? " " : "";
            const QString after = i + 1 < pattern.highlighted.size() && !isHighlighted ? " " : "";
            parts << SystemTextPart{isHighlighted, before + match.captured(i + 1) + after};
        }
        return parts;
    }
    return {{false, text}};
}

static const QString isolate = QChar(0x2068), endOfIsolate = QChar(0x2069);

QString RowTexts::linesApart(const QString &text)
{
    return text.contains(u'\n') ? isolate + QString(text).replace("\n", endOfIsolate + '\n' + isolate) + endOfIsolate
                                : text;
}

static QString escaped(const QString &text)
{
    return text.toHtmlEscaped().replace(u'\n', "<br>").replace("  ", "&nbsp; "); // of several spaces it shows one
}

QString RowTexts::systemText(const QString &text)
{
    // A name keeps the direction of its own letters. The mark that a sentence may begin with is not part of the name.
    const QString sentence = removeLoneSurrogates(text);
    const bool isMarked = sentence.startsWith(QChar(0x200E)) || sentence.startsWith(QChar(0x200F));
    QString markup = sentence.left(isMarked ? 1 : 0);
    for (const SystemTextPart &part : splitSystemText(sentence.mid(markup.size())))
        markup += part.highlighted ? "<b>" + isolate + escaped(part.text) + endOfIsolate + "</b>" : escaped(part.text);
    return markup;
}

QString RowTexts::welcomeText(const QString &text)
{
    QString markup;
    for (const MessageRun &run : splitEmojiRuns(text)) {
        const bool isEmoji = run.kind == MessageRun::Emoji;
        markup += isEmoji ? "<span style=\"font-size:36px\">" + run.text + "</span>" : escaped(run.text);
    }
    return markup;
}
