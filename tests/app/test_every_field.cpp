// People write on without looking at the screen. This writes numbered sentences into every field of the program while
// every kind of thing opens above it: each letter arrives where its sentence began, answers nothing on its way, and
// reaches no other field. A view with a field that isn't in the table makes it fail.
#include "WalkFixture.h"
#include "screens.h"
#include "support/Tone.h"

#include <QDirIterator>
#include <QGuiApplication>
#include <QQmlContext>
#include <QTest>

using namespace std::chrono_literals;

namespace {

// Where letters go that are typed after a pause, while something is open above the field
enum Then {
    ToTheField, // it has left the keyboard there
    ToItself,   // it has a field of its own, which the user sees
    Nowhere,    // it has no use for them, and nobody else gets them
    NeverMore,  // the same, also when it is closed: until the user has chosen a field
};

// Something that opens above a field. Its task is expected to last as long as the thing is open,
// the text proves that it is on the screen, and the last member decides what writeIn() expects of
// letters typed after a pause.
struct Thing {
    const char *name;
    std::function<Task<>()> show;
    QString shown; // a text that it shows
    Then then;
};

// All fields are made of these views.
const QSet<QString> shared{"AppTextField.qml", "AppTextArea.qml", "MessageField.qml"};

// Asks for the base classes by name, so it recognizes every view built on them. Fields that can
// only be read are left out, and null is no field.
bool isField(const QQuickItem *item)
{
    return item && (item->inherits("QQuickTextInput") || item->inherits("QQuickTextEdit")) &&
           !item->property("readOnly").toBool();
}

QString textOf(const QQuickItem &field)
{
    return field.property("text").toString();
}

// The view in which the field stands
QString viewOf(const QQuickItem *field)
{
    // An item's context knows the QML file that it was created in. The shared views are passed
    // over on the way up, so a field inside AppTextField.qml is counted for the view that uses it.
    // The result is empty if no such file is found.
    for (; field; field = field->parentItem()) {
        const QQmlContext *context = qmlContext(field);
        const QString file = context ? context->baseUrl().fileName() : QString();
        if (!file.isEmpty() && !shared.contains(file))
            return file;
    }
    return {};
}

// Finds the views by reading the QML sources in the program's resources, and not by opening them,
// so that a view to which no way leads is noticed too.
QStringList viewsWithFields()
{
    // Matches only a type's name followed by one space and a brace. A new kind of field has to be
    // added here, or leavesNoneOut() will not miss it.
    static const QRegularExpression field(
        R"(\b(AppTextField|AppTextArea|MessageField|TextField|TextArea|TextInput|TextEdit) \{)");
    QStringList views;
    for (QDirIterator files(":/qt/qml/Tavu", {"*.qml"}, QDir::Files, QDirIterator::Subdirectories); files.hasNext();) {
        QFile file(files.next());
        if (!file.open(QFile::ReadOnly))
            continue;
        const QString source = QString::fromUtf8(file.readAll());
        // Decided for the file as a whole: "readOnly: true" anywhere in it leaves the view out.
        if (source.contains(field) && !source.contains("readOnly: true") && !shared.contains(files.fileName()))
            views << files.fileName();
    }
    views.sort();
    return views;
}

// Collects fields depth first. A hidden or disabled item ends the search in its branch, as nobody
// can write beneath it.
void findFields(QQuickItem &item, QList<QQuickItem *> &fields)
{
    if (!item.isVisible() || !item.isEnabled())
        return;
    if (isField(&item))
        fields << &item;
    const QList<QQuickItem *> children = item.childItems();
    for (QQuickItem *child : children)
        findFields(*child, fields);
}

// Null when no window of the program has the focus. The functions below use the result unchecked,
// so they need a window in front.
QQuickWindow *window()
{
    return qobject_cast<QQuickWindow *>(QGuiApplication::focusWindow());
}

// Popups are not children of the view that opens them but of the window's overlay, which is looked
// for here among the top layers. The order is kept, so the last one is the topmost.
QList<QQuickItem *> popups()
{
    QList<QQuickItem *> popups;
    const QList<QQuickItem *> layers = window()->contentItem()->childItems();
    for (const QQuickItem *layer : layers) {
        if (layer->inherits("QQuickOverlay"))
            popups << layer->childItems();
    }
    popups.removeIf([](const QQuickItem *each) { return !each->isVisible(); });
    return popups;
}

// Those that can be written in: below a dialog there are none.
QList<QQuickItem *> fieldsInReach()
{
    QList<QQuickItem *> fields;
    const QList<QQuickItem *> open = popups();
    // From the topmost popup downwards, until one has a field. The page itself is searched only if
    // none has.
    for (auto popup = open.crbegin(); popup != open.crend() && fields.isEmpty(); ++popup)
        findFields(**popup, fields);
    if (fields.isEmpty())
        findFields(*window()->contentItem(), fields);
    return fields;
}

// The way to each of them
QList<Scene> waysToFields()
{
    // Makes a scene that enters the room, opens a door and presses keys. Everything is captured by
    // value, because the scene is played long after this call has returned.
    const auto inRoom = [](const QString &door, const QStringList &keys, const QVariantMap &values = {}) {
        return [=](Stage &stage) {
            stage.enterRoom();
            stage.open(door, values);
            stage.press(keys);
        };
    };
    // A text with a dot is the key of a translation, as "rooms.bottom.search"; one without is
    // clicked as it stands, as the name of a room.
    const auto atHome = [](const QString &what) {
        return [=](Stage &stage) {
            stage.goHome();
            stage.walk.click(what.contains(u'.') ? stage.walk.text(what) : what);
        };
    };
    const auto assistantOn = [](Stage &stage) {
        stage.enterRoom();
        // The assistant is switched on at the service before the panel opens and shows its state.
        stage.service.control("POST", "assistant/room", {{"room_number", 77}, {"enabled", true}});
        stage.open("admin_panel");
        stage.press("admin.tab_tavu_ai");
    };
    const auto login = [](Stage &stage) {
        stage.goHome("master");
        stage.walk.enterRoom("ريم");
        stage.open("admin_panel");
        stage.press({"admin.tab_members", "admin.switch_login_button"});
    };
    const auto song = [](Stage &stage) {
        stage.enterAsMember();
        stage.open("sound_library");
        // Static, because the folder is deleted with this object, and the song has to exist for as
        // long as its form is being written in.
        static const QTemporaryDir folder;
        stage.walk.files.choice = folder.filePath("song.wav");
        writeTones(*stage.walk.files.choice, 5, {440});
        stage.press("user_songs.add_file");
    };
    // Takes inRoom by value, as it too is used after this function has ended. The wait is for the
    // part of the editor that holds the fields.
    const auto profile = [inRoom](Stage &stage) {
        inRoom("profile_editor", {})(stage);
        stage.walk.see(stage.walk.text("profile.section.basic_info"));
    };
    const auto photo = [](Stage &stage) {
        stage.enterRoom();
        const QString omar = "user_7000_77", name = "عمر الشامي";
        stage.media().addParticipant(
            {.identity = omar, .name = name, .metadata = R"({"is_registered": true, "RT": "P"})"});
        stage.open("profile", {{"identity", omar}, {"name", name}});
        stage.press("profile.view.tab_photos");
        stage.walk.click("سهرة الخميس 1");
    };
    const auto game = [](Stage &stage) {
        // The game has to be there before the user enters and opens the list.
        stage.service.control("POST", "games", {{"tricks", "questions"}});
        stage.enterRoom();
        stage.open("games");
        stage.walk.see("What is your name?");
    };
    return {
        {"rooms", atHome("rooms.bottom.search")},
        {"entrance", atHome("ديوان القصيد")},
        {"chat", [](Stage &stage) { stage.enterRoom(); }},
        {"emoji", inRoom("", {"chat.input.emoji"})},
        {"saved", inRoom("saved_messages", {"chat.saved_messages.edit_tooltip"})},
        {"private-chat",
         [](Stage &stage) {
             stage.enterRoom();
             Chat::present().conversations()->openPrivateChat(somebody["identity"].toString());
         }},
        {"assistant", inRoom("assistant", {})},
        {"announcement", inRoom("public_message", {})},
        {"warning", inRoom("warn_member", {}, somebody)},
        {"poll", inRoom("new_poll", {})},
        {"members", inRoom("admin_panel", {"admin.tab_members"})},
        {"member", inRoom("admin_panel", {"admin.tab_members", "admin.add_button"})},
        {"settings", inRoom("admin_panel", {"admin.tab_settings", "admin.settings_lock_room"})},
        {"assistant-settings", assistantOn},
        {"login", login},
        {"profile", profile},
        {"photo", photo},
        {"song", song},
        {"earnings", inRoom("gift_showcase", {"gifts.showcase.tab_wallet", "gifts.showcase.redemption_action"})},
        {"game", game},
    };
}

} // namespace

