// How the program repairs the assistant's markdown, and turns it into formatted text.
#include "activities/AnswerMarkdown.h"
#include "activities/AnswerStyle.h"

#include <QTest>
#include <QTextBlock>
#include <QTextList>
#include <QTextTable>

// Checks two steps of showing an answer: `repairAnswer`, which turns the written markdown into
// cleaner markdown, and `readAnswer`, which fills a text document from markdown. The first is
// compared as plain strings. For the second, the tests walk through the document's blocks,
// fragments, lists and tables and boil what they find down to a short string or list. Each
// document is built with the same fixed style.
class AnswerTextTest : public QObject
{
    Q_OBJECT

private Q_SLOTS:
    void mendsMarkdown_data()
    {
        QTest::addColumn<QString>("written");
        QTest::addColumn<QString>("mended");
        const auto row = [](const char *name, const QString &written, const QString &mended) {
            QTest::newRow(name) << written << mended;
        };
        row("line ends", "a\r\nb\rc", "a\nb\nc");
        // Bold that stops after two digits is stretched over the whole number, but bold over four
        // digits before a fifth stays as written.
        row("bold within a number", "**12**345 and **1234**5", "**12345** and **1234**5");
        // The last two stars open something that never came, so they go, together with the space
        // before them. The closed pair earlier in the line stays.
        row("cut off in bold", "one **two** three **", "one **two** three");
        row("cut off in all", "one **_`", "one");
        // This and the next rows end in marks that do close something. Taking them for an
        // unfinished opening would spoil a complete answer.
        row("ends in bold", "one **two**", "one **two**");
        row("ends in bold and italic", "***one***", "***one***");
        row("ends in code", "one `two`", "one `two`");
        row("ends in a block of code", "```\na * b\n\nc\n```", "```\na * b\n\nc\n```");
        row("a list's marks", "* one\n* two *three*", "* one\n* two *three*");
        // The first star is a multiplication sign and has no partner, yet nothing may be removed
        // or paired with it.
        row("a sum", "2 * 3 = *6*", "2 * 3 = *6*");
        row("glued words", "نعم.ثم:هنا،وهناك؛أيضا", "نعم. ثم: هنا، وهناك؛ أيضا");
        // Digits that touch Arabic letters get a space on each side where they touch.
        row("glued numbers", "في2024م تقريباً10", "في 2024 م تقريباً 10");
        // A colon between digits belongs to a time, so it gets no space, unlike the colon between
        // words above.
        row("a time", "الساعة ٣:٤٥ مساء", "الساعة ٣:٤٥ مساء");
        // The same letter and digit stand in inline code, in a fenced block and in plain text, and
        // are pulled apart in the last place alone.
        row("code stays", "`س2` و\n```\nس2=ص3\n```\nس2", "`س2` و\n```\nس2=ص3\n```\nس 2");
        // A link's words are mended like other text, but its address isn't, since a space there
        // would break it. The same holds for a bare address.
        row("links stay", "[س2](https://a.b/س2) https://a.b/س2.ص", "[س 2](https://a.b/س2) https://a.b/س2.ص");
        row("blank", " \n\r\n ", "");
    }
    void mendsMarkdown()
    {
        QFETCH(const QString, written);
        QTEST(repairAnswer(written), "mended");
    }

    void fetchesAndStartsNothing()
    {
        QTextDocument answer;
        // The images come as markdown, as HTML and through a reference defined below. The links
        // mix web addresses with a file, a script and a program's own scheme.
        readAnswer(
            answer,
            "![a *cat*](http://evil.example/?said=secret) <img src='http://evil.example/'> ![][x]\n\n"
            "[local](file:///etc/passwd) [script](javascript:alert(1)) [program](ms-calc:) [web](https://tavu.example/a) [`code`](https://tavu.example/b)\n\n"
            "[x]: http://evil.example/x.png",
            style());
        QStringList links;
        for (QTextBlock block = answer.begin(); block.isValid(); block = block.next()) {
            for (auto each = block.begin(); !each.atEnd(); ++each) {
                // An image in the document would have an image format on its fragment, and showing
                // it could fetch the address.
                QVERIFY(!each.fragment().charFormat().isImageFormat());
                if (each.fragment().charFormat().isAnchor())
                    links << each.fragment().charFormat().anchorHref();
            }
        }
        // The second link's words are code, which must not cost it its address.
        QCOMPARE(links, (QStringList{"https://tavu.example/a", "https://tavu.example/b"}));
        const QString text = answer.toPlainText();
        // What is refused keeps its words: the image leaves its description, the HTML tag stands
        // as plain text, and the links leave their labels.
        QVERIFY2(text.contains("cat") && text.contains("<img src") && text.contains("local script program"),
                 qPrintable(text));
    }

    void readsBothKindsOfEmphasis()
    {
        QTextDocument answer;
        readAnswer(answer, "*a* _b_ **c** __d__", style());
        QString looks;
        for (auto each = answer.begin().begin(); !each.atEnd(); ++each) {
            const QFont font = each.fragment().charFormat().font();
            // Underlining is asked first, so `_b_` read as underlined would give "u" even if it
            // were italic as well. The spaces between the words are fragments of their own and
            // give " ".
            looks += font.underline() ? "u" : font.bold() ? "b" : font.italic() ? "i" : " ";
        }
        QCOMPARE(looks, "i i b b");
    }

