// The list of people in a window. With TAVU_PICTURES set to a folder, it saves pictures there.
#include "base/Assets.h"
#include "chat/ChatWorld.h"
#include "roomscreen/OwnStatus.h"
#include "roomscreen/ParticipantLook.h"
#include "roomscreen/PeopleMenus.h"
#include "support/Browser.h"
#include "support/Places.h"
#include "ui/Clipboard.h"
#include "ui/Fonts.h"
#include "ui/Pictures.h"
#include "ui/Theme.h"

#include <QQuickItem>
#include <QQuickView>
#include <QSignalSpy>
#include <QTemporaryDir>
#include <QTest>

using namespace std::chrono_literals;

namespace {

// Numbers people from 101 on through the whole run: the first is user_101_77 and joined 101
// seconds after the epoch, the next one a second later. So no identity comes twice, and people
// join in the order in which they are made. Tests have to take the identity from the result, as it
// depends on what ran before.
MediaParticipant person(const QString &name, const QJsonObject &record = {}, const QList<MediaTrack> &tracks = {})
{
    static int number = 100;
    const QString identity = QString("user_%1_77").arg(++number);
    return {.identity = identity,
            .name = name,
            .metadata = QString::fromUtf8(encodeJson(record)),
            .joinedAt = QDateTime::fromSecsSinceEpoch(number),
            .tracks = tracks};
}

const MediaTrack mic{.sid = "mic", .source = MediaTrack::Microphone};
const MediaTrack camera{.sid = "camera", .source = MediaTrack::Camera, .isSound = false};

// People whose rows together show everything that a row can show. room/ServiceRecords.cpp reads these short keys.
QList<MediaParticipant> allKinds()
{
    // The order matters, as looksRight() picks people by index: 0 and 1 have a microphone and go
    // on the stage, 2 waits in the queue. Some texts strain a row: a very long name, one with
    // markup, line breaks and U+202E, which turns the writing direction, and a text of 500
    // letters.
    return {
        person("ريم من فريق Tavu", {{"tp", roles::master}}, {mic}),
        person("عمر الشامي",
               {{"tp", roles::admin},
                {"is_registered", true},
                {"RT", "P"},
                {"MOD", "الشعر ديوان العرب 🌙"},
                {"name_bg", "r12.png"},
                {"is_reseller", true}},
               {mic, camera}),
        person("ليلى", {{"tp", roles::femaleAdmin}, {"is_registered", true}, {"RT", "R"}}),
        person("Jean-Baptiste de la Rochefoucauld-Montmorency", {{"tp", roles::blueSupervisor}}),
        person("نورة", {{"tp", roles::member},
                        {"is_chat_muted", true},
                        {"is_mic_muted", true},
                        {"is_camera_muted", true},
                        {"is_private_muted", true}}),
        person(u"<b>زائر</b> 4821\n\n\u202Eabc"_qs),
        person("سارة",
               {{"tp", roles::greenSupervisor}, {"is_registered", true}, {"RT", "P"}, {"MOD", QString(500, u'م')}}),
        person("Adam", {{"tp", roles::root}}),
    };
}

// A RoomWorld with the real list from QML on top, for tests that need something drawn or clicked.
// Its members are built in the order of their declaration, so each has to stand below those it is
// given. The view is last and therefore destroyed first, while the objects behind it still exist.
struct Window : RoomWorld {
    // Language and colours are set before the list is loaded, and the import path before the
    // source that needs it. The dialogs get their host after setSource(), because there is no root
    // object earlier.
    explicit Window(const QString &locale = "en", bool dark = false)
    {
        texts.setLocale(locale);
        settings.setDarkMode(dark);
        view.engine()->addImportPath("qrc:/qt/qml");
        view.setResizeMode(QQuickView::SizeRootObjectToView);
        view.setSource(QUrl("qrc:/qt/qml/Tavu/RoomScreen/ParticipantsList.qml"));
        view.setColor(dark ? "#2D2D2D" : "#FAFAFA");
        view.resize(384, 720);
        view.show();
        dialogs.setHost(view.rootObject());
    }

