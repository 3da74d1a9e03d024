#include "AnswerStyle.h"

#include "activities/AnswerMarkdown.h"

#include <QAbstractTextDocumentLayout>
#include <QTextBlock>
#include <QTextDocumentFragment>
#include <QTextList>
#include <QTextTable>
#include <QUrl>

namespace {

constexpr QChar isolate(0x2068), endOfIsolate(0x2069);

qsizetype countLetters(const QString &text, Qt::LayoutDirection direction)
{
    return std::count_if(text.begin(), text.end(), [direction](QChar letter) {
        const bool isFromTheRight = letter.direction() == QChar::DirAL || letter.direction() == QChar::DirR;
        return direction == Qt::RightToLeft ? isFromTheRight : letter.direction() == QChar::DirL;
    });
}

bool isCode(const QTextBlock &block)
{
    return block.blockFormat().hasProperty(QTextFormat::BlockCodeLanguage);
}

bool isQuote(const QTextBlock &block)
{
    return block.blockFormat().hasProperty(QTextFormat::BlockQuoteLevel) && !isCode(block);
}

// As most of it is written. Without letters that is from the right.
Qt::LayoutDirection directionOf(const QTextDocument &answer)
{
    qsizetype more = 0;
    for (QTextBlock block = answer.begin(); block.isValid(); block = block.next()) {
        if (!isCode(block))
            more += countLetters(block.text(), Qt::RightToLeft) - countLetters(block.text(), Qt::LeftToRight);
    }
    return more < 0 ? Qt::LeftToRight : Qt::RightToLeft;
}

struct Fragment {
    int start;
    int length;
    QTextCharFormat format;
};

QList<Fragment> fragmentsOf(const QTextBlock &block)
{
    QList<Fragment> fragments;
    for (auto each = block.begin(); !each.atEnd(); ++each)
        fragments << Fragment{each.fragment().position(), each.fragment().length(), each.fragment().charFormat()};
    return fragments;
}

class Styling
{
public:
    Styling(QTextDocument &answer, const AnswerStyle &style)
        : m_answer(answer), m_style(style), m_size(style.font.pixelSize()), m_direction(directionOf(answer))
    {
    }

    void apply()
    {
        for (QTextFrame *frame : m_answer.rootFrame()->childFrames()) {
            if (auto *table = qobject_cast<QTextTable *>(frame)) {
                styleTable(*table);
                if (isRightToLeft())
                    mirror(*table);
            }
        }
        for (QTextBlock block = m_answer.begin(); block.isValid(); block = block.next()) {
            styleBlock(block);
            // From the end, as what is a picture gets another length.
            const QList<Fragment> fragments = fragmentsOf(block);
            for (auto fragment = fragments.rbegin(); fragment != fragments.rend(); ++fragment)
                styleFragment(*fragment, block);
            if (!isCode(block) && countLetters(block.text(), m_direction) == 0)
                keepOrder(block);
        }
    }

private:
    bool isRightToLeft() const { return m_direction == Qt::RightToLeft; }

    static double spaceBelow(const QTextBlock &block)
    {
        const QTextBlock next = block.next();
        if (isCode(block))
            return isCode(next) ? 0 : next.isValid() ? 16 : 6; // the box is larger than its text
        if (!next.isValid() || QTextCursor(block).currentTable())
            return 0;
        return block.textList() && next.textList() ? 4 : 10;
    }

    void styleBlock(const QTextBlock &block)
    {
        QTextBlockFormat format = block.blockFormat();
        const int heading = format.headingLevel();
        format.setBottomMargin(spaceBelow(block));
        format.setLineHeight(heading ? 1.35 * sizeOfHeading(heading) : 1.55 * m_size, QTextBlockFormat::MinimumHeight);
        format.setLayoutDirection(isCode(block) ? Qt::LeftToRight : m_direction);
        format.setAlignment(Qt::AlignLeading);
        if (isCode(block)) {
            format.setNonBreakableLines(false);
            format.setLineHeight(1.35 * m_size, QTextBlockFormat::MinimumHeight);
            format.setLeftMargin(10);
            format.setRightMargin(10);
            format.setTopMargin(isCode(block.previous()) ? 0 : 6);
        }
        if (format.hasProperty(QTextFormat::BlockQuoteLevel)) {
            format.setLeftMargin(isRightToLeft() ? 0 : 14);
            format.setRightMargin(isRightToLeft() ? 14 : 0);
        }
        if (format.hasProperty(QTextFormat::BlockTrailingHorizontalRulerWidth)) {
            format.setBackground(m_style.faint(0.18f)); // the line's colour
        } else if (block.length() == 1 && !isCode(block) && !block.textList()) {
            format.setLineHeight(1, QTextBlockFormat::FixedHeight); // the reader leaves one below each table
        }
        QTextCursor(block).setBlockFormat(format);
    }

    int sizeOfHeading(int level) const { return m_size + std::max(5 - level, 2); }