    // An Arabic answer runs from right to left, but an English sentence in it keeps its order, and code begins at the
    // left.
    void standsWhereItIsRead()
    {
        const auto directions = [](const QString &markdown) {
            QTextDocument answer;
            readAnswer(answer, markdown, style());
            QString directions;
            for (QTextBlock block = answer.begin(); block.isValid(); block = block.next())
                directions += block.textDirection() == Qt::RightToLeft ? 'R' : 'L';
            return directions;
        };
        QCOMPARE(directions("# Cities\n\n- Paris\n- Rome"), "LLL");
        // The second paragraph is Arabic throughout and still runs from the left, because the
        // answer as a whole is in French.
        QCOMPARE(directions("Bonjour à tous, ليلى !\n\nليلى"), "LL");
        // "Paris" follows the direction of the Arabic list around it, while the code block gives
        // the L at the end.
        QCOMPARE(directions("# المدن\n\n- Paris\n- روما\n\n```\nx = 1\n```"), "RRRL");
    }

    void readsTablesFromTheRight()
    {
        const auto firstRow = [](const QString &markdown) {
            QTextDocument answer;
            readAnswer(answer, markdown, style());
            const auto *table = qobject_cast<QTextTable *>(answer.rootFrame()->childFrames().value(0));
            QStringList cells;
            // Without a table the list stays empty, and the comparison fails instead of the test
            // crashing.
            for (int column = 0; table && column < table->columns(); ++column)
                cells << table->cellAt(0, column).firstCursorPosition().block().text();
            return cells;
        };
        QCOMPARE(firstRow("|A|B|C|\n|---|---|---|\n|1|2|3|"), (QStringList{"A", "B", "C"}));
        // Cells are counted from the left, so a table that is read from the right has its columns
        // stored in reverse.
        QCOMPARE(firstRow("|أ|ب|ت|\n|---|---|---|\n|1|2|3|"), (QStringList{"ت", "ب", "أ"}));
        // An empty first heading doesn't hide that the table is Arabic. The empty cell moves to
        // the right end with its column.
        QCOMPARE(firstRow("||ب|ت|\n|---|---|---|\n|1|2|3|"), (QStringList{"ت", "ب", ""}));
    }

    // The expected lines: "2. text" is an item of a list, "    text" another paragraph in the list, and "text" a
    // paragraph outside.
    void countsOn_data()
    {
        QTest::addColumn<QString>("markdown");
        QTest::addColumn<QString>("lines");
        const auto row = [](const char *name, const char *markdown, const char *lines) {
            QTest::newRow(name) << QString(markdown) << QString(lines);
        };
        row("code between", "1. One\n   ```sh\n   ls\n   ```\n2. Two", "1. One|    ls|2. Two");
        // Code at the margin ends the list in markdown, so the items after it form new lists,
        // which must still show 2 and 3 instead of starting at 1 again.
        row("code that isn't indented", "1. One\n```sh\nls\n```\n2. Two\n```sh\nps\n```\n3. Three",
            "1. One|ls|2. Two|ps|3. Three");
        row("a paragraph between", "1. One\n\nSo far.\n\n2. Two", "1. One|So far.|2. Two");
        row("within another", "1. One\n   - A\n   - B\n2. Two\n   1. C", "1. One|    • A|    • B|2. Two|    1. C");
        // Here the second list is itself written with a 1, so it starts afresh, unlike the row
        // with a paragraph between.
        row("two lists", "1. One\n\nAnd:\n\n1. Two", "1. One|And:|1. Two");
        row("more in an item", "1. One\n\n   More\n\n2. Two", "1. One|    More|2. Two");
    }
    void countsOn()
    {
        QFETCH(const QString, markdown);
        QTextDocument answer;
        readAnswer(answer, markdown, style());
        QStringList lines;
        for (QTextBlock block = answer.begin(); block.isValid(); block = block.next()) {
            const QTextList *list = block.textList();
            const QTextBlockFormat format = block.blockFormat();
            // A block can be set in by its own indent, by a left margin wider than one step, or by
            // belonging to a list below the first level. An item of an outermost list has indent 1
            // and doesn't count as inside.
            const bool isInside = format.indent() > 0 || format.leftMargin() > answer.indentWidth() ||
                                  (list && list->format().indent() > 1);
            // `itemText` gives the number that the document would show, such as "2.", and not the
            // one written in the markdown.
            const QString sign = !list                                                    ? ""
                                 : list->format().style() == QTextListFormat::ListDecimal ? list->itemText(block) + " "
                                                                                          : "• ";
            lines << (isInside ? "    " : "") + sign + block.text();
        }
        QTEST(lines.join(u'|'), "lines");
    }

private:
    static AnswerStyle style()
    {
        QFont font;
        font.setPixelSize(20);
        return {font, Qt::black};
    }
};

// Fonts need a GUI application, which this macro provides.
QTEST_MAIN(AnswerTextTest)
#include "test_answer_text.moc"