    void stage(const QStringList &speakers, const QStringList &queue = {})
    {
        FloorState state;
        state.speakers = speakers;
        state.queue = queue;
        room.floor()->applyFloorState(state);
    }

    QQuickItem *find(const QString &text) const { return findIn(view.contentItem(), text); }

    // Counts invisible items too, unlike find(), so it tells which items exist and not which are
    // seen.
    QList<QQuickItem *> views(const QString &name) const
    {
        QList<QQuickItem *> found;
        collect(name, view.contentItem(), found);
        return found;
    }

    void click(const QString &text)
    {
        // Waits until the text is there, since menus and rows appear some time after what causes
        // them.
        QTRY_VERIFY2(find(text), qPrintable(text));
        QTest::qWait(300); // until dialogs have come to rest
        // Looked up again, because the item found before the pause may have moved or been
        // replaced.
        const QQuickItem *item = find(text);
        QTest::mouseClick(&view, Qt::LeftButton, {},
                          item->mapToScene({item->width() / 2, item->height() / 2}).toPoint());
    }

    void save(const QString &name)
    {
        // Without a folder it returns before the pause and costs no time. Otherwise the name has
        // the row of the test data in it, as in "people-list-arabic-dark.png", so it has to be
        // called from a test with data.
        const QString pictureFolder = qEnvironmentVariable("TAVU_PICTURES");
        if (pictureFolder.isEmpty())
            return;
        QTest::qWait(400);
        view.grabWindow().save(pictureFolder + "/people-" + name + u'-' + QTest::currentDataTag() + ".png");
    }

    Theme theme{settings};
    Dialogs dialogs{nullptr};
    const Ui ui{clock, texts, dialogs, notices, openers, navigator, changes}; // real dialogs, in place of the world's
    QTemporaryDir folder;
    Pictures pictures{http, clock, folder.path()};
    OwnStatus status{ui, room};
    Browser browser;
    ChatPrivacy privacy{preferences, ignored};
    const ChatNeeds needs{ui, settings, sounds, privacy, api, session};
    Chat chat{needs, room};
    ExternalLinks links{browser};
    MessageActions messages{needs, room, chat, links, addresses};
    Clipboard clipboard{ui};
    Warnings warnings{ui, api, room};
    Admin admin{ui, api, room, warnings};
    PeopleMenus menus{ui, room, chat, messages, admin};
    QQuickView view;

private:
    static void collect(const QString &name, QQuickItem *item, QList<QQuickItem *> &found)
    {
        // A type written in QML has a class name like ParticipantTile_QMLTYPE_12, with a number
        // that can change, so the part before the first underscore is compared. Names from C++
        // such as QQuickListView have no underscore and stay whole.
        if (QString::fromLatin1(item->metaObject()->className()).section(u'_', 0, 0) == name)
            found << item;
        for (QQuickItem *child : item->childItems())
            collect(name, child, found);
    }

    // The last match wins, and an inner item beats the one around it. Later siblings are drawn
    // above earlier ones, so an entry of an open menu is found before a row beneath it that has
    // the same text. An invisible item hides all its children as well. The text must not be empty,
    // because an item without a "text" property would match it.
    static QQuickItem *findIn(QQuickItem *item, const QString &text)
    {
        if (!item->isVisible())
            return nullptr;
        QQuickItem *found = item->property("text").toString() == text ? item : nullptr;
        for (QQuickItem *child : item->childItems()) {
            if (QQuickItem *inner = findIn(child, text))
                found = inner;
        }
        return found;
    }
};

} // namespace

