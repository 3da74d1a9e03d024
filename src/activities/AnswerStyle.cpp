#include "AnswerStyle.h"

#include "activities/AnswerMarkdown.h"

#include <QAbstractTextDocumentLayout>
#include <QTextBlock>
#include <QTextList>
#include <QTextTable>
#include <QUrl>

#include <cmark-gfm-core-extensions.h>
#include <cmark-gfm.h>

namespace {

constexpr QChar isolate(0x2068), endOfIsolate(0x2069);
constexpr int barProperty = QTextFormat::UserProperty; // how far a quote's bar stands from the edge
constexpr int codePadding = 10;

using Node = cmark_node;
using Tree = std::unique_ptr<Node, decltype(&cmark_node_free)>;

Tree parse(const QString &markdown)
{
    cmark_gfm_core_extensions_ensure_registered();
    const std::unique_ptr<cmark_parser, decltype(&cmark_parser_free)> parser(cmark_parser_new(CMARK_OPT_DEFAULT),
                                                                             cmark_parser_free);
    for (const char *name : {"table", "strikethrough", "autolink", "tasklist"})
        cmark_parser_attach_syntax_extension(parser.get(), cmark_find_syntax_extension(name));
    const QByteArray text = markdown.toUtf8();
    cmark_parser_feed(parser.get(), text.constData(), size_t(text.size()));
    return Tree(cmark_parser_finish(parser.get()), cmark_node_free);
}

// Names such as "paragraph" or "table_cell". Nodes of the extensions have no constant to compare with.
QByteArrayView kindOf(Node *node)
{
    return cmark_node_get_type_string(node);
}

QString literalOf(Node *node)
{
    return QString::fromUtf8(cmark_node_get_literal(node));
}

QList<Node *> childrenOf(Node *parent)
{
    QList<Node *> children;
    for (Node *child = cmark_node_first_child(parent); child; child = cmark_node_next(child))
        children << child;
    return children;
}

qsizetype countLetters(const QString &text, Qt::LayoutDirection direction)
{
    return std::count_if(text.begin(), text.end(), [direction](QChar letter) {
        const bool isFromTheRight = letter.direction() == QChar::DirAL || letter.direction() == QChar::DirR;
        return direction == Qt::RightToLeft ? isFromTheRight : letter.direction() == QChar::DirL;
    });
}

// The direction of most of its letters; code isn't counted. An answer without letters runs from right to left.
Qt::LayoutDirection directionOf(Node *answer)
{
    qsizetype more = 0;
    const std::unique_ptr<cmark_iter, decltype(&cmark_iter_free)> steps(cmark_iter_new(answer), cmark_iter_free);
    while (cmark_iter_next(steps.get()) != CMARK_EVENT_DONE) {
        Node *node = cmark_iter_get_node(steps.get());
        if (cmark_node_get_type(node) == CMARK_NODE_TEXT)
            more += countLetters(literalOf(node), Qt::RightToLeft) - countLetters(literalOf(node), Qt::LeftToRight);
    }
    return more < 0 ? Qt::LeftToRight : Qt::RightToLeft;
}

bool isCode(const QTextBlock &block)
{
    return block.blockFormat().hasProperty(QTextFormat::BlockCodeLanguage);
}

// Writes a parsed answer into a document, block by block.
class Writer
{
public:
    Writer(QTextDocument &answer, const AnswerStyle &style, Qt::LayoutDirection direction)
        : m_answer(answer), m_cursor(&answer), m_style(style), m_size(style.font.pixelSize()), m_direction(direction)
    {}

    void write(Node *answer)
    {
        // All is written as one step. Otherwise Qt would look through the whole paragraph for the cursor's
        // place after each word.
        QTextCursor step(&m_answer);
        step.beginEditBlock();
        for (Node *node : childrenOf(answer))
            writeBlock(node, {});
        if (m_isFresh) // the empty block that Qt leaves after a table
            m_cursor.setBlockFormat(collapsed());
        for (QTextBlock block = m_answer.begin(); block.isValid(); block = block.next()) {
            QTextBlockFormat format;
            format.setBottomMargin(spaceBelow(block));
            QTextCursor(block).mergeBlockFormat(format);
        }
        step.endEditBlock();
    }

private:
    // An item of a list, until its first block is written.
    struct Item {
        QTextListFormat format;
        QTextList *&list; // null until the first item has been written
        QTextBlockFormat::MarkerType marker = QTextBlockFormat::MarkerType::NoMarker;
    };

