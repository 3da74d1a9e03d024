// The chat as somebody reads it, scrolls and writes.
#include "ChatStage.h"
#include "base/ChatText.h"
#include "chat/MessageText.h"
#include "support/Places.h"

#include <QPainter>
#include <QSignalSpy>
#include <QTest>

// Shows a real chat window on a ChatStage, drives it with mouse, wheel and key events, and
// compares what the list, the input field and the chat log then hold. Messages enter through the
// stage or straight into the log; the test then lets the window settle and reads the rows back by
// text and position, or paints one text into an image and looks at its pixels. The stage is the
// one state that the tests share through the class, and it is made anew for each test, so none
// depends on another's messages. Most tests must call show() before they read rows or send input,
// and settle() after a change before they compare positions. Time in the room comes from the
// stage's clock, which the tests move by hand, while the views run in real time and are waited for
// with QTRY macros.
class ChatPanelTest : public QObject
{
    Q_OBJECT

public:
    static void initMain() { qputenv("QT_QUICK_FLICKABLE_WHEEL_DECELERATION", "1500"); } // as SystemApplication does

private:
    // Made in init() and dropped in cleanup(). A test that needs another kind of user puts a new
    // stage here before it calls show(), and must take its references into the stage after that.
    std::unique_ptr<ChatStage> m_stage;

    QQuickItem *list() const { return m_stage->list(); }

    // The texts of the rows that exist, by their vertical position.
    QMap<double, QString> rows() const
    {
        // The key is the top of the row in the list's coordinates, so it is negative for a row
        // that begins above the visible part. The map is sorted, hence last() is the lowest row
        // and lastKey() its top. Both need at least one row.
        QMap<double, QString> rows;
        for (QQuickItem *row : list()->property("contentItem").value<QQuickItem *>()->childItems()) {
            // The content item has other children than rows. A row is a loader that is visible and
            // has a height.
            if (row->inherits("QQuickLoader") && row->isVisible() && row->height() > 0)
                rows.insert(row->mapToItem(list(), QPointF()).y(), row->property("message").value<ChatMessage>().text);
        }
        return rows;
    }

    // The positions of the rows on the screen, by their text.
    QHash<QString, double> places() const
    {
        // Keyed by text, so two rows with the same text would become one. The texts that fill()
        // makes begin with a number for this reason to be distinct.
        QHash<QString, double> places;
        const QMap<double, QString> alive = rows();
        for (const auto &[y, text] : alive.asKeyValueRange()) {
            // A row whose top is cut off, or lies in the lowest 50 pixels, is left out: a small
            // movement could take it out of the map, and comparisons would fail for a row at the
            // edge.
            if (y > 0 && y < list()->height() - 50)
                places.insert(text, y);
        }
        return places;
    }

    // Lets the views do their delayed work, and draws them.
    void settle() const
    {
        // Ends after three rounds without a change. A change sets calm to 0 and the loop makes it
        // 1, so two more quiet rounds must follow. There is no time limit: rows that move in each
        // round would keep it here.
        for (int calm = 0; calm < 3; ++calm) {
            const QMap<double, QString> before = rows();
            QCoreApplication::processEvents();
            // Grabbing renders a frame at once, and with it the layout work that items put off
            // until they are drawn.
            m_stage->view.grabWindow();
            if (rows() != before)
                calm = 0;
        }
    }

    void show() const
    {
        m_stage->show();
        // In a helper, a failed QVERIFY marks the test as failed but returns from the helper
        // alone; the test goes on with its next line.
        QVERIFY(QTest::qWaitForWindowActive(&m_stage->view));
        settle();
    }

    bool isNewestWhole() const
    {
        // Index 0 is the newest message, at the lower end of the list. The item stays null when
        // the list has no row for it at the moment, and that counts as not whole.
        QQuickItem *newest = nullptr;
        QMetaObject::invokeMethod(list(), "itemAtIndex", Q_RETURN_ARG(QQuickItem *, newest), Q_ARG(int, 0));
        // Compares the lower edge of the row, not its top as rows() does, so a tall message that
        // reaches below the list is noticed.
        return newest && newest->mapToItem(list(), {0, newest->height()}).y() <= list()->height();
    }

    void scroll(double distance) const
    {
        // A positive distance moves the rows up, towards newer messages; a negative one leads to
        // older ones.
        list()->setProperty("contentY", list()->property("contentY").toDouble() + distance);
        settle();
    }

    QQuickItem *find(const QString &key) const
    {
        // Searches by the translated text in the language that is set now, so a key finds nothing
        // while its item is hidden or shows another text.
        return findItem(m_stage->view.contentItem(), [&](QQuickItem *item) {
            return item->isVisible() && item->property("text") == m_stage->world.texts.text(key);
        });
    }

    void click(const QString &key) const
    {
        QPoint place;
        int calm = 0;
        const auto isAtRest = [&] { // after a jump, the list puts its rows in their places little by little
            const QQuickItem *link = find(key);
            // A missing item gives (-1, -1), which is outside the window, so the count of calm
            // rounds starts again until the item exists.
            const QPoint now = link ? link->mapToScene({5, 5}).toPoint() : QPoint(-1, -1);
            // Stores the new place and compares it with the one before. Five equal places in a
            // row, inside the window, are needed before the click, or it could land where the item
            // was a moment ago.
            const bool isSame = std::exchange(place, now) == now;
            calm = isSame && QRect(QPoint(), m_stage->view.size()).contains(now) ? calm + 1 : 0;
            return calm >= 5;
        };
        QTRY_VERIFY(isAtRest());
        QTest::mouseClick(&m_stage->view, Qt::LeftButton, {}, place);
        settle();
    }