    void styleFragment(const Fragment &fragment, const QTextBlock &block)
    {
        QTextCursor cursor(&m_answer);
        cursor.setPosition(fragment.start);
        cursor.setPosition(fragment.start + fragment.length, QTextCursor::KeepAnchor);
        if (fragment.format.isImageFormat()) {
            QTextCharFormat words;
            words.setFontItalic(true);
            cursor.insertText(fragment.format.property(QTextFormat::ImageAltText).toString(), words);
            return;
        }
        QTextCharFormat format = fragment.format;
        format.clearProperty(QTextFormat::FontSizeAdjustment);
        if (const int heading = block.blockFormat().headingLevel()) {
            format.setProperty(QTextFormat::FontPixelSize, sizeOfHeading(heading));
            format.setFontWeight(heading == 1 ? QFont::ExtraBold : QFont::Bold);
        }
        if (isCode(block) || format.fontFixedPitch()) {
            format = {};
            format.setFontFamilies({"monospace"});
            format.setFontStyleHint(QFont::Monospace); // where no font has that name
            format.setProperty(QTextFormat::FontPixelSize, qRound(0.92 * m_size));
            if (!isCode(block))
                format.setBackground(m_style.codeGround());
        }
        format.clearForeground();
        if (isQuote(block))
            format.setForeground(m_style.faint(0.85f));
        if (fragment.format.isAnchor()) {
            const QUrl address(fragment.format.anchorHref());
            const bool leadsToWeb = address.scheme() == "http" || address.scheme() == "https";
            format.setAnchor(leadsToWeb);
            format.setAnchorHref(leadsToWeb ? address.toString() : QString());
            format.setFontUnderline(leadsToWeb);
            if (leadsToWeb)
                format.setForeground(m_style.isDark ? QColor(0x90CAF9) : QColor(0x1976D2));
        }
        cursor.setCharFormat(format);
    }

    // An English sentence in an Arabic answer would begin with its full stop.
    void keepOrder(const QTextBlock &block)
    {
        if (block.length() < 2)
            return;
        QTextCursor cursor(block);
        cursor.insertText(isolate);
        cursor.movePosition(QTextCursor::EndOfBlock);
        cursor.insertText(endOfIsolate);
    }

    void styleTable(QTextTable &table)
    {
        // The reader leaves an empty line above the first heading.
        QTextCursor first = table.cellAt(0, 0).firstCursorPosition();
        if (first.block().length() == 1 && first.block() != table.cellAt(0, 0).lastCursorPosition().block())
            first.deleteChar();
        QTextTableFormat format = table.format();
        format.setCellPadding(6);
        format.setCellSpacing(0);
        format.setBorderCollapse(true);
        format.setBorder(1);
        format.setBorderBrush(m_style.faint(0.35f));
        format.setTopMargin(10);
        format.setAlignment(isRightToLeft() ? Qt::AlignRight : Qt::AlignLeft);
        table.setFormat(format);
        QTextCharFormat bold;
        bold.setFontWeight(QFont::Bold);
        first.movePosition(QTextCursor::EndOfBlock, QTextCursor::KeepAnchor); // it forgets this, too
        first.mergeCharFormat(bold);
    }

    // Qt begins every table at the left.
    static void mirror(QTextTable &table)
    {
        const auto select = [&](int row, int column) {
            const QTextTableCell cell = table.cellAt(row, column);
            QTextCursor cursor = cell.firstCursorPosition();
            cursor.setPosition(cell.lastCursorPosition().position(), QTextCursor::KeepAnchor);
            return cursor;
        };
        for (int row = 0; row < table.rows(); ++row) {
            for (int left = 0, right = table.columns() - 1; left < right; ++left, --right) {
                const QTextDocumentFragment first = select(row, left).selection();
                select(row, left).insertFragment(select(row, right).selection());
                select(row, right).insertFragment(first);
            }
        }
    }

    QTextDocument &m_answer;
    const AnswerStyle &m_style;
    const int m_size;
    const Qt::LayoutDirection m_direction;
};

} // namespace

QColor AnswerStyle::faint(float share) const
{
    QColor faint = color;
    faint.setAlphaF(color.alphaF() * share);
    return faint;
}

void readAnswer(QTextDocument &answer, const QString &markdown, const AnswerStyle &style)
{
    answer.setUndoRedoEnabled(false);
    answer.setDefaultFont(style.font);
    answer.setDocumentMargin(0);
    answer.setIndentWidth(std::max(22.0, 1.6 * style.font.pixelSize())); // there is a number in it
    constexpr int underline = 0x4000; // Qt's GitHub takes _words_ for underlined
    constexpr int gitHub = QTextDocument::MarkdownDialectGitHub & ~underline;
    answer.setMarkdown(repairAnswer(markdown), QTextDocument::MarkdownFeatures(gitHub | QTextDocument::MarkdownNoHTML));
    Styling(answer, style).apply();
}

QList<AnswerMark> answerMarks(const QTextDocument &answer, const AnswerStyle &style)
{
    QList<AnswerMark> marks;
    const double width = answer.textWidth();
    for (QTextBlock block = answer.begin(); block.isValid(); block = block.next()) {
        const QTextBlockFormat format = block.blockFormat();
        const QTextLine line = block.layout()->lineAt(0);
        const double above = line.isValid() ? std::max(0.0, format.lineHeight() - line.height()) : 0; // the letters of each line
        const QRectF box = answer.documentLayout()->blockBoundingRect(block).translated(0, above);
        if (isCode(block) && isCode(block.previous()))
            marks.last().box.setBottom(box.bottom() + 6);
        else if (isCode(block))
            marks << AnswerMark{{0, box.top() - 6, width, box.height() + 12}, style.codeGround()};
        else if (isQuote(block) && isQuote(block.previous()))
            marks.last().box.setBottom(box.bottom());
        else if (isQuote(block))
            marks << AnswerMark{{format.rightMargin() > 0 ? width - 3 : 0, box.top(), 3, box.height()}, style.faint(0.35f)};
    }
    return marks;
}