class PeopleTest : public QObject
{
    Q_OBJECT

private:
    // The menu that opens for somebody. A feature offers gifts and profiles, but not for guests.
    static QStringList menuOf(ChatWorld &chat, const QString &identity)
    {
        const auto hasAccount = [](const QVariantMap &who) { return who["identity"] != guest; };
        chat.openers.offer("send_gift", {.text = "gifts.send", .isOpen = hasAccount}, {});
        chat.openers.offer("profile", {.isOpen = hasAccount}, {});
        RoomWorld &world = chat.world;
        Browser browser;
        ExternalLinks links(browser);
        MessageActions messages(chat.needs, world.room, chat.chat, links, world.addresses);
        Warnings warnings(world.ui, world.api, world.room);
        const Admin admin(world.ui, world.api, world.room, warnings);
        PeopleMenus menus(world.ui, world.room, chat.chat, messages, admin);
        QQuickItem tile;
        menus.onParticipantTileTap(&tile, *world.room.participants()->find(identity));
        QStringList texts;
        for (const QVariant &section : menus.sections()) {
            for (const QVariant &action : section.toMap()["actions"].toList())
                texts << action.toMap()["label"].toString();
        }
        return texts;
    }

private Q_SLOTS:
    void initTestCase()
    {
        assets::setFolder(places::assets());
        fonts::loadAppFont();
    }

    // Alone on the stage a live microphone is highlighted even in silence; among several speakers,
    // only while its owner is heard. Someone who has paused stays highlighted among others. The
    // signs depend on two flags: open but not live is MicOpen, live but not open is MicStuck.
    void tellsHowAMicrophoneIs_data()
    {
        using Look = ParticipantLook;
        QTest::addColumn<ParticipantView>("who");
        QTest::addColumn<bool>("severalSpeakers");
        QTest::addColumn<int>("sign");
        QTest::addColumn<bool>("isHighlighted");
        QTest::newRow("listens") << ParticipantView{} << false << int(Look::NoMic) << false;
        QTest::newRow("alone") << ParticipantView{.micLive = true, .micOpen = true} << false << int(Look::MicLive)
                               << true;
        QTest::newRow("silent among others")
            << ParticipantView{.micLive = true, .micOpen = true} << true << int(Look::MicLive) << false;
        QTest::newRow("heard among others")
            << ParticipantView{.micLive = true, .micOpen = true, .isActiveSpeaker = true} << true << int(Look::MicLive)
            << true;
        QTest::newRow("paused") << ParticipantView{.micOpen = true, .broadcastMuted = true} << true
                                << int(Look::MicPaused) << true;
        QTest::newRow("off the stage") << ParticipantView{.micOpen = true} << false << int(Look::MicOpen) << false;
        QTest::newRow("stuck") << ParticipantView{.micLive = true} << false << int(Look::MicStuck) << true;
        QTest::newRow("changes its sound")
            << ParticipantView{.micLive = true, .micOpen = true, .isInAudioTransition = true} << false
            << int(Look::MicInTransition) << false;
    }
    void tellsHowAMicrophoneIs()
    {
        QFETCH(ParticipantView, who);
        QFETCH(bool, severalSpeakers);
        // Compared as int, the type of the column; QFETCH and QTEST need exactly the type that
        // addColumn() was given.
        QTEST(int(ParticipantLook::micSign(who)), "sign");
        QTEST(ParticipantLook::isHighlighted(who, severalSpeakers), "isHighlighted");
    }