// keepsWhatIsWritten() plays every way to a field, calls writeIn() for each one that it finds
// there, and notes the view in m_views. leavesNoneOut() compares these with the views found in the
// sources. Qt Test runs the slots in the order of their declaration and on one object, so the
// second depends on the first: it has to stay last, and it fails when it is run alone or after
// only some of the rows.
class EveryFieldTest : public WalkFixture
{
    Q_OBJECT

public:
    EveryFieldTest() : WalkFixture({"--company"}) {}

private:
    QSet<QString> m_views; // in whose fields was written

    // The things are made anew for each field, because the menu opens at the field itself.
    static QList<Thing> things(const Walk &walk, QPointer<QQuickItem> field)
    {
        const auto dialog = [](const char *view, QVariantMap values) {
            // The captured values live in the lambda and not in the coroutine, so the Thing must
            // outlive its running task. In writeIn() it does: the list lasts as long as the loop,
            // and each task is ended within its own round.
            return [view, values]() -> Task<> { co_await Dialogs::present().showAppDialog(view, values); };
        };
        const QString title = "The price has changed";
        const QVariantMap announcement{{"focus", false}, {"senderName", ""}, {"accent", QColor("red")},
                                       {"text", title},  {"imageUrl", ""},   {"copyText", ""}};
        const QVariantMap form{
            {"title", title}, {"text", ""}, {"placeholder", ""}, {"cancelText", "No"}, {"confirmText", "Yes"}};
        const QVariantList entries{QVariantMap{{"id", "a"}, {"text", title}, {"icon", "close"}}};
        return {
            {"question", dialog("ConfirmDialog", {{"title", title}}), title, Nowhere},
            {"form", dialog("TextDialog", form), title, ToItself},
            {"announcement", dialog("AnnouncementDialog", announcement), title, ToTheField},
            {"refusal", dialog("NoPrivateChatDialog", {{"text", title}}), title, NeverMore},
            {"sheet", dialog("AssistantCopySheet", {}), walk.text("ai.copy_tooltip"), Nowhere},
            {"menu", [=]() -> Task<> { co_await Dialogs::present().showMenu(entries, field, {}); }, title, Nowhere},
            {"notice",
             [=]() -> Task<> {
                 Notices::present().showSnackBar(title);
                 // A notice has no task of its own to wait for. The next line therefore waits for
                 // something that nobody completes, and when the flow is ended this guard hides
                 // the notice.
                 const auto hidden = qScopeGuard([] { Notices::present().hide(); });
                 co_await Eventual<>();
             },
             title, ToTheField},
        };
    }