    // The first text in the list as it is painted, without what lies below it.
    QImage painted() const
    {
        const auto *text = static_cast<MessageText *>(findItem(list(), "MessageText"));
        // Width and height may be fractions; rounding up keeps the last column and line of pixels.
        QImage picture(QSize(std::ceil(text->width()), std::ceil(text->height())), QImage::Format_ARGB32);
        // On a transparent ground, the alpha of a pixel tells whether the text painted something
        // there.
        picture.fill(Qt::transparent);
        QPainter painter(&picture);
        text->paint(&painter);
        return picture;
    }

    // Answers the latest message.
    void answer(const QString &text) const
    {
        // The target must be set before the text is sent, because the answer takes it from there.
        m_stage->outgoing().reply(m_stage->latest());
        m_stage->send(text);
    }

    void fill(int count)
    {
        // Goes straight into the log, without the way that say() takes. The ids start at 1 in each
        // call.
        ChatLog &log = *m_stage->world.room.chatLog();
        for (int i = 0; i < count; ++i) {
            ChatMessage message{.id = i + 1, .senderLabel = "Ali", .senderIdentity = ali};
            // Gives the rows different heights, so that a list which guesses heights is found out.
            // For i = 4 it is "4", 28 times " words" (4 * 7 % 29) and one more line (4 % 3); for i
            // = 0 it is just "0", which the voice note test looks for.
            message.text =
                QString::number(i) + QString(" words").repeated(i * 7 % 29) + QString("\nline").repeated(i % 3);
            log.append(message);
        }
    }

private Q_SLOTS:
    void initTestCase() { assets::setFolder(places::assets()); }
    // Runs before each test function, and before each data row of sentencesStayWhole().
    void init() { m_stage = std::make_unique<ChatStage>(); }
    void cleanup() { m_stage.reset(); }

    void staysAtTheEndWhileOneReadsThere()
    {
        fill(50);
        show();
        for (const QString text : {"new", "newer\nand\ntall", "newest"}) {
            m_stage->say(ali, text);
            settle();
            QCOMPARE(rows().last(), text);
            // The top of the last row must be at least 30 pixels above the lower edge, so that
            // some of the message is really to be seen.
            QVERIFY(rows().lastKey() < list()->height() - 30);
            // Somebody who reads at the end has seen them, so they don't count as new.
            QCOMPARE(m_stage->chat.feed()->newMessageCount(), 0);
        }
        // The bar above the input makes the list lower.
        m_stage->outgoing().reply(m_stage->latest());
        settle();
        QVERIFY(rows().lastKey() < list()->height() - 30);
    }

    // A message that comes while he moves to another one must not put a third one under the pointer.
    void holdsStillForAClick()
    {
        fill(50);
        show();
        const QPointF aim = list()->mapToScene({150, list()->height() / 2});
        // Several different places, since an event at the same place would be no movement.
        for (const int away : {9, 6, 3, 0})
            QTest::mouseMove(&m_stage->view, aim.toPoint() + QPoint(0, away));
        const QHash<QString, double> before = places();
        m_stage->say(ali, "new");
        m_stage->say(ali, "newer\nand\ntall");
        settle();
        const QHash<QString, double> after = places();
        // Without rows in it, the loop below would compare nothing and pass.
        QVERIFY(before.size() > 3);
        for (const auto &[text, y] : before.asKeyValueRange())
            QCOMPARE(after.value(text), y);
        // Though the new rows aren't in view yet, they are held back for a moment only and must
        // not be announced.
        QCOMPARE(m_stage->chat.feed()->newMessageCount(), 0);
        QTRY_COMPARE(rows().last(), "newer\nand\ntall"); // when he rests
        QTRY_VERIFY(rows().lastKey() < list()->height() - 30);

        m_stage->say(ali, "newest");
        // Moves the pointer at each try, 1 to 8 pixels and then 0 below the aim, so it doesn't
        // rest. The message must appear all the same: the list may hold still for a while, but not
        // as long as the pointer moves.
        auto isSeenWhileMoving = [&, away = 0]() mutable {
            QTest::mouseMove(&m_stage->view, aim.toPoint() + QPoint(0, ++away % 9));
            return rows().last() == "newest" && rows().lastKey() < list()->height() - 30;
        };
        QTRY_VERIFY(isSeenWhileMoving());
    }

    // The list is held still for a moment, and is longer than its place afterwards.
    void endsAtTheNewestMessageAfterThePointerHasMoved()
    {
        for (int i = 0; i < 5; ++i)
            m_stage->say(ali, "short " + QString::number(i));
        show();
        m_stage->view.resize(500, 620); // all of them fit, but not the next one
        settle();
        // Near the lower end, over the rows that a new message would push up.
        const QPoint place = list()->mapToScene({150, list()->height() - 50}).toPoint();
        for (const int away : {5, 0})
            QTest::mouseMove(&m_stage->view, place + QPoint(0, away));
        // Wraps to many lines, so the rows are higher than the list from here on.
        m_stage->say(ali, QString("long ").repeated(100));
        settle();
        QTRY_VERIFY(isNewestWhole());
        // A second message shows that the list still follows its end, and wasn't left a little
        // above it.
        m_stage->say(ali, "next");
        QTRY_VERIFY(isNewestWhole());
        QCOMPARE(m_stage->chat.feed()->newMessageCount(), 0);
    }

    void tellsTheTimeInTheUsersLanguage()
    {
        m_stage->say(ali, "hello");
        show();
        Translations &texts = m_stage->world.texts;
        for (const char *language : {"en", "ar"}) {
            // Changes the language while the row is on the screen. The time must change with it,
            // without a new message.
            texts.setLocale(language);
            const QString time = texts.messageTime(m_stage->latest().timestampMs);
            QVERIFY(findItem(list(), [&](QQuickItem *item) { return item->property("text") == time; }));
        }
    }