    void offersWhatOneCanDoAboutOneself_data()
    {
        QTest::addColumn<QString>("place");
        QTest::addColumn<QStringList>("offered");
        QTest::newRow("listens") << "" << QStringList{"view_profile"};
        QTest::newRow("waits") << "queue" << QStringList{"view_profile"};
        QTest::newRow("speaks") << "stage" << QStringList{"view_profile", "leave_mic", "pause_mic"};
        QTest::newRow("pauses") << "paused" << QStringList{"view_profile", "leave_mic", "resume_broadcast"};
    }
    // Waiting in the queue adds nothing to the menu of a listener. Pausing needs a microphone that
    // is on, so the order is fixed: ask for the stage, apply the state, then pause.
    void offersWhatOneCanDoAboutOneself()
    {
        QFETCH(QString, place);
        ChatWorld chat;
        const QString self = chat.world.self.identity;
        FloorState state;
        if (place == "stage" || place == "paused")
            state.speakers << self;
        if (place == "queue")
            state.queue << self;
        if (!state.speakers.isEmpty()) { // his microphone opens only when he has asked for the stage
            // The service has to name him as a speaker in its reply before he asks, or he wouldn't
            // get the stage.
            chat.world.replies["floor"] = {{"speakers", QJsonArray{self}}, {"queue", QJsonArray()}};
            chat.world.room.floor()->requestOrToggleFloor();
        }
        chat.world.room.floor()->applyFloorState(state);
        if (place == "paused")
            chat.world.room.floor()->togglePauseMic();
        const QStringList shown = menuOf(chat, self);
        QFETCH(QStringList, offered);
        for (QString &key : offered)
            key = chat.world.texts.text("participants.local." + key);
        QCOMPARE(shown, offered);
    }

    // A guest gets neither gift nor profile, because both offers refuse him through isOpen, while
    // the warning stays. Later Ali is ignored and the user's private messages are muted: "Private
    // chat" goes and "Ignore" turns into its opposite, but a mention is still possible.
    void offersWhatOneCanDoWithOthers()
    {
        ChatWorld chat;
        const QString warn = chat.world.texts.text("participants.quick.warning");
        QCOMPARE(menuOf(chat, ali), QStringList({"Private chat", "Mention", "Ignore", warn, "Send a gift", "Profile"}));
        QCOMPARE(menuOf(chat, guest), QStringList({"Private chat", "Mention", "Ignore", warn}));
        chat.ignored.changeIgnoredUser(ali, true);
        chat.world.media().receive(
            {{"type", "floor_control"}, {"action", "MUTE_PRIVATE"}, {"target", chat.world.self.identity}}, {}, staff);
        QCOMPARE(menuOf(chat, ali), QStringList({"Mention", "Stop ignoring", warn, "Send a gift", "Profile"}));
    }

    void opensModerationFromTheChat_data()
    {
        QTest::addColumn<QJsonObject>("grant");
        QTest::addColumn<bool>("isOpen");
        const auto adminWho = [](Permission may) {
            return QJsonObject{{"tp", roles::admin}, {"member_permissions", int(may)}};
        };
        QTest::newRow("member") << QJsonObject{{"tp", roles::member}} << false;
        QTest::newRow("admin") << QJsonObject{{"tp", roles::admin}} << true;
        QTest::newRow("may look") << adminWho(Permission::CanViewUserInfo) << true;
        QTest::newRow("may send out") << adminWho(Permission::CanKick) << true;
        QTest::newRow("may mute") << adminWho(Permission::CanMute) << true;
        QTest::newRow("may clear the chat") << adminWho(Permission::CanClearChat) << false;
    }
    // An admin without listed permissions may open the panel. With a list, one permission that
    // concerns a single person is enough; clearing the chat isn't of that kind and doesn't open
    // it.
    void opensModerationFromTheChat()
    {
        QFETCH(QJsonObject, grant);
        Window window;
        // Added key by key, so the rest of the reply, such as the token, stays as it was.
        for (const QString &key : grant.keys())
            window.replies["generate_token"].insert(key, grant[key]);
        const MediaParticipant ali = person("Ali");
        window.enter({ali});
        const auto offers = [&](const QString &who) {
            return window.openers.offers("participant_admin", {{"identity", who}});
        };
        QTEST(offers(ali.identity), "isOpen");
        // Holds in each row: the panel is neither for oneself nor for somebody who isn't in the
        // room.
        QVERIFY(!offers(window.self.identity) && !offers("who has left"));
    }