    // Where a block stands.
    struct Place {
        int indent = 0; // how many lists it is in
        std::optional<double> bar = {}; // where the bar of its quote stands, if it is in one
        Item *item = nullptr; // the item that begins with this block
    };

    bool isRightToLeft() const { return m_direction == Qt::RightToLeft; }
    int sizeOfHeading(int level) const { return m_size + std::max(5 - level, 2); }
    double widthOf(int indent) const { return indent * m_answer.indentWidth(); }

    static double spaceBelow(const QTextBlock &block)
    {
        const QTextBlock next = block.next();
        if (isCode(block))
            return next.isValid() ? 16 : 6; // the box of code reaches beyond its text
        if (!next.isValid() || block.length() == 1 || QTextCursor(block).currentTable())
            return 0;
        return block.textList() && next.textList() ? 4 : 10;
    }

    // Qt puts an empty block before and after each table. This makes them invisible.
    static QTextBlockFormat collapsed()
    {
        QTextBlockFormat format;
        format.setLineHeight(1, QTextBlockFormat::FixedHeight);
        return format;
    }

    void writeBlock(Node *node, const Place &place)
    {
        const QByteArrayView kind = kindOf(node);
        if (kind == "paragraph") {
            writeText(node, place, formatOf(place), {});
        } else if (kind == "heading") {
            writeHeading(node, place);
        } else if (kind == "list") {
            writeList(node, place);
        } else if (kind == "block_quote") {
            Place inside = place;
            inside.bar = widthOf(place.indent);
            writeBlocks(node, inside);
        } else if (kind == "code_block") {
            writeCode(literalOf(node), place);
        } else if (kind == "table") {
            writeTable(node);
        } else if (kind == "thematic_break") {
            QTextBlockFormat line = formatOf(place);
            line.setProperty(QTextFormat::BlockTrailingHorizontalRulerWidth,
                             QTextLength(QTextLength::PercentageLength, 100));
            line.setBackground(m_style.faint(0.18f)); // the line takes this colour
            begin(line, place);
        } else { // HTML
            begin(formatOf(place), place);
            m_cursor.insertText(literalOf(node).trimmed(), charactersAt(place));
            keepOrder();
        }
    }

    void writeBlocks(Node *parent, Place place)
    {
        for (Node *node : childrenOf(parent)) {
            writeBlock(node, place);
            place.item = nullptr;
        }
    }

    QTextBlockFormat formatOf(const Place &place) const
    {
        QTextBlockFormat format;
        format.setLayoutDirection(m_direction);
        format.setAlignment(Qt::AlignLeading);
        format.setLineHeight(1.55 * m_size, QTextBlockFormat::MinimumHeight);
        format.setIndent(place.item ? 0 : place.indent); // the list already indents its items
        if (place.bar) {
            format.setProperty(QTextFormat::BlockQuoteLevel, 1);
            format.setProperty(barProperty, *place.bar);
            format.setLeftMargin(isRightToLeft() ? 0 : 14);
            format.setRightMargin(isRightToLeft() ? 14 : 0);
        }
        return format;
    }

    QTextCharFormat charactersAt(const Place &place) const
    {
        QTextCharFormat format;
        if (place.bar)
            format.setForeground(m_style.faint(0.85f));
        return format;
    }

    void begin(QTextBlockFormat format, const Place &place)
    {
        if (place.item)
            format.setMarker(place.item->marker);
        if (std::exchange(m_isFresh, false))
            m_cursor.setBlockFormat(format);
        else
            m_cursor.insertBlock(format, QTextCharFormat());
        if (place.item && place.item->list)
            place.item->list->add(m_cursor.block());
        else if (place.item)
            place.item->list = m_cursor.createList(place.item->format);
    }

    void writeText(Node *node, const Place &place, const QTextBlockFormat &format, const QTextCharFormat &look)
    {
        begin(format, place);
        QTextCharFormat all = charactersAt(place);
        all.merge(look);
        writeInlines(node, all);
        keepOrder();
    }

    void writeHeading(Node *node, const Place &place)
    {
        const int level = cmark_node_get_heading_level(node);
        QTextBlockFormat format = formatOf(place);
        format.setHeadingLevel(level);
        format.setLineHeight(1.35 * sizeOfHeading(level), QTextBlockFormat::MinimumHeight);
        QTextCharFormat look;
        look.setProperty(QTextFormat::FontPixelSize, sizeOfHeading(level));
        look.setFontWeight(level == 1 ? QFont::ExtraBold : QFont::Bold);
        writeText(node, place, format, look);
    }