    void givesEachSenderHisSide()
    {
        m_stage->say(ali, "his");
        m_stage->send("own");
        show();
        // The words are short, so the left edge of a text at the right side already lies in the
        // right half.
        for (const auto &[words, isAtTheRight] : {std::pair("his", false), std::pair("own", true)}) {
            const QQuickItem *text = findItem(list(), [&](QQuickItem *item) {
                return item->inherits("MessageText") && item->property("text") == words;
            });
            QVERIFY(text);
            QCOMPARE(text->mapToItem(list(), QPointF()).x() > list()->width() / 2, isAtTheRight);
        }
    }

    // Any movement would make the whole window be drawn.
    void restsWhileNothingHappens()
    {
        show();
        // The log grows from round to round, from a list that doesn't fill its place to one that
        // is longer than it.
        for (const int count : {1, 5, 50}) {
            fill(count);
            settle();
            // Made after settle(), so that it hears nothing of the movement that the new rows
            // cause.
            QSignalSpy moves(list(), SIGNAL(contentYChanged()));
            for (int i = 0; i < 5; ++i) {
                QCoreApplication::processEvents();
                m_stage->view.grabWindow();
            }
            QCOMPARE(moves.size(), 0);
            QVERIFY(rows().lastKey() < list()->height() - 30);
        }
    }

    void writesAndSends()
    {
        show();
        m_stage->say(ali, "hello");
        QQuickWindow *window = &m_stage->view;
        const auto type = [&](const QByteArray &text) {
            for (const char letter : text)
                QTest::keyClick(window, letter);
        };
        // The field must have the focus as soon as the window is shown, without a click.
        QQuickItem *field = window->activeFocusItem();
        QVERIFY(field && field->inherits("QQuickTextArea"));
        type("how are ");
        // The mention comes between two typed parts and brings its own space: "how are " and
        // "today?" become "how are @Ali today?".
        Q_EMIT m_stage->actions.mentioned("Ali");
        type("today?");
        QCOMPARE(field->property("text"), "how are @Ali today?");
        m_stage->outgoing().reply(m_stage->latest());
        QTest::keyClick(window, Qt::Key_Return);
        RoomWorld::settle();
        QCOMPARE(m_stage->latest().text, "how are @Ali today?");
        QCOMPARE(m_stage->latest().quotedMessage.text, "hello");
        QCOMPARE(field->property("text"), "");

        // Texts that come too soon after the last one wait beside the field. What can't be sent is in it again.
        type("yes");
        QTest::keyClick(window, Qt::Key_Return);
        // The field is empty at once, but the text goes out when the clock has moved on. Until
        // then latest() is still the message before.
        QCOMPARE(field->property("text"), "");
        m_stage->world.clock.advance(std::chrono::seconds(1));
        QCOMPARE(m_stage->latest().text, "yes");
        // Makes the next text fail. It is typed and taken out of the field as usual, and must be
        // back after the second in which it would have been sent.
        m_stage->world.media().failure = Failure{.kind = Failure::Offline};
        type("again");
        QTest::keyClick(window, Qt::Key_Return);
        m_stage->world.clock.advance(std::chrono::seconds(1));
        QCOMPARE(field->property("text"), "again");
        m_stage->world.media().failure.reset();

        // A text that was written for one member must not appear in the field for all.
        m_stage->conversations().openPrivateChat(ali);
        QCOMPARE(field->property("text"), "");
        type("secret");
        m_stage->conversations().closePrivateChat();
        // What failed for all is kept as their draft, and is back when the private chat closes;
        // the private one is kept in the same way.
        QCOMPARE(field->property("text"), "again");
        m_stage->conversations().openPrivateChat(ali);
        QCOMPARE(field->property("text"), "secret");

        // Tab must lead out of the field instead of being written into it, as the last comparison
        // of the text shows.
        QTest::keyClick(window, Qt::Key_Tab);
        QVERIFY(window->activeFocusItem() != field);
        QTest::keyClick(window, Qt::Key_Backtab);
        QCOMPARE(window->activeFocusItem(), field);
        QCOMPARE(field->property("text"), "secret");
    }

    // A text that is too long stays whole, and isn't sent without its end.
    void keepsWhatIsTooLong()
    {
        show();
        // An emoji takes two units in a QString but counts as one character here. Three of them
        // and longestChatText - 3 letters are thus exactly as long as allowed, though size() is
        // greater by 3.
        const QString longest = QString("😀").repeated(3) + QString(longestChatText - 3, 'a');
        Q_EMIT m_stage->savedMessages.chosen(longest + "bc");
        QTest::keyClick(&m_stage->view, Qt::Key_Return);
        RoomWorld::settle();
        QCOMPARE(m_stage->view.activeFocusItem()->property("text"), longest + "bc");
        QVERIFY(m_stage->outgoing().draft("") == longest + "bc");
        // Takes away "c" and "b". What is left has the greatest length allowed, and is sent whole.
        for (int i = 0; i < 2; ++i)
            QTest::keyClick(&m_stage->view, Qt::Key_Backspace);
        QTest::keyClick(&m_stage->view, Qt::Key_Return);
        RoomWorld::settle();
        QCOMPARE(m_stage->latest().text, longest);
    }

