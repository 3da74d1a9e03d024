// What staff change of the room itself in the control panel: how it is set, its look and picture, its songs.
#include "PanelWorld.h"
#include "admin/RoomInfo.h"
#include "admin/RoomLooks.h"
#include "admin/RoomSettingsForm.h"
#include "admin/RoomSongList.h"
#include "base/Assets.h"
#include "support/Places.h"

#include <QImage>
#include <QTemporaryDir>
#include <QTest>

using namespace std::chrono_literals;

// Tests what staff do to the room in the control panel by driving the real settings form and song
// list against a scripted service. RoomPanelWorld keeps one set of settings in two places, the
// panel's own records and the service's replies by call name, and a test changes them together or
// apart to make the two disagree. A test sets the replies first, then acts on the page that the
// panel has open, and last compares the calls and room messages that were sent, the notices and
// the state of the page. Where an answer has to come late, http.arrival is an Eventual during the
// action and is set afterwards.
struct RoomPanelWorld : PanelWorld {
    explicit RoomPanelWorld(const QByteArray &settings = "{}", int role = roles::root)
        : PanelWorld(grantOf(role), {{"settings", complete(settings)}})
    {
        replies["get_room_settings"] = {{"success", true}, {"settings", complete(settings)}};
        replies["get_room_songs"] = {
            {"success", true}, {"songs", songsNamed({"A", "B", "C"})}, {"music_enabled", true}};
    }

    // Adds everything that a save has to contain.
    static QJsonObject complete(const QByteArray &settings)
    {
        // Starts from the program's defaults in the form of a save and lays the given values over
        // them, so {"camera_mode": 2} gives every other field its default. The description is left
        // out unless a test gives it.
        QJsonObject all = savedValues(RoomSettings());
        all.remove("description");
        const QJsonObject given = json(settings);
        for (const QString &key : given.keys())
            all.insert(key, given[key]);
        return all;
    }

    // Another staff member has saved these settings, in this panel or elsewhere.
    void setOnService(const QByteArray &settings)
    {
        // Both places are replaced as a whole, so a key that isn't given falls back to its
        // default: "{}" after {"room_locked": true} opens the room again.
        replies["get_room_settings"]["settings"] = complete(settings);
        show({{"settings", complete(settings)}});
    }

    // The id is the title in lower case, so the list "B,C,A" is expected as the ids b, c, a in a
    // request.
    static QJsonArray songsNamed(const QStringList &titles)
    {
        QJsonArray songs;
        for (const QString &title : titles)
            songs << QJsonObject{{"id", title.toLower()}, {"title", title}};
        return songs;
    }

    // The reference is to the panel's present content. Take a new one after another page or
    // another panel has been opened.
    RoomSettingsForm &openSettings()
    {
        panel->open("settings");
        return *qobject_cast<RoomSettingsForm *>(panel->content());
    }

    RoomSongList &openSongs()
    {
        panel->open("songs");
        return *qobject_cast<RoomSongList *>(panel->content());
    }

    // Replaces the whole reply, so settings or songs that it held are gone and a later success has
    // to be set in full. "No way" is the text that the tests then look for in the notice.
    void refuse(const QString &call)
    {
        replies[call] = {{"success", false}, {"error", "refused"}, {"message", "No way"}};
    }

    // The first upload to that call, with its parts as they were sent.
    QByteArray uploaded(const QString &call) const
    {
        // Compares only the end of the path, so what the address has before the call's name
        // doesn't matter. Without such a request the result is empty, which the tests take as
        // "nothing was uploaded".
        for (const HttpRequest &request : http.requests) {
            if (request.address.path().endsWith(call))
                return request.body;
        }
        return {};
    }
};

// The class has no fields. A test that needs a panel builds a world of its own, so nothing in this
// class carries over from one test to the next.
class RoomPanelTest : public QObject
{
    Q_OBJECT

    // The answers of the service arrive when the returned one does.
    static Eventual<> saveAndClose(RoomPanelWorld &world, RoomSettingsForm &form)
    {
        // The requests that the save makes have to see the Eventual, so it is set before save()
        // and taken out right after. The returned copy shares its state with the one in http,
        // which is why set() on it lets the answers in.
        const Eventual<> late;
        world.http.arrival = late;
        form.save();
        world.http.arrival.reset();
        // The pointer is cleared before the panel is destroyed, so the world never holds a
        // dangling one. The form was this panel's content and must not be used by the caller
        // afterwards.
        delete std::exchange(world.panel, nullptr);
        return late;
    }

private Q_SLOTS:
    // Qt Test runs this once before all the other tests.
    void initTestCase() { assets::setFolder(places::assets()); }