    void writeList(Node *node, const Place &place)
    {
        const bool isNumbered = cmark_node_get_list_type(node) == CMARK_ORDERED_LIST;
        const int start = isNumbered ? cmark_node_get_list_start(node) : 0;
        QTextListFormat format;
        format.setIndent(place.indent + 1);
        format.setStyle(isNumbered         ? QTextListFormat::ListDecimal
                        : place.indent % 2 ? QTextListFormat::ListCircle
                                           : QTextListFormat::ListDisc);
        // After code or another paragraph, a list that starts with "2." continues the list above it. Qt can't
        // start a list with any other number than 1.
        QTextList *list = nullptr;
        if (QTextList *before = m_numbered.value(place.indent); isNumbered && before && start == before->count() + 1)
            list = before;
        for (Node *entry : childrenOf(node)) {
            // Qt goes over a whole list with each new item, so a long one is made of several.
            if (!isNumbered && list && list->count() >= 100)
                list = nullptr;
            Item item{format, list};
            if (kindOf(entry) == "tasklist") {
                const bool isDone = cmark_gfm_extensions_get_tasklist_item_checked(entry);
                item.marker = isDone ? QTextBlockFormat::MarkerType::Checked : QTextBlockFormat::MarkerType::Unchecked;
            }
            Place inside = place;
            inside.indent = place.indent + 1;
            inside.item = &item;
            const QList<Node *> blocks = childrenOf(entry);
            if (blocks.isEmpty() || (kindOf(blocks.first()) != "paragraph" && kindOf(blocks.first()) != "heading")) {
                // An item that begins with code or a list has its number on a line of its own.
                begin(formatOf(inside), inside);
                inside.item = nullptr;
            }
            writeBlocks(entry, inside);
        }
        if (isNumbered)
            m_numbered[place.indent] = list;
    }

    void writeCode(const QString &code, const Place &place)
    {
        QTextBlockFormat format;
        format.setProperty(QTextFormat::BlockCodeLanguage, QString());
        format.setLayoutDirection(Qt::LeftToRight);
        format.setAlignment(Qt::AlignLeft);
        format.setLineHeight(1.35 * m_size, QTextBlockFormat::MinimumHeight);
        format.setTopMargin(10);
        format.setLeftMargin(codePadding + (isRightToLeft() ? 0 : widthOf(place.indent)));
        format.setRightMargin(codePadding + (isRightToLeft() ? widthOf(place.indent) : 0));
        begin(format, place);
        QString lines = code;
        if (lines.endsWith(u'\n'))
            lines.chop(1);
        m_cursor.insertText(lines.replace(u'\n', QChar::LineSeparator), codeFormat());
    }

    QTextCharFormat codeFormat() const
    {
        QTextCharFormat format;
        format.setFontFamilies({"monospace"});
        format.setFontStyleHint(QFont::Monospace); // chooses another font if there is none of that name
        format.setFontFixedPitch(true);
        format.setProperty(QTextFormat::FontPixelSize, qRound(0.92 * m_size));
        return format;
    }

    void writeTable(Node *node)
    {
        QTextTableFormat format;
        format.setCellPadding(6);
        format.setCellSpacing(0);
        format.setBorderCollapse(true);
        format.setBorder(1);
        format.setBorderStyle(QTextFrameFormat::BorderStyle_Solid);
        format.setBorderBrush(m_style.faint(0.35f));
        format.setTopMargin(10);
        format.setBottomMargin(10);
        format.setAlignment(isRightToLeft() ? Qt::AlignRight : Qt::AlignLeft);

        const QList<Node *> rows = childrenOf(node);
        const int columns = cmark_gfm_extensions_get_table_columns(node);
        if (m_isFresh)
            m_cursor.setBlockFormat(collapsed());
        else
            m_cursor.insertBlock(collapsed(), QTextCharFormat());
        const QTextTable *table = m_cursor.insertTable(int(rows.size()), columns, format);
        for (int row = 0; row < rows.size(); ++row) {
            QTextCharFormat look;
            look.setFontWeight(row == 0 ? QFont::Bold : QFont::Normal);
            const QList<Node *> cells = childrenOf(rows[row]);
            for (int column = 0; column < std::min<int>(columns, int(cells.size())); ++column) {
                // Qt always puts the first column at the left, so in Arabic the columns are filled in reverse.
                m_cursor = table->cellAt(row, isRightToLeft() ? columns - 1 - column : column).firstCursorPosition();
                m_isFresh = true;
                writeText(cells[column], {}, formatOf({}), look);
            }
        }
        m_cursor.setPosition(table->lastPosition() + 1);
        m_isFresh = true;
    }