    void asksBeforeItLosesSavedMessages()
    {
        show();
        QQuickWindow *window = &m_stage->view;
        m_stage->openers.open("saved_messages");
        QTRY_VERIFY(find("chat.saved_messages.edit_tooltip"));
        // Emits the button's signal itself, so it doesn't matter whether the button has reached
        // its place yet.
        QMetaObject::invokeMethod(find("chat.saved_messages.edit_tooltip"), "clicked");
        const auto field = [&] {
            return findItem(window->contentItem(), [&](QQuickItem *item) {
                // The chat's own input is a text area too; the left padding tells the two apart.
                return item->inherits("QQuickTextArea") && item->property("leftPadding") == 44;
            });
        };
        QTRY_VERIFY(field());
        field()->forceActiveFocus();
        // One letter is enough to have something unsaved, so that Escape asks instead of closing.
        QTest::keyClick(window, 'a');
        QTest::keyClick(window, Qt::Key_Escape);
        QTRY_VERIFY(find("common.unsaved_stay"));
        // The editor must still be there behind the question.
        QVERIFY(field());
    }

    void typingMovesNothing()
    {
        show();
        QQuickItem *field = m_stage->view.activeFocusItem();
        const double height = list()->height();
        // Latin, Arabic and emoji come from different fonts, whose lines may differ in height. A
        // field that grew with them would make the list lower.
        for (const char *text : {"a", "س", "😀", "aسگ"}) {
            field->setProperty("text", text);
            settle();
            QCOMPARE(list()->height(), height);
        }
    }

    void escapeTakesBackTheAnswer()
    {
        m_stage->say(ali, "hello");
        show();
        m_stage->outgoing().reply(m_stage->latest());
        QTest::keyClick(&m_stage->view, Qt::Key_Escape);
        QVERIFY(m_stage->outgoing().replyTarget().isNone());
    }

    // The full stop is lower than the letters, and stands where the sentence ends.
    void sentencesStayWhole_data()
    {
        QTest::addColumn<QString>("text");
        QTest::addColumn<bool>("endsAtTheRight");
        QTest::newRow("English") << "HH." << true;
        QTest::newRow("Arabic") << "لل." << false;
        QTest::newRow("English after a name") << "@Ali HH." << true;
        QTest::newRow("Arabic after a link") << "https://example.org لل." << false;
        // Has five lines, of which four are painted; the last one to be seen is "HH".
        QTest::newRow("one that is cut") << "H\nH\nH\nHH\nH" << true;
        QTest::newRow("English below Arabic") << "ل\nHHHH." << true;
    }
    void sentencesStayWhole()
    {
        QFETCH(QString, text);
        QFETCH(bool, endsAtTheRight);
        m_stage->say(ali, text);
        show();
        const QImage picture = painted();
        // Lines of the picture, not of the text: five lines in the text still give 4 here.
        const int lines = std::min(int(text.count(u'\n')) + 1, 4);
        const auto inkAt = [&](int from, int to) { // in the last line, down to its middle
            int ink = 0;
            for (int x = from; x < to; ++x) {
                // Goes over the upper half of the last line. With two lines in 40 pixels, y runs
                // from 20 to 29. The full stop lies lower and isn't counted, but a letter is.
                for (int y = picture.height() * (lines - 1) / lines;
                     y < picture.height() * (2 * lines - 1) / (2 * lines); ++y)
                    ink += qAlpha(picture.pixel(x, y)) > 128;
            }
            return ink;
        };
        // There must be letters in that line, or the zero below would prove nothing.
        QVERIFY(inkAt(0, picture.width()) > 0);
        // Where the sentence ends, the last 6 columns hold the full stop and are empty above it.
        // If it stood on the other side, a letter would be there.
        QCOMPARE(endsAtTheRight ? inkAt(picture.width() - 6, picture.width()) : inkAt(0, 6), 0);
    }

    void onlyTheOwnNameIsLight()
    {
        m_stage->say(staff, "@Layla @Ali");
        show();
        const QImage picture = painted();
        // Only pixels that a letter covers wholly have its exact color; those at its edges are
        // partly transparent and don't match.
        QSet<QRgb> colors;
        for (int x = 0; x < picture.width(); ++x) {
            for (int y = 0; y < picture.height(); ++y)
                colors << picture.pixel(x, y);
        }
        QVERIFY(colors.contains(0xFF4DB6AC)); // hers
        QVERIFY(colors.contains(0xFF009688)); // his
    }

    void marksNothingBesideAName()
    {
        m_stage->say(staff, "hello there, all of you @ليلى");
        show();
        const QImage picture = painted();
        int marked = 0;
        // Counts the columns that have color in one line of pixels. Letters don't reach up there,
        // so what is found is the mark behind the name, which must be narrower than half of the
        // text.
        for (int x = 0; x < picture.width(); ++x)
            marked += qAlpha(picture.pixel(x, 3)) > 0; // above the letters
        QVERIFY(marked > 10 && marked < picture.width() / 2);
    }

    // Painted between two pixels, letters are blurred.
    void drawsTextsOnWholePixels()
    {
        m_stage->say(ali, "hello");
        m_stage->say(staff, "سلام\nعليكم");
        answer("and to you");
        m_stage->line("Ali joined the room", "join");
        m_stage->line("Welcome 👋", "welcome");
        m_stage->say(alina, "again");
        show();
        // At odd widths, whatever is placed in the middle would easily begin at half a pixel.
        for (const int width : {900, 653, 401}) {
            m_stage->view.resize(width, 900);
            settle();
            int seen = 0;
            QStringList blurred;
            // The function returns false for each item, so the search doesn't stop and visits them
            // all.
            findItem(list(), [&](QQuickItem *item) {
                if (item->inherits("MessageText") && item->isVisible()) {
                    const QPointF place = item->mapToScene({0, 0});
                    ++seen;
                    if (place != place.toPoint() || item->width() != std::round(item->width()))
                        blurred << item->property("text").toString();
                }
                return false;
            });
            // Guards against an empty result: with no texts found, none would be blurred.
            QVERIFY(seen >= 4);
            // Compares the joined texts, so that a failure names the ones that are blurred.
            QCOMPARE(blurred.join(", "), "");
        }
    }