    // Opening somebody's menu doesn't wait for the service, which tells later what the user may do to him.
    void menuOpensBeforeTheRightsAreKnown()
    {
        Window window;
        window.replies["generate_token"]["tp"] = roles::admin;
        window.replies["get_admin_permissions"] = {{"success", true},
                                                   {"permissions", QJsonObject{{"can_mute_mic", true}}}};
        QVariantMap opened;
        window.openers.offer("profile", [&](const QVariantMap &values) { opened = values; });
        const MediaParticipant ali = person("Ali");
        // He enters before the answers are held back, since entering needs some itself.
        window.enter({ali});
        // The copy in http.arrival shares its state with this one, so late.set() releases the
        // answers held there.
        const Eventual<> late;
        window.http.arrival = late;

        QSignalSpy mentioned(&window.messages, &MessageActions::mentioned);
        window.click("Ali");
        window.click(window.texts.text("participants.quick.mention"));
        QTRY_COMPARE(mentioned.size(), 1);
        window.click("Ali");
        window.click(window.texts.text("participants.quick.profile"));
        QTRY_COMPARE(opened["identity"], ali.identity);

        window.click("Ali");
        // Waits for an entry of the menu first. While the menu is still closed, the missing
        // section below would prove nothing.
        QTRY_VERIFY(window.find(window.texts.text("participants.quick.mention")));
        QVERIFY(!window.find(window.texts.text("participants.admin.section_mute")));
        late.set();
        QTRY_VERIFY(window.find(window.texts.text("participants.admin.section_mute")));
    }

    // Nobody's program obeys an equal, so nothing comes for which the panel would have to keep room.
    void opensBesideTheRowOfAnEqual()
    {
        Window window;
        window.replies["generate_token"]["tp"] = roles::admin;
        QList<MediaParticipant> people;
        for (int i = 0; i < 6; ++i)
            people << person(QString::number(i), {{"tp", roles::admin}});
        window.enter(people);
        // The answer about his rights never comes, so the place of the menu has to be right
        // without it.
        window.http.arrival = Eventual<>(); // never
        QTRY_VERIFY(window.find("5"));
        const QQuickItem *row = window.find("5");
        const double top = row->mapToScene({}).y();
        // The row must lie in the lower half of the 720 pixels, where the menu goes above it. Its
        // last entry then has to end less than 100 pixels over the row; space kept for a
        // moderation section would push it higher.
        QVERIFY(top > 360);
        window.click("5");
        const QString last = window.texts.text("participants.quick.ignore");
        QTRY_VERIFY(window.find(last));
        const QQuickItem *entry = window.find(last);
        QVERIFY(top - entry->mapToScene({0, entry->height()}).y() < 100);
    }