    void readsSettings_data()
    {
        QTest::addColumn<QByteArray>("settings");
        // The talk time of visitors, the camera mode, the look and the lock; empty when the settings can't be read
        QTest::addColumn<QString>("read");
        const auto row = [](const QByteArray &settings, const QString &read) {
            QTest::newRow(settings.constData()) << settings << read;
        };
        row("{}", "60 0 1 open");
        // Numbers may come as text and the lock as 1: "45" is read as 45 and "19" as 19.
        row(R"({"talk_time_visitor": "45", "camera_mode": 3, "chat_template": "19", "room_locked": 1})",
            "45 3 19 locked");
        // Look 0 becomes look 1, the text "0" means open, and an empty array in place of the
        // look's data doesn't make the settings unreadable.
        row(R"({"chat_template": 0, "room_locked": "0", "is_premium": "1", "chat_template_data": []})", "60 0 1 open");
        row(R"({"talk_time_visitor": "long"})", "");
        // A fraction is no failure, unlike a word: this reads as 60.
        row(R"({"talk_time_visitor": 60.5})", "60 0 1 open");
        row(R"({"chat_template": "x"})", "");
        row(R"({"room_locked": "perhaps"})", "");
        row(R"({"welcome_message": 5})", "");
    }
    void readsSettings()
    {
        QFETCH(QByteArray, settings);
        // Stays empty if the reading throws, as it is assigned only after all the settings have
        // been read. Another exception than FailureError isn't caught and would end the test run.
        QString read;
        try {
            const RoomSettings room = readRoomSettings(json(settings));
            read = QString("%1 %2 %3 %4")
                       .arg(room.talkTimeVisitor)
                       .arg(room.cameraMode)
                       .arg(room.chatTemplate)
                       .arg(room.roomLocked ? "locked" : "open");
        } catch (const FailureError &) {
        }
        QTEST(read, "read");
    }

    void countsDays_data()
    {
        QTest::addColumn<int>("place"); // the card's place in the list
        QTest::addColumn<double>("days"); // from now
        QTest::addColumn<QString>("badge");
        QTest::addColumn<QColor>("color");
        // QColor made from a plain RGB number ignores the alpha bits, so these are opaque although
        // the numbers have none.
        const QColor red = 0xF44336, orange = 0xFF9800, green = 0x4CAF50;
        // A hundredth of a day is about 14 minutes. Against it, 0.99 of a day ago must already be
        // "Yesterday", so cutting the difference down to whole days would be wrong.
        QTest::newRow("opened today") << 3 << -0.01 << "Today" << green;
        QTest::newRow("opened long ago") << 3 << -40.0 << "40 days ago" << green;
        QTest::newRow("opened yesterday, not a whole day ago") << 3 << -0.99 << "Yesterday" << green;
        QTest::newRow("opened by a clock that goes ahead") << 3 << 3.5 << "Today" << green;
        QTest::newRow("over for minutes") << 4 << -0.01 << "Ends today" << red;
        // An end that passed minutes ago still counts as today, one that passed a day and a half
        // ago doesn't. Ahead, 0.99 of a day has to give "1 day left" and not 0.
        QTest::newRow("over for days") << 4 << -1.5 << "Expired" << red;
        QTest::newRow("tomorrow, in less than a day") << 4 << 0.99 << "1 day left" << red;
        QTest::newRow("soon") << 4 << 2.0 << "2 days left" << red;
        QTest::newRow("this month") << 4 << 20.0 << "20 days left" << orange;
    }
    void countsDays()
    {
        QFETCH(int, place);
        QFETCH(double, days);
        RoomPanelWorld world;
        // Qt::ISODate drops the milliseconds, so the date can lie up to a second before the moment
        // meant, and "2.0 days" can be slightly less than two. The same date serves as opening and
        // end; the place picks the card that is looked at.
        const QString date = QDateTime::fromMSecsSinceEpoch(world.clock.msSinceEpoch() + qint64(days * 86'400'000))
                                 .toString(Qt::ISODate);
        world.show({{"settings", QJsonObject{{"created_at", date}, {"expires_at", date}}}});
        world.panel->reload();
        world.panel->open("info");
        const QVariantMap fact = qobject_cast<RoomInfo *>(world.panel->content())->facts()[place].toMap();
        QCOMPARE(fact["value"], date);
        QTEST(fact["badge"].toString(), "badge");
        QTEST(fact["badgeColor"].value<QColor>(), "color");
    }