    void picksEmojiWhileOneWrites()
    {
        show();
        QQuickWindow *window = &m_stage->view;
        const QQuickItem *field = window->activeFocusItem();
        QTest::keyClick(window, 'a');
        click("chat.input.emoji");
        const auto grid = [&] { return findItem(window->contentItem(), "QQuickGridView"); };
        QVERIFY(grid());
        const QPoint first = grid()->mapToScene({18, 18}).toPoint();
        // More clicks than the field takes: the text below has just mostEmoji of them between the
        // two letters.
        for (int i = 0; i < 12; ++i)
            QTest::mouseClick(window, Qt::LeftButton, {}, first);
        // Typed without a click into the field, so picking must not have taken the focus from it.
        QTest::keyClick(window, 'b');
        QCOMPARE(field->property("text"), 'a' + QString("😀").repeated(mostEmoji) + 'b');
        // Closes the picker but leaves the focus in the field.
        QTest::keyClick(window, Qt::Key_Escape);
        QVERIFY(!grid());
        QCOMPARE(window->activeFocusItem(), field);

        EmojiList &emoji = m_stage->emoji;
        const auto names = [&] {
            QStringList names;
            for (int row = 0; row < emoji.rowCount(); ++row)
                names << emoji.data(emoji.index(row), EmojiList::Emoji).toString();
            return names;
        };
        emoji.setCategory(EmojiList::UsedLately);
        // Picked many times, it is in the list once.
        QCOMPARE(names(), QStringList{"😀"});
        emoji.setSearch("Heart red");
        // A search looks beyond the chosen category: this one wasn't used lately. An empty search
        // brings the category back.
        QCOMPARE(names(), QStringList{"❤️"});
        emoji.setSearch("");
        QCOMPARE(names(), QStringList{"😀"});

        // He has searched for one, and goes on with his sentence.
        click("chat.input.emoji");
        QQuickItem *search = findItem(window->contentItem(), "QQuickTextField");
        search->forceActiveFocus();
        for (const char letter : QByteArray("heart"))
            QTest::keyClick(window, letter);
        // The field is full of emoji from before. Draft and field are both emptied, so that there
        // is room for the next one.
        m_stage->outgoing().keepDraft("", "");
        QMetaObject::invokeMethod(const_cast<QQuickItem *>(field), "clear");
        QTest::mouseClick(window, Qt::LeftButton, {}, grid()->mapToScene({18, 18}).toPoint());
        // The search field had the focus. After the pick, letters must go to the message again,
        // while the search keeps its word.
        QTest::keyClick(window, 'c');
        QCOMPARE(search->property("text"), "heart");
        QVERIFY(field->property("text").toString().endsWith('c'));
    }

    void invitesGuestsWhoWantToAnswer()
    {
        QVariantMap invitation;
        // Takes the place of the sign-in and keeps the values it is opened with.
        m_stage->openers.offer("guest_sign_in", [&](const QVariantMap &values) { invitation = values; });
        RoomWorld &world = m_stage->world;
        // The session is replaced while he is outside, and he enters the room again as a guest.
        world.room.leaveRoom();
        // The clock gives milliseconds, and here seconds are needed; 360'000 of them are 100
        // hours.
        world.session.saveSession("session", world.clock.msSinceEpoch() / 1000 + 360'000,
                                  {.id = 7, .googleId = "g7", .authProvider = "guest"});
        world.http.answer = [&](const HttpRequest &) { return ScriptedHttp::json(world.replies["generate_token"]); };
        world.enter({{.identity = ali, .name = "Ali"}});
        m_stage->sayPrivately(ali, "hello");
        m_stage->conversations().openPrivateChat(ali);
        show();
        click("chat.guest_reply_bar.sign_in");
        QCOMPARE(invitation["feature"], "privateChat");
    }

    void reactsWithTheKeyboard()
    {
        m_stage->say(ali, "hello");
        show();
        QTest::mouseClick(&m_stage->view, Qt::LeftButton, {}, QPoint(110, 800)); // the bubble
        const auto press = [&](std::initializer_list<Qt::Key> keys) {
            for (const Qt::Key key : keys)
                QTest::keyClick(&m_stage->view, key);
        };
        // While the menu opens or closes nothing may have the focus; that gives an empty text, and
        // the waiting goes on.
        const auto focused = [&] {
            const QQuickItem *item = m_stage->view.activeFocusItem();
            return item ? item->property("text").toString() : QString();
        };
        QTRY_COMPARE(focused(), "Copy");
        press({Qt::Key_Tab, Qt::Key_Space});
        QTRY_COMPARE(focused(), "👍");
        press({Qt::Key_Tab, Qt::Key_Return});
        // value(0) gives an empty reaction as long as there is none, so it can be asked before the
        // reaction arrives.
        QTRY_COMPARE(m_stage->latest().reactions.value(0).emoji, "❤️");
        // The focus must return to the input when the menu is gone, or he would write into
        // nothing.
        QTRY_VERIFY(m_stage->view.activeFocusItem()->inherits("QQuickTextArea"));
    }