    void looksRight_data()
    {
        QTest::addColumn<QString>("locale");
        QTest::addColumn<bool>("dark");
        QTest::newRow("arabic") << "ar" << false;
        QTest::newRow("arabic-dark") << "ar" << true;
        QTest::newRow("english") << "en" << false;
        QTest::newRow("english-dark") << "en" << true;
    }
    // Without a picture folder it still checks that the list, both menus and the status dialog
    // open in each language and colour scheme. The first picture is taken before anybody is in the
    // room.
    void looksRight()
    {
        QFETCH(QString, locale);
        QFETCH(bool, dark);
        Window window(locale, dark);
        window.save("empty");
        for (const char *door :
             {"profile", "profile_editor", "gift_showcase", "send_gift", "member_showcase", "member_camera"})
            window.openers.offer(door, {.icon = "account-circle", .color = 0x1565C0, .text = "gifts.send"}, {});
        window.replies["generate_token"]["registration_type"] = "R";
        window.replies["generate_token"]["is_registered"] = true;
        const QList<MediaParticipant> people = allKinds();
        ScriptedMediaRoom &media = window.enter(people);
        // Three are on the stage, among them the user himself, and one waits. Only the second is
        // heard, so the pictures show a silent and a speaking row side by side.
        window.stage({people[0].identity, people[1].identity, window.self.identity}, {people[2].identity});
        media.setSpeakers({people[1].identity});
        // For the first six people, by index. The last status is one that this program doesn't
        // know, as a different program might send it. The people at 1, 3 and 5 also get an avatar,
        // and the one at 4 is muted.
        const QStringList statuses{"", "", "busy", "in_car", "sleeping", "from another program"};
        for (int i = 0; i < statuses.size(); ++i) {
            media.receive({{"type", "floor"},
                           {"action", "profile"},
                           {"from", people[i].identity},
                           {"tp", roles::visitor},
                           {"avatar", i % 2 ? "a7" : ""},
                           {"status", statuses[i]},
                           {"is_muted", i == 4}},
                          "floor", people[i].identity);
        }
        QTRY_VERIFY(window.find("ليلى"));
        window.save("list");

        // This is the user's own row, whose menu differs from that of others. Escape closes it, so
        // that the next click reaches the list.
        window.click("Layla");
        QTRY_VERIFY(window.find(window.texts.text("participants.local.view_profile")));
        window.save("menu");
        QTest::keyClick(&window.view, Qt::Key_Escape);
        window.click("عمر الشامي");
        QTRY_VERIFY(window.find(window.texts.text("participants.quick.private_chat")));
        window.save("member-menu");
        QTest::keyClick(&window.view, Qt::Key_Escape);
        window.status.showStatusDialog();
        QTRY_VERIFY(window.find(window.texts.text("room.status.busy")));
        window.save("status");
    }

    // "Ali" is read as "All" when the dot of a small bold "i" melts into its stem.
    void keepsDotsApartFromTheirStems_data()
    {
        QTest::addColumn<int>("size");
        for (const int size : {11, 12, 13, 14})
            QTest::addRow("%d pixels", size) << size;
    }
    // Draws a bold "i" in black on white and looks at it row by row. The letter is fine if its
    // dark rows form two groups, the dot and the stem, with a gap between them.
    void keepsDotsApartFromTheirStems()
    {
        QFETCH(int, size);
        const Window window;
        QQmlComponent component(window.view.engine());
        component.setData("import Tavu.Ui; AppText { text: 'i'; color: 'black'; font.weight: 700 }", {});
        const std::unique_ptr<QObject> letter(component.createWithInitialProperties({{"font.pixelSize", size}}));
        QVERIFY2(letter, qPrintable(component.errorString()));
        QQuickWindow paper;
        // This sets the visual parent and no owner: the letter still belongs to the unique_ptr.
        // The window is declared later, so it goes first.
        qobject_cast<QQuickItem *>(letter.get())->setParentItem(paper.contentItem());
        paper.resize(40, 40);
        paper.show();
        const QImage picture = paper.grabWindow();
        QString rows;
        for (int y = 0; y < 2 * size; ++y) {
            int darkest = 255;
            for (int x = 0; x < size; ++x)
                darkest = std::min(darkest, qGray(picture.pixel(x, y)));
            // A row counts as dark if its darkest pixel is below 96 of 255, so a faint blur
            // between dot and stem is still a gap. simplified() trims the ends and shrinks gaps to
            // one space: "  ## #####  " becomes "## #####", with one space. If the dot has melted
            // into the stem, there is none.
            rows += darkest < 96 ? u'#' : u' ';
        }
        QCOMPARE(rows.simplified().count(u' '), 1);
    }

    void hidesWhoIsIgnored()
    {
        Window window;
        const MediaParticipant ali = person("Ali");
        window.enter({ali});
        window.click("Ali");
        window.click(window.texts.text("participants.quick.ignore"));
        QTRY_COMPARE(window.views("IgnoredUserPlaceholder").size(), 1);
        window.ignored.changeIgnoredUser(ali.identity, false);
        // Checked without waiting, as the row has to come back as soon as the user is no longer
        // ignored.
        QCOMPARE(window.views("IgnoredUserPlaceholder").size(), 0);
    }