    void writeInlines(Node *parent, const QTextCharFormat &format)
    {
        for (Node *node : childrenOf(parent))
            writeInline(node, format);
    }

    void writeInline(Node *node, QTextCharFormat format)
    {
        const QByteArrayView kind = kindOf(node);
        if (kind == "softbreak") {
            m_cursor.insertText(" ", format);
        } else if (kind == "linebreak") {
            m_cursor.insertText(QString(QChar::LineSeparator), format);
        } else if (kind == "code") {
            format.merge(codeFormat());
            format.setBackground(m_style.codeGround());
            m_cursor.insertText(literalOf(node), format);
        } else if (const char *literal = cmark_node_get_literal(node)) { // text, or HTML
            m_cursor.insertText(QString::fromUtf8(literal), format);
        } else {
            if (kind == "emph" || kind == "image") // pictures are never loaded; only their description is shown
                format.setFontItalic(true);
            else if (kind == "strong")
                format.setFontWeight(QFont::Bold);
            else if (kind == "strikethrough")
                format.setFontStrikeOut(true);
            else if (kind == "link")
                makeLink(format, QUrl(QString::fromUtf8(cmark_node_get_url(node))));
            writeInlines(node, format);
        }
    }

    void makeLink(QTextCharFormat &format, const QUrl &address) const
    {
        if (address.scheme() != "http" && address.scheme() != "https")
            return;
        format.setAnchor(true);
        format.setAnchorHref(address.toString());
        format.setFontUnderline(true);
        format.setForeground(m_style.isDark ? QColor(0x90CAF9) : QColor(0x1976D2));
    }

    // In an Arabic answer, the full stop of an English sentence would stand before the sentence.
    // Marks around it prevent that.
    void keepOrder()
    {
        const QTextBlock block = m_cursor.block();
        if (block.length() < 2 || countLetters(block.text(), m_direction) > 0)
            return;
        m_cursor.insertText(endOfIsolate, QTextCharFormat());
        QTextCursor(block).insertText(isolate, QTextCharFormat());
    }

    QTextDocument &m_answer;
    QTextCursor m_cursor;
    const AnswerStyle &m_style;
    const int m_size;
    const Qt::LayoutDirection m_direction;
    QHash<int, QTextList *> m_numbered; // the latest numbered list at each indent
    bool m_isFresh = true; // the block at the cursor is still empty, so the next one is written into it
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
    answer.setIndentWidth(std::max(22.0, 1.6 * style.font.pixelSize())); // must be wide enough for a list's numbers
    const Tree tree = parse(repairAnswer(markdown));
    Writer(answer, style, directionOf(tree.get())).write(tree.get());
}

QList<AnswerMark> answerMarks(const QTextDocument &answer, const AnswerStyle &style)
{
    QList<AnswerMark> marks;
    std::optional<double> bar; // the bar of the quote to which the previous block belongs
    const double width = answer.textWidth();
    for (QTextBlock block = answer.begin(); block.isValid(); block = block.next()) {
        const QTextBlockFormat format = block.blockFormat();
        const QTextLine line = block.layout()->lineAt(0);
        // Qt adds the line's extra height above the letters.
        const double above = line.isValid() ? std::max(0.0, format.lineHeight() - line.height()) : 0;
        const QRectF box = answer.documentLayout()->blockBoundingRect(block).translated(0, above);
        const auto previous = std::exchange(
            bar, format.hasProperty(barProperty) ? std::optional(format.doubleProperty(barProperty)) : std::nullopt);
        if (isCode(block)) {
            const double left = format.leftMargin() - codePadding, right = format.rightMargin() - codePadding;
            marks << AnswerMark{{left, box.top() - 6, width - left - right, box.height() + 12}, style.codeGround()};
        } else if (bar && bar == previous) {
            marks.last().box.setBottom(box.bottom());
        } else if (bar) {
            const double left = format.layoutDirection() == Qt::RightToLeft ? width - 3 - *bar : *bar;
            marks << AnswerMark{{left, box.top(), 3, box.height()}, style.faint(0.35f)};
        }
    }
    return marks;
}