    void speaksWhileTheButtonIsHeld()
    {
        m_stage = std::make_unique<ChatStage>("en", registered);
        show();
        QQuickWindow *window = &m_stage->view;
        const VoiceRecording &recording = m_stage->recording;
        for (const bool byKey : {true, false}) {
            m_stage->openers.open("voice_note");
            QTRY_VERIFY(find("chat.voice.title"));
            QTRY_VERIFY(window->activeFocusItem()->inherits("QQuickAbstractButton"));
            const QQuickItem *button = window->activeFocusItem();
            // Taken before the button is pressed, because the pointer leaves it later.
            const QPoint place = button->mapToScene({20, 40}).toPoint();

            QTest::mouseClick(window, Qt::LeftButton, {}, place); // a short click only tells him to hold the button
            QVERIFY(m_stage->wasTold("voice.long_press_to_record"));
            QCOMPARE(recording.state(), VoiceRecording::Idle);

            byKey ? QTest::keyPress(window, Qt::Key_Space) : QTest::mousePress(window, Qt::LeftButton, {}, place);
            QTRY_COMPARE(recording.state(), VoiceRecording::Recording);
            m_stage->world.clock.advance(std::chrono::seconds(3));
            QTest::mouseMove(window, {5, 5}); // he still holds the button when the pointer has left it
            byKey ? QTest::keyRelease(window, Qt::Key_Space) : QTest::mouseRelease(window, Qt::LeftButton, {}, {5, 5});
            // The second after the release must not be part of the note: 3 seconds were held, and
            // 3000 ms are expected.
            m_stage->world.clock.advance(std::chrono::seconds(1));
            QCOMPARE(m_stage->latest().data.value<VoiceNote>().durationMs, 3000);
            QTRY_VERIFY(!find("chat.voice.title"));
            m_stage->line("then", "system"); // so that this note isn't the latest message in the next round
        }
    }

    // The button never learns then that the key is released.
    void dropsTheVoiceNoteWhenTheKeyboardLeavesTheButton()
    {
        m_stage = std::make_unique<ChatStage>("en", registered);
        show();
        QQuickWindow *window = &m_stage->view;
        QWindow other;
        m_stage->openers.open("voice_note");
        // First another window takes the keyboard, then Tab moves it within this one. The panel is
        // opened once, so it must still be there for the second round. In both rounds the
        // recording must stop though no release of the key is sent.
        for (const bool byTab : {false, true}) {
            window->requestActivate();
            QTRY_VERIFY(window->activeFocusItem() && window->activeFocusItem()->inherits("QQuickAbstractButton"));
            QTest::keyPress(window, Qt::Key_Space);
            QTRY_COMPARE(m_stage->recording.state(), VoiceRecording::Recording);
            if (byTab) {
                QTest::keyClick(window, Qt::Key_Tab);
            } else {
                other.show();
                other.requestActivate();
            }
            QTRY_COMPARE(m_stage->recording.state(), VoiceRecording::Idle);
        }
    }

    void playsAVoiceNoteWhileItsRowIsOutOfSight()
    {
        // Received before fill() adds its 50, so its row is the oldest and farthest from the end
        // where one reads.
        m_stage->receive(alina, {{"type", "voice"},
                                 {"audioData", QString::fromLatin1(someSound.toBase64())},
                                 {"messageId", 900},
                                 {"private", false}});
        show();
        const auto goTo = [&](const char *end) {
            QMetaObject::invokeMethod(list(), end);
            settle();
        };
        const auto isRowAlive = [&](const QString &text) { return rows().values().contains(text); };
        fill(50);
        settle();
        // Becomes null by itself when the player is deleted, which is how the end of each round is
        // seen.
        QPointer<ScriptedAudioPlayer> player;
        // The sound ends, another conversation opens, or the message is removed. The last one must
        // stay last, because there is no row to click afterwards.
        const std::initializer_list<std::function<void()>> ends{
            [&] { player->set(false, 0); },
            [&] { m_stage->conversations().openPrivateChat(ali); },
            [&] { m_stage->world.room.chatLog()->remove(900); },
        };
        for (const auto &end : ends) {
            // The round before may have left the private chat open, where this row isn't shown.
            m_stage->conversations().closePrivateChat();
            settle();
            goTo("positionViewAtEnd"); // where the oldest row is
            click("msg.voice.play");
            player = m_stage->audio.made.constLast();
            goTo("positionViewAtBeginning");
            QTRY_VERIFY(!isRowAlive("0")); // the row beside it
            QVERIFY(player && player->playing);
            goTo("positionViewAtEnd");
            // The row has been made again in the meantime and must know the player that runs: it
            // offers the pause, and clicking it stops the same player.
            click("msg.voice.pause");
            QVERIFY(player && !player->playing);
            click("msg.voice.play");
            goTo("positionViewAtBeginning");
            QTRY_VERIFY(!isRowAlive("0"));
            QVERIFY(player && player->playing);
            end();
            QTRY_VERIFY(!player);
        }
    }

    void looksAtAPicture()
    {
        show();
        QQuickWindow *window = &m_stage->view;
        const QPoint middle(450, 450);
        m_stage->actions.showPicture("https://pictures.example/photo.png");
        QTRY_VERIFY(find("common.close"));
        // The button to reset the size is there only while the picture is enlarged.
        QVERIFY(!find("msg.image_viewer.reset"));
        // 120 is one step of a usual wheel, turned away from the user.
        QWheelEvent turn(middle, middle, {}, {0, 120}, Qt::NoButton, Qt::NoModifier, Qt::NoScrollPhase, false);
        QCoreApplication::sendEvent(window, &turn);
        QTRY_VERIFY(find("msg.image_viewer.reset"));
        QTest::mouseClick(window, Qt::LeftButton, {}, middle); // a click on the enlarged picture doesn't close it
        click("msg.image_viewer.reset");
        QTRY_VERIFY(!find("msg.image_viewer.reset"));
        QVERIFY(find("common.close"));
        // The picture has its first size again, so now the same click closes it.
        QTest::mouseClick(window, Qt::LeftButton, {}, middle);
        QTRY_VERIFY(!find("common.close"));
    }