    // With the user there are 201 people, but rows may exist only for those in view and a little
    // beyond, at most 27. If each person had a row, a full hall would make the list slow.
    void keepsFewRowsAlive()
    {
        Window window;
        QList<MediaParticipant> people;
        for (int i = 0; i < 200; ++i)
            people << person(QString::number(i));
        window.enter(people);
        QTRY_VERIFY(window.views("ParticipantTile").size() >= 9); // as many as fit into the window
        QVERIFY(window.views("ParticipantTile").size() <= 3 * 9);
    }

    // Whoever speaks stands at the top, so "29" is in view although he joined last. When he leaves
    // the stage his row goes back down, and the list has to stay at its beginning instead of
    // scrolling along with him.
    void doesNotFollowTheSpeakerWhoLeavesTheStage()
    {
        Window window;
        QList<MediaParticipant> people;
        for (int i = 0; i < 30; ++i)
            people << person(QString::number(i));
        window.enter(people);
        window.stage({people.last().identity});
        // Setting the same source again builds the list anew, this time with a speaker already
        // there.
        window.view.setSource(window.view.source()); // as if the user opened the list while somebody speaks
        QTRY_VERIFY(window.find("29"));
        window.stage({});
        QTRY_VERIFY(!window.find("29"));
        QVERIFY(window.views("QQuickListView").value(0)->property("atYBeginning").toBool());
    }

    // Somebody arrives after the list is filled but before it is first drawn, and the list must
    // still begin at its top, with the user's own row in sight. The second round repeats this with
    // a list that was loaded while the room was full.
    void beginsWithTheFirst()
    {
        Window window;
        QList<MediaParticipant> people;
        for (int i = 0; i < 30; ++i)
            people << person(QString::number(i));
        window.enter(people);
        for (const char *next : {"30", "31"}) {
            window.media().addParticipant(person(next)); // before anything is drawn
            QTRY_VERIFY(window.find("Layla"));
            QVERIFY(window.views("QQuickListView").value(0)->property("atYBeginning").toBool());
            window.view.setSource(window.view.source());
        }
    }

    void opensWhatWasChosen()
    {
        Window window;
        window.replies["generate_token"]["registration_type"] = "P";
        // Makes him a registered user, whose profile can be opened from his own row.
        window.replies["generate_token"]["is_registered"] = true;
        QVariantMap opened;
        window.openers.offer("profile", [&](const QVariantMap &values) { opened = values; });
        window.enter();
        window.click("Layla");
        window.click(window.texts.text("participants.local.view_profile"));
        QTRY_COMPARE(opened["identity"], window.self.identity);
    }

    // Covers both ways: a status chosen in the dialog goes out in a "floor" message, and one that
    // comes in changes the sender's entry at once. An empty status removes the earlier one and
    // isn't taken for a missing value.
    void tellsTheOthersOfAStatus()
    {
        Window window;
        const MediaParticipant ali = person("Ali");
        ScriptedMediaRoom &media = window.enter({ali});
        window.status.showStatusDialog();
        window.click(window.texts.text("room.status.busy"));
        QTRY_COMPARE(window.sent("floor").last()["status"], "busy");
        QCOMPARE(window.notices.text(), "Your status is now: Busy");

        // Looks Ali up for each check instead of keeping the result of find(), as a message may
        // change or replace his entry.
        const auto statusOfAli = [&] { return window.room.participants()->find(ali.identity)->status; };
        const auto tell = [&](const QString &status) {
            media.receive({{"type", "floor"}, {"action", "profile"}, {"from", ali.identity}, {"status", status}},
                          "floor", ali.identity);
        };
        tell("away");
        QCOMPARE(statusOfAli(), "away");
        tell("");
        QCOMPARE(statusOfAli(), "");
    }
};

// Windows are shown here, so this needs an application with a display connection, unlike tests
// that start with QTEST_GUILESS_MAIN.
QTEST_MAIN(PeopleTest)
#include "test_people.moc"