    // Values that the program can't show must be saved as they were.
    void savesWhatItLoaded()
    {
        // Talk times of 700 and 5 lie outside the 10 to 600 that the form accepts when typed, and
        // the welcome text has a line end of two characters. None of this may be corrected or
        // block the save while it is untouched.
        const QJsonObject settings = json(
            R"({"shared_talk_enabled": false, "voice_message_mode": 2, "camera_mode": 3, "room_locked": true,
                "lock_message": "Later", "private_chat_members_only": true, "welcome_message": "Hi\r\nthere",
                "talk_time_visitor": 700, "talk_time_member": 5, "talk_time_admin": 300, "chat_template": 19})");
        RoomPanelWorld world(encodeJson(settings));
        world.replies["get_chat_template"] = {{"success", true}, {"chat_template", 19}};
        world.openSettings().save();
        // take() removes each key and returns its value, so the loop checks that both are there
        // and not empty. The rest must equal the settings exactly, so a field that is newly saved
        // has to be added to the list above.
        QJsonObject sent = world.asked("update_room_settings");
        for (const char *key : {"session_token", "room_number"})
            QVERIFY(sent.take(QLatin1String(key)).toVariant().toBool());
        QCOMPARE(sent, settings);
        // The room was locked before and still is, so there are no new rules to tell.
        QVERIFY(world.sent("rules_change").isEmpty());
        QCOMPARE(world.notices.text(), world.texts.text("admin.settings_saved_success"));
    }

    // Root without premium may send neither the login switch nor the description; a master in a
    // premium room sends both. An empty description is a real value that replaces "Old", while a
    // missing key reads as Undefined.
    void sendsOnlyWhatOneMaySet()
    {
        for (const auto &[role, isPremium] : {std::pair(roles::root, false), std::pair(roles::master, true)}) {
            RoomPanelWorld world(R"({"description": "", "switch_login_enabled": true})", role);
            world.room.setRoomDetails(isPremium, "Old");
            world.openSettings().save();
            const QJsonObject sent = world.asked("update_room_settings");
            QCOMPARE(sent.contains("switch_login_enabled"), role == roles::master);
            QCOMPARE(sent["description"], isPremium ? QJsonValue("") : QJsonValue(QJsonValue::Undefined));
            QCOMPARE(world.room.roomDescription(), isPremium ? "" : "Old");
        }
    }

    // Two of the staff have the form open. Each saves his own changes only.
    void keepsWhatOthersHaveSaved_data()
    {
        QTest::addColumn<std::optional<bool>>("wantsHisOwn"); // where both have changed the same
        // No value means that the two don't collide, so no question is expected. A value is the
        // answer given to the question.
        QTest::newRow("each changes something else") << std::optional<bool>();
        QTest::newRow("both the same, and his own counts") << std::optional(true);
        QTest::newRow("both the same, and the other's counts") << std::optional(false);
    }
    void keepsWhatOthersHaveSaved()
    {
        QFETCH(std::optional<bool>, wantsHisOwn);
        RoomPanelWorld world(R"({"welcome_message": "Hi"})");
        RoomSettingsForm &form = world.openSettings();
        const auto settings = [&] { return form.property("settings").value<RoomSettings>(); };
        // This asks whether there is a value, not whether it is true. With one, the welcome text
        // was "Hi", is "Theirs" on the service and becomes "Mine" in the form, which is a
        // conflict; without one the service still has "Hi".
        world.setOnService(wantsHisOwn
                               ? R"({"room_locked": true, "lock_message": "Later", "welcome_message": "Theirs"})"
                               : R"({"room_locked": true, "lock_message": "Later", "welcome_message": "Hi"})");
        RoomSettings wanted = settings();
        wanted.welcomeMessage = "Mine";
        wanted.cameraMode = 2;
        form.setProperty("settings", QVariant::fromValue(wanted));
        form.save();
        if (wantsHisOwn) {
            // While he thinks about it, the other one saves more.
            world.setOnService(R"({"room_locked": true, "lock_message": "Tomorrow", "welcome_message": "Theirs"})");
            // The question is still open when the other one saves again. "Tomorrow" in the request
            // below shows that the service's settings are fetched once more after the answer, not
            // taken from before the question.
            world.dialogs.answer("ConfirmDialog", *wantsHisOwn);
        }
        const QJsonObject sent = world.asked("update_room_settings");
        QCOMPARE(sent["room_locked"], true);
        QCOMPARE(sent["lock_message"], wantsHisOwn ? "Tomorrow" : "Later");
        QCOMPARE(sent["camera_mode"], 2);
        QCOMPARE(world.sent("rules_change").size(), 1); // it binds also who is inside
        // Without a conflict his own text counts, hence value_or(true). The camera mode was
        // changed by him alone, so it is sent whatever he answers.
        QCOMPARE(sent["welcome_message"], wantsHisOwn.value_or(true) ? "Mine" : "Theirs");
        QCOMPARE(world.dialogs.shown.count("ConfirmDialog"), wantsHisOwn ? 1 : 0);
        if (wantsHisOwn)
            QVERIFY(
                world.dialogs.latest["text"].toString().contains(world.texts.text("admin.settings_welcome_message")));
        QVERIFY(settings().roomLocked); // he sees what the other one has saved
        QCOMPARE(settings().welcomeMessage, sent["welcome_message"].toString());
    }

    // A locked room doesn't tell its members the new rules when they ask.
    void tellsOfTheRulesWhenTheRoomOpens()
    {
        RoomPanelWorld world(R"({"room_locked": true})");
        RoomSettingsForm &form = world.openSettings();
        // The room starts locked, so the first pass opens it and the second locks it. The messages
        // add up over both, so a count of 1 each time means that opening tells the rules and
        // locking adds no message.
        for (const bool isLocked : {false, true}) {
            RoomSettings wanted = form.property("settings").value<RoomSettings>();
            wanted.roomLocked = isLocked;
            form.setProperty("settings", QVariant::fromValue(wanted));
            form.save();
            // Sets the service to what was just saved, so that the second pass starts from an open
            // room.
            world.setOnService(isLocked ? R"({"room_locked": true})" : "{}");
            QCOMPARE(world.sent("rules_change").size(), 1);
        }
    }

    void savesNothingWhenTheQuestionIsClosed()
    {
        RoomPanelWorld world(R"({"welcome_message": "Hi"})");
        RoomSettingsForm &form = world.openSettings();
        world.setOnService(R"({"welcome_message": "Theirs"})");
        RoomSettings wanted = form.property("settings").value<RoomSettings>();
        wanted.welcomeMessage = "Mine";
        form.setProperty("settings", QVariant::fromValue(wanted));
        // An empty answer stands for closing the question without a choice. It has to be there
        // before save(), which brings the question up.
        world.dialogs.answers["ConfirmDialog"] = {std::nullopt};
        form.save();
        QVERIFY(world.asked("update_room_settings").isEmpty() && !world.notices.isVisible());
        // What he typed stays in the form as an unsaved change, so he can save again.
        QVERIFY(form.hasChanged());
        QCOMPARE(form.property("settings").value<RoomSettings>().welcomeMessage, "Mine");
    }

    // The room is told its new look even if the panel was closed meanwhile, and only once. It is the one that newcomers
    // get, whatever the service tells the staff of it.
    void tellsTheRoomItsLook_data()
    {
        QTest::addColumn<int>("id");
        QTest::addColumn<QJsonValue>("ofNewcomers"); // as the service has it
        QTest::addColumn<RoomTheme>("look");
        const QJsonObject olive{{"id", 19}, {"primary_color", "4D7C0F"}, {"input_bar_color", "ECFCCB"}};
        QTest::newRow("the service's own") << 19 << QJsonValue(olive) << readRoomTheme(olive);
        // The service has no data for this look, so the program's preset with the same number is
        // expected.
        QTest::newRow("the program's own") << 14 << QJsonValue() << roomThemePreset(14);
    }
    void tellsTheRoomItsLook()
    {
        QFETCH(int, id);
        QFETCH(QJsonValue, ofNewcomers);
        QFETCH(RoomTheme, look);
        RoomPanelWorld world;
        // This list lacks the input bar colour that the reply to get_chat_template has. So the
        // expected look comes out only if the form takes the data for newcomers, or the preset,
        // and not what staff are offered here.
        const QJsonObject offered{{"id", id}, {"name", "Olive"}, {"primary_color", "4D7C0F"}};
        world.replies["get_chat_templates"] = {{"success", true}, {"templates", QJsonArray{offered}}};
        world.replies["get_chat_template"] = {
            {"success", true}, {"chat_template", id}, {"chat_template_data", ofNewcomers}};
        RoomSettingsForm &form = world.openSettings();
        RoomSettings settings = form.property("settings").value<RoomSettings>();
        settings.chatTemplate = id;
        form.setProperty("settings", QVariant::fromValue(settings));
        QCOMPARE(form.selectedTemplateName(), "Olive");
        const Eventual<> late;
        world.http.arrival = late;
        form.save();
        world.http.arrival.reset();
        world.setOnService(encodeJson(QJsonObject{{"chat_template", id}}));
        world.panel->open("");
        // The room must not hear of the look before the service has accepted it.
        QVERIFY(world.sent("template_update").isEmpty());
        late.set();
        QCOMPARE(world.sent("template_update").size(), 1);
        // The message is read back with the same reader that a room would need, so the looks are
        // compared as themes and not key by key.
        QCOMPARE(readRoomTheme(world.sent("template_update").first()["template_data"].toObject()), look);
        QCOMPARE(world.room.chatTemplate()->currentRoomTheme(), look);

        // Saving the same look again still sends its number, but must not tell the room a second
        // time.
        world.openSettings().save();
        QCOMPARE(world.asked("update_room_settings")["chat_template"], id);
        QCOMPARE(world.sent("template_update").size(), 1);
    }

    // "Lock the room", "Save", close the panel and leave
    void savesAlsoWhenTheRoomIsLeft()
    {
        RoomPanelWorld world;
        RoomSettingsForm &form = world.openSettings();
        RoomSettings settings = form.property("settings").value<RoomSettings>();
        settings.roomLocked = true;
        form.setProperty("settings", QVariant::fromValue(settings));
        const Eventual<> late = saveAndClose(world, form);
        world.room.leaveRoom();
        // The save first waits for another answer of the service, which is still held back. So the
        // update itself is sent only after the room has been left.
        QVERIFY(world.asked("update_room_settings").isEmpty());
        late.set();
        QCOMPARE(world.asked("update_room_settings")["room_locked"], true);
        // The number has to be that of the room in which he pressed "Save", kept from before he
        // left.
        QCOMPARE(world.asked("update_room_settings")["room_number"], 77);
        QCOMPARE(world.notices.text(), world.texts.text("admin.settings_saved_success"));
    }

    // A panel that is opened anew loads after what the closed one is still saving, and has what couldn't be saved.
    void keepsWhatWasTyped_data()
    {
        QTest::addColumn<bool>("isSaved");
        QTest::newRow("saved") << true;
        QTest::newRow("the service is overloaded") << false;
    }
    void keepsWhatWasTyped()
    {
        QFETCH(bool, isSaved);
        RoomPanelWorld world;
        RoomSettingsForm &form = world.openSettings();
        RoomSettings settings = form.property("settings").value<RoomSettings>();
        settings.welcomeMessage = "Welcome";
        form.setProperty("settings", QVariant::fromValue(settings));
        const Eventual<> late = saveAndClose(world, form);
        world.openers.open("admin_panel");
        // The closed panel left world.panel null, so the new one has to be put there before
        // openSettings() can use it.
        world.panel = world.dialogs.latest["panel"].value<AdminPanel *>();
        RoomSettingsForm &again = world.openSettings();
        // The new form knows of the save that the old one began and doesn't show settings until
        // that is over.
        QVERIFY(!again.isKnown() && again.isSaving());
        if (isSaved)
            world.setOnService(R"({"welcome_message": "Welcome"})");
        else
            world.refuse("update_room_settings");
        late.set();
        QVERIFY(again.isKnown());
        QCOMPARE(again.property("settings").value<RoomSettings>().welcomeMessage, "Welcome");
        // The text is "Welcome" in both cases. Only this tells whether it came from the service or
        // was carried over as a change that is still to be saved.
        QCOMPARE(again.hasChanged(), !isSaved);
    }

    void numbersLooksOnce_data()
    {
        QTest::addColumn<QByteArray>("ids");
        QTest::addColumn<QString>("looks");
        // A usable id is kept, also when it is text: 12 and "7". Null, -2 and "x" are replaced by
        // their place in the list, counted from 1, here 3, 4 and 5.
        QTest::newRow("as they came") << QByteArray(R"([12, "7", null, -2, "x"])") << "12 7 3 4 5";
        // An id that several looks all share can't tell them apart, so they are numbered by place.
        // If at least one differs, as in 5, 5, 7, the ids are believed and the repeated look is
        // dropped.
        QTest::newRow("all the same") << QByteArray("[5, 5, 5]") << "1 2 3";
        QTest::newRow("one twice") << QByteArray("[5, 5, 7]") << "5 7";
        QTest::newRow("a single one") << QByteArray("[4]") << "4";
    }
    void numbersLooksOnce()
    {
        QFETCH(QByteArray, ids);
        QList<QJsonObject> templates;
        const QJsonArray all = decodeJson(ids).toArray();
        for (const auto &id : all)
            templates << QJsonObject{{"id", id}};
        QStringList numbers;
        const QList<RoomTheme> looks = readRoomLooks(templates);
        for (const RoomTheme &look : looks)
            numbers << QString::number(look.id);
        QTEST(numbers.join(u' '), "looks");
    }

    // Places 0, 1 and 2 are visitors, members and admins. Both ends of the range, 10 and 600, are
    // allowed. A wrong entry stays as it was typed, shows an error and holds back the whole save,
    // also the two good values.
    void takesTalkTimesInRange()
    {
        RoomPanelWorld world;
        RoomSettingsForm &form = world.openSettings();
        form.enterTalkTime(0, "30");
        form.enterTalkTime(1, "600");
        for (const char *typed : {"9", "601", "x", ""}) {
            form.enterTalkTime(2, typed);
            form.save();
            QCOMPARE(form.talkTime(2), typed);
            QVERIFY(!form.talkTimeError(2).isEmpty() && form.hasChanged());
        }
        QVERIFY(world.asked("update_room_settings").isEmpty());
        form.enterTalkTime(2, "10");
        form.save();
        const QJsonObject sent = world.asked("update_room_settings");
        QCOMPARE(sent["talk_time_visitor"], 30);
        QCOMPARE(sent["talk_time_member"], 600);
        QCOMPARE(sent["talk_time_admin"], 10);
        QVERIFY(form.talkTimeError(2).isEmpty() && !form.hasChanged());
    }

    // A form must never start with values from before the last save.
    void loadsWhatThePanelDoesNotKnow()
    {
        // The panel's own record can't be read, so the form has to ask the service, whose reply is
        // set to 2 in the next line.
        RoomPanelWorld world(R"({"camera_mode": "?"})");
        world.replies["get_room_settings"]["settings"] = world.complete(R"({"camera_mode": 2})");
        QCOMPARE(world.openSettings().property("settings").value<RoomSettings>().cameraMode, 2);
        world.refuse("get_room_settings");
        // Leaves the page, so that opening it again makes a form that has to load anew.
        world.panel->open("");
        RoomSettingsForm &form = world.openSettings();
        QVERIFY(!form.isKnown());
        QCOMPARE(form.errorText(), world.texts.text("admin.settings_fetch_failed"));
        // The form stays unknown if a talk time is missing, but not if the lock, its message or
        // the camera mode is.
        QJsonObject without = world.complete("{}");
        without.remove("talk_time_admin"); // a guess would be saved with the next change
        world.replies["get_room_settings"] = {{"success", true}, {"settings", without}};
        form.reload();
        QVERIFY(!form.isKnown());
        without = world.complete("{}");
        for (const char *empty : {"room_locked", "lock_message", "camera_mode"}) // the service may leave these out
            without.remove(QLatin1String(empty));
        world.replies["get_room_settings"]["settings"] = without;
        form.reload();
        QVERIFY(form.isKnown());

        world.setOnService(R"({"camera_mode": 1})");
        form.save(); // the panel loads its records anew after a save
        world.panel->open("");
        QCOMPARE(world.openSettings().property("settings").value<RoomSettings>().cameraMode, 1);
    }

    void uploadsAPicture_data()
    {
        // An outcome with a dot is the key of a text, one without is the service's own message,
        // and an empty one means that no notice is checked.
        QTest::addColumn<QString>("file");
        QTest::addColumn<QString>("address"); // that the service tells
        QTest::addColumn<QString>("outcome");
        const char *address = "https://tavu.example/new.png", *done = "admin.settings_image_uploaded";
        QTest::newRow("picture") << "room.png" << address << done;
        QTest::newRow("somewhere") << "room.png" << "" << done;
        QTest::newRow("none") << "text.png" << "" << "";
        QTest::newRow("refused") << "room.png" << "" << "No way";
        QTest::newRow("the connection is lost") << "room.png" << "" << "error.outcome_unknown";
    }
    void uploadsAPicture()
    {
        QFETCH(QString, file);
        QFETCH(QString, address);
        QFETCH(QString, outcome);
        RoomPanelWorld world;
        world.room.setRoomDetails(true, {});
        const QTemporaryDir folder;
        QImage picture(900, 600, QImage::Format_RGB32);
        picture.fill(Qt::red);
        QVERIFY(picture.save(folder.filePath("room.png")));
        // The name ends like a picture but the content is none. So the form has to look into the
        // file, and nothing may be uploaded.
        QFile text(folder.filePath("text.png"));
        QVERIFY(text.open(QFile::WriteOnly) && text.write("no picture"));
        text.close();
        world.files.choice = folder.filePath(file);
        if (outcome == "No way")
            world.refuse("upload_room_image");
        else
            world.replies["upload_room_image"] = {{"success", true}, {"image_url", address}};

        RoomSettingsForm &form = world.openSettings();
        // Set only now, as opening the form must still reach the service.
        world.isServiceAway = outcome == "error.outcome_unknown";
        form.chooseImage();
        QVERIFY(form.isUploading());
        // The world's clock doesn't move by itself, so each try of QTRY_VERIFY advances it by a
        // second. Without that, a wait for the next attempt would never end.
        const auto isOver = [&] {
            world.clock.advance(1s); // the service is asked again
            return !form.isUploading();
        };
        QTRY_VERIFY(isOver());
        QTEST(form.property("settings").value<RoomSettings>().roomImageUrl, "address");
        // Then the room's own picture is shown again.
        const bool isShown = outcome == "admin.settings_image_uploaded" && address.isEmpty();
        QCOMPARE(form.pickedImage().isEmpty(), !isShown);
        QCOMPARE(world.uploaded("upload_room_image").isEmpty(), file == "text.png");
        if (!outcome.isEmpty())
            QCOMPARE(world.notices.text(), outcome.contains('.') ? world.texts.text(outcome) : outcome);
    }

    // The second number is a place in the list before the move, so 3 puts A behind C. Moving 2 to
    // 1 would give B,A,C, but the refusal brings back the order that the service has.
    void ordersSongs()
    {
        RoomPanelWorld world;
        RoomSongList &tab = world.openSongs();
        QCOMPARE(world.lists(), QStringList("A,B,C"));
        tab.moveSong(0, 3);
        QCOMPARE(world.lists(), QStringList("B,C,A"));
        QCOMPARE(world.asked("reorder_room_songs")["song_ids"].toArray(), QJsonArray({"b", "c", "a"}));
        world.replies["get_room_songs"]["songs"] = world.songsNamed({"B", "C", "A"});
        world.refuse("reorder_room_songs");
        tab.moveSong(2, 1);
        QCOMPARE(world.lists(), QStringList("B,C,A"));
        QCOMPARE(world.notices.text(), "No way");
    }

    // The service accepts a new order only if it names exactly the songs that it has.
    void ordersSongsThatOthersHaveChanged()
    {
        RoomPanelWorld world;
        RoomSongList &tab = world.openSongs();
        // Someone has deleted A and added D. The wanted order C,A,B is refused, then loses A and
        // gets D at its end, which gives C,B,D.
        world.replies["get_room_songs"]["songs"] = world.songsNamed({"D", "B", "C"});
        // The old handler is copied into the new one before it is replaced. With a reference to it
        // the new handler would call itself without end.
        world.http.answer = [&, answer = world.http.answer](const HttpRequest &request) {
            QStringList asked;
            for (const auto &id : decodeJson(request.body)["song_ids"].toArray())
                asked << id.toString();
            // Sorted, so that only the set of ids counts and not their order.
            asked.sort();
            if (request.address.path().endsWith("reorder_room_songs") && asked != QStringList{"b", "c", "d"})
                return ScriptedHttp::json({{"success", false}, {"error", "songs_changed"}}, 403);
            return answer(request);
        };
        tab.moveSong(2, 0);
        QCOMPARE(world.lists(), QStringList("C,B,D"));
        QVERIFY(!world.notices.isVisible());
    }

    void switchesMusic()
    {
        RoomPanelWorld world;
        RoomSongList &tab = world.openSongs();
        QVERIFY(tab.isMusicEnabled());
        tab.enableMusic(false);
        QVERIFY(!tab.isMusicEnabled());
        QCOMPARE(world.room.floor()->bgMusicEnabled(), std::optional(false)); // the room shows it at once
        // After the refusal the tab and the room both have to go back to what the service has, so
        // the reply is set to "off" first.
        world.replies["get_room_songs"]["music_enabled"] = false;
        world.refuse("toggle_room_music");
        tab.enableMusic(true);
        QVERIFY(!tab.isMusicEnabled());
        QCOMPARE(world.room.floor()->bgMusicEnabled(), std::optional(false));
        QCOMPARE(world.notices.text(), "No way");
    }

    void addsAndDeletesSongs()
    {
        RoomPanelWorld world;
        RoomSongList &tab = world.openSongs();
        const QTemporaryDir folder;
        QFile file(folder.filePath("song.final.mp3"));
        // resize() gives the file its length without writing the bytes. The limit is 15 × 1024 ×
        // 1024 = 15,728,640, and a file of exactly that size is accepted below.
        QVERIFY(file.open(QFile::WriteOnly) && file.resize(15'728'641)); // 15 MB and a byte
        world.files.choice = file.fileName();
        tab.addSong();
        QCOMPARE(world.notices.text(), world.texts.text("admin.songs.file_too_large"));

        QVERIFY(file.resize(15'728'640));
        world.dialogs.answers["TextDialog"] = {" ", " D ", "D", "D"};
        tab.addSong();
        // The title offered is the file's name without its last ending only: song.final.mp3 gives
        // song.final.
        QCOMPARE(world.dialogs.latest["text"], "song.final");
        QVERIFY(world.uploaded("upload_room_song").isEmpty());

        // Success without a song counts as a failed upload, as there is nothing to add to the
        // list. The loop puts D into the reply after the first pass, so the second one succeeds.
        world.replies["upload_room_song"] = {{"success", true}}; // but it doesn't name the song
        for (const char *outcome : {"admin.songs.upload_failed", "admin.songs.uploaded"}) {
            tab.addSong();
            QVERIFY(tab.isUploading());
            QTRY_VERIFY(!tab.isUploading());
            QCOMPARE(world.notices.text(), world.texts.text(outcome));
            world.replies["upload_room_song"].insert("song", world.songsNamed({"D"})[0]);
        }
        QCOMPARE(world.lists(), QStringList("A,B,C,D"));

        world.replies["get_room_songs"]["songs"] = world.songsNamed({"A", "C", "D"});
        world.dialogs.answers["ConfirmDialog"] = {false, true, true};
        // Row 1 is B at first: "no" keeps it, "yes" deletes it. Then row 1 is C, whose deletion is
        // refused because the reply was changed after the first real request, so the list stays
        // A,C,D.
        for (const char *rest : {"A,B,C,D", "A,C,D", "A,C,D"}) {
            tab.rows()->choose(1, "delete");
            QCOMPARE(world.lists(), QStringList(rest));
            if (world.asked("delete_room_song").contains("song_id"))
                world.refuse("delete_room_song");
        }
        QCOMPARE(world.notices.text(), "No way");
        // The list already has three songs, so with this limit addSong() must not even ask for a
        // file.
        world.replies["get_room_songs"].insert("max_songs", 3);
        tab.reload();
        const int asked = world.files.asked.size();
        tab.addSong();
        QCOMPARE(world.files.asked.size(), asked);
        QCOMPARE(world.notices.text(), world.texts.text("admin.songs.max_reached", {{"max", 3}}));
    }
};

// The test class is declared in a .cpp file, so the output of moc has to be included here, after
// the class. Without it the class's meta-object would be missing at link time.
QTEST_MAIN(RoomPanelTest)
#include "test_room_panel.moc"