    void showsTheRowsThatFeaturesBring()
    {
        QTemporaryDir folder;
        QFile view(folder.filePath("GiftRow.qml"));
        QVERIFY(view.open(QFile::WriteOnly));
        view.write("import QtQuick\nimport Tavu.Room\n"
                   "Text { required property chatMessage message; text: message.text; height: 70 }");
        // Writes out what is still in the buffer; the view is loaded from the file later.
        view.close();
        m_stage->openers.offerRow("gift_sent", QUrl::fromLocalFile(view.fileName()));
        m_stage->line("a rose", "gift_sent");
        show();
        const auto shown = [&] { return findItem(list(), "QQuickText")->property("text").toString(); };
        QCOMPARE(shown(), "a rose");
        // The row that is shown must follow the change of its message.
        m_stage->world.room.chatLog()->change(m_stage->latest().id, [](ChatMessage &row) { row.text = "two roses"; });
        settle();
        QCOMPARE(shown(), "two roses");
        // Exactly the height of the view above: the list adds nothing around it.
        QCOMPARE(list()->property("contentHeight"), 70);
    }

    void keepsThePlaceWhileOneReadsOlderMessages()
    {
        fill(200);
        show();
        scroll(-1000);
        const QHash<QString, double> before = places();
        // Two empty maps would be equal in all the comparisons that follow.
        QVERIFY(before.size() > 3);
        for (int i = 0; i < 20; ++i) {
            m_stage->say(ali, QString("new %1").arg(i));
            settle();
            QCOMPARE(places(), before);
        }
        QCOMPARE(m_stage->chat.feed()->newMessageCount(), 20);

        // Newer rows that grow, shrink or disappear must not move them either.
        ChatLog &log = *m_stage->world.room.chatLog();
        const auto rowsBelow = [&] {
            QList<qint64> ids;
            for (const ChatMessage &message : log.chatMessages()) {
                const auto alive = rows();
                // A message without a row gives -1 and is left out. What remains are rows that
                // exist below the visible part, in the order of the log.
                const double y = alive.key(message.text, -1);
                if (y > list()->height())
                    ids << message.id;
            }
            return ids;
        };
        const QList<qint64> below = rowsBelow();
        QVERIFY(below.size() > 1);
        // The reaction changes the height of a row below the place where he reads.
        log.change(below[0], [](ChatMessage &row) { applyMessageReaction(row, "👍", ali); });
        settle();
        QCOMPARE(places(), before);
        log.remove(below[1]);
        settle();
        QCOMPARE(places(), before);

        const auto isAtEnd = [&] { return rows().last() == "new 19" && rows().lastKey() < list()->height() - 30; };
        QTest::mouseClick(&m_stage->view, Qt::LeftButton, {}, QPoint(450, 805)); // "new messages"
        QTRY_VERIFY(isAtEnd());
        QCOMPARE(m_stage->chat.feed()->newMessageCount(), 0);

        scroll(-1000);
        // After a click into the list, the End key moves the list and must reach the same place as
        // the button.
        QTest::mouseClick(&m_stage->view, Qt::LeftButton, {}, QPoint(700, 300));
        QTest::keyClick(&m_stage->view, Qt::Key_End);
        settle();
        QVERIFY(isAtEnd());
    }

    void scrollsAlsoWhileOthersWriteAndTheListIsResized()
    {
        fill(200);
        show();
        // Ten steps of a wheel at once, so the list is still moving when the loop begins.
        QWheelEvent turn({450, 450}, {450, 450}, {}, {0, 1200}, Qt::NoButton, Qt::NoModifier, Qt::NoScrollPhase, false);
        QCoreApplication::sendEvent(&m_stage->view, &turn);
        // Goes on as long as the list moves. The width shrinks by 10 in each round down to 800 and
        // stays there, while a new message comes each time.
        for (int width = 890; list()->property("moving").toBool(); width = std::max(width - 10, 800)) {
            m_stage->view.resize(width, 900);
            m_stage->say(ali, QString::number(width));
            QCoreApplication::processEvents();
        }
        settle();
        // Neither the messages nor the new widths may have thrown him back to the end.
        QVERIFY(!m_stage->chat.feed()->isAtEnd());
    }

    void beginsEachConversationAtItsEnd()
    {
        fill(50);
        ChatLog &log = *m_stage->world.room.chatLog();
        // The ids begin at 500 to stay clear of those from fill(), which are 1 to 50 here.
        for (int i = 0; i < 50; ++i)
            log.append({.id = 500 + i, .text = QString("private %1").arg(i), .senderIdentity = ali, .isPrivate = true});
        m_stage->sayPrivately(ali, "psst");
        m_stage->say(ali, "to all");
        show();
        // The second round returns to conversations that were left scrolled up, and must find them
        // at their end as well.
        for (int i = 0; i < 2; ++i) {
            scroll(-1000);
            m_stage->conversations().openPrivateChat(ali);
            settle();
            QCOMPARE(rows().last(), "psst");
            QVERIFY(rows().lastKey() < list()->height() - 30);
            scroll(-1000);
            m_stage->conversations().closePrivateChat();
            settle();
            QCOMPARE(rows().last(), "to all");
            QVERIFY(rows().lastKey() < list()->height() - 30);
        }
    }