    // Writes one sentence per thing, in pieces: the number, " i", "s h", then after a pause " er",
    // and "e!" when the thing is closed. For the first thing that gives "1 is h ere!" if the
    // letters go to the field throughout, "1 is he!" if those after the pause go elsewhere, and "1
    // is h" if the field gets none until it is chosen again.
    void writeIn(Walk &walk, QPointer<QQuickItem> field)
    {
        const QString place = viewOf(field) + ' ' + field->property("placeholderText").toString();
        int number = 0;
        for (const Thing &thing : things(walk, field)) {
            // A failed check in the lambda below returns only from the lambda, so the loop has to
            // ask for it.
            if (QTest::currentTestFailed())
                return;
            const QByteArray where = (place + ", " + thing.name).toUtf8();
            walk.clock.advance(2s);
            field->forceActiveFocus(Qt::MouseFocusReason);
            // The next number then replaces the sentence of the round before.
            QMetaObject::invokeMethod(field, "selectAll");
            const auto expect = [&](const QString &text) {
                // A field with a limit keeps only the beginning: with a maximum of 4, "1 is h" is
                // expected as "1 is". Views without this property give an invalid value, and the
                // whole text is expected.
                const QVariant most = field->property("maximumLength");
                const QString whole = text.left(most.isValid() ? most.toInt() : text.size());
                if (textOf(*field) != whole)
                    QFAIL(qPrintable(where + ": \"" + textOf(*field) + "\" instead of \"" + whole + '"'));
            };
            // The field may stand in a popup itself. Those already open are remembered, so that
            // the wait for closing below does not wait for them.
            const QList<QQuickItem *> before = popups();
            const QString begun = QString::number(++number);
            walk.writeOn(begun);
            expect(begun);
            Scope flow;
            bool isOver = false;
            flow.run([&]() -> Task<> {
                co_await thing.show();
                // Reached only if the thing ends by itself, which here would mean that a typed
                // letter has answered it.
                isOver = true;
            });
            // Written before the thing is known to be visible, while it is just opening; the
            // letters still belong to the sentence.
            walk.writeOn(" i");
            expect(begun + " i");
            walk.see(thing.shown);
            // The clock has not been advanced by this test since the writing began, so even with
            // the thing in full view this is no pause. The space matters, as it would press a
            // button that had the keyboard.
            walk.writeOn("s h");
            expect(begun + " is h");
            // This is the pause. From here on the thing's own rule decides where letters go.
            walk.clock.advance(2s);
            walk.writeOn(" er");
            QVERIFY2(!isOver, where.constData());
            const QString whole = begun + (thing.then == ToTheField ? " is h er" : " is h");
            expect(whole);
            // Closes the thing from outside, without an answer from the user.
            flow.end();
            const auto isOld = [&](QQuickItem *popup) {
                return before.contains(popup);
            }; // it may still fade out itself
            // A thing that is still fading out could take the next letters, so they are written
            // only when no new popup is visible.
            walk.waitUntil([&] { return std::ranges::all_of(popups(), isOld); }, "it to close");
            walk.clock.advance(2s);
            walk.writeOn("e!");
            expect(whole + (thing.then == NeverMore ? "" : "e!"));
        }
    }

private Q_SLOTS:
    void keepsWhatIsWritten_data()
    {
        QTest::addColumn<Scene>("place");
        for (const Scene &place : waysToFields())
            QTest::newRow(qPrintable(place.name)) << place;
    }
    void keepsWhatIsWritten()
    {
        QFETCH(const Scene, place);
        Walk walk(m_service);
        const Look look;
        Stage stage{m_service, walk, look, [](const QString &) {}};
        place.play(stage);
        walk.waitUntil([] { return !fieldsInReach().isEmpty(); }, "a field");
        // Real time, not the walk's clock: a page can bring further fields a moment after the
        // first.
        QTest::qWait(500); // all that comes with it
        QStringList written;
        const QList<QQuickItem *> fields = fieldsInReach();
        // Guarded pointers, since writing in one field can make the view remove another; those
        // that are gone are skipped.
        for (const QPointer<QQuickItem> field : fields) {
            const QString name =
                field ? viewOf(field) + ' ' + field->property("placeholderText").toString() : QString();
            // Fields with the same view and placeholder count as one, so a list of equal rows is
            // written in once.
            if (!field || written.contains(name))
                continue;
            written << name;
            m_views << viewOf(field);
            writeIn(walk, field);
            if (QTest::currentTestFailed())
                return;
        }
        qInfo() << written;
    }

    void leavesNoneOut()
    {
        QStringList left = viewsWithFields();
        // What is left has a field that no way has reached. Such a view needs a row in
        // waysToFields().
        left.removeIf([this](const QString &view) { return m_views.contains(view); });
        QVERIFY2(left.isEmpty(), qPrintable(left.join(' ')));
    }
};

QTEST_MAIN(EveryFieldTest)
#include "test_every_field.moc"