    void opensLongTextsDownwards()
    {
        fill(20);
        // 31 lines, more than are shown before one asks for the rest.
        m_stage->say(ali, QString("line\n").repeated(30) + "end");
        show();
        const double top = rows().lastKey();
        click("msg.expand.show_more");
        // The top stays where it was, so the added lines appear below it and the eye keeps its
        // line.
        QCOMPARE(rows().lastKey(), top);
        scroll(2000); // no further than to the end
        click("msg.expand.show_less");
        QCOMPARE(rows().lastKey(), top);
    }

    void goesOnWritingAfterAClickBesideTheField()
    {
        fill(3);
        show();
        const auto type = [this](const char *text) {
            for (; *text; ++text)
                QTest::keyClick(&m_stage->view, *text);
        };
        type("one ");
        QTest::mouseClick(&m_stage->view, Qt::LeftButton, {}, {300, 60});
        QTest::keyClick(&m_stage->view, Qt::Key_PageUp); // scrolls
        // The letters must find their way back into the field, behind what was written before the
        // click.
        type("two");
        QTest::keyClick(&m_stage->view, Qt::Key_Return);
        RoomWorld::settle();
        QCOMPARE(m_stage->latest().text, "one two");
    }

    // What was taken out of the field in one conversation doesn't come back in another.
    void undoesNothingFromAnotherConversation()
    {
        m_stage->sayPrivately(ali, "hello");
        show();
        QQuickWindow *window = &m_stage->view;
        m_stage->conversations().openPrivateChat(ali);
        QQuickItem *field = window->activeFocusItem();
        for (const char letter : {'p', 'i', 'n'})
            QTest::keyClick(window, letter);
        QTest::keyClick(window, Qt::Key_Return);
        RoomWorld::settle();
        QCOMPARE(m_stage->latest().text, "pin");
        QCOMPARE(field->property("text"), "");
        m_stage->conversations().closePrivateChat();
        // Undo would bring "pin" back, a text from the private chat, into the field for all.
        QTest::keyClick(window, Qt::Key_Z, Qt::ControlModifier);
        QCOMPARE(field->property("text"), "");
    }

    void showsTheFirstStickerWhole()
    {
        m_stage = std::make_unique<ChatStage>("en", registered);
        // Must be set before the picker asks for the stickers.
        m_stage->world.replies["get_my_stickers"] = {{"success", true}, {"stickers", QJsonArray{"https://a.test/1"}}};
        show();
        click("chat.input.emoji");
        click("chat.emoji_tab.stickers");
        QTRY_VERIFY(find("chat.sticker_menu.send"));
        const QQuickItem *sticker = find("chat.sticker_menu.send");
        const QRectF window = m_stage->view.contentItem()->boundingRect();
        // Tried again until it fits, as the picker may still be on its way to its place.
        QTRY_VERIFY(window.contains(sticker->mapRectToScene(sticker->boundingRect())));
    }

    void holdsATileOnlyWhileItIsActive()
    {
        // The functions below hold this by reference, so changing it here changes what the tile is
        // told at the next update.
        auto state = DoorEntry::Muted;
        int held = 0, opened = 0;
        const auto adapt = [&](DoorEntry &shown, const QVariantMap &) { shown.state = state; };
        const auto hold = [&](const QVariantMap &) { ++held; };
        m_stage->openers.offer("camera", {.text = "chat.more_option.camera", .adapt = adapt, .hold = hold},
                               [&](const QVariantMap &) { ++opened; });
        show();
        const auto tile = [&] { return find("chat.more_option.camera"); };
        m_stage->moreOptions.open();
        QTRY_VERIFY(tile());
        QVERIFY(tile()->property("muted").toBool());
        state = DoorEntry::Active;
        m_stage->openers.update();
        // Read without waiting: update() must have reached the tile that is already shown.
        QVERIFY(tile()->property("active").toBool());
        QMetaObject::invokeMethod(tile(), "pressAndHold");
        QCOMPARE(held, 1);
        QTRY_VERIFY(!tile());

        // Otherwise a long press is like a click.
        state = DoorEntry::Idle;
        m_stage->moreOptions.open();
        QTRY_VERIFY(tile());
        QMetaObject::invokeMethod(tile(), "pressAndHold");
        QCOMPARE(held, 1);
        // One opening in the whole test, so the long press on the active tile didn't open it too.
        QCOMPARE(opened, 1);
    }

    void scrollsEvenlyThroughTenThousandMessages()
    {
        fill(10'000);
        show();
        // Sixty steps of 90 pixels up and the same way down again, 5400 pixels each, which ends at
        // the newest message.
        for (const double step : {-90.0, 90.0}) {
            for (int i = 0; i < 60; ++i) {
                const QHash<QString, double> before = places();
                scroll(step);
                const QHash<QString, double> after = places();
                int common = 0;
                for (const auto &[text, y] : before.asKeyValueRange()) {
                    if (!after.contains(text))
                        continue;
                    ++common;
                    // A row at 200 must be at 290 after a step of -90. Any other place would be a
                    // jump, as when the list corrects a guessed height.
                    QCOMPARE(after[text], y - step);
                }
                QVERIFY(common > 0);
                // Rows that went out of sight may exist for a moment longer.
                QTRY_VERIFY(rows().lastKey() - rows().firstKey() < 3 * list()->height());
            }
        }
        // The row has more words after its number, so the text is cut at the first space or line
        // break.
        QCOMPARE(rows().last().section(' ', 0, 0).section('\n', 0, 0), "9999");
    }
};

// Makes the main function, which calls initMain() before it creates the application. The class is
// declared in a source file, so the output of moc has to be included below it.
QTEST_MAIN(ChatPanelTest)
#include "test_chat_panel.moc"
