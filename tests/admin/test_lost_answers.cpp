// What staff read and see when answers are lost, and when two of them change the same thing. The peer is the stand-in
// service, so that the test can ask it afterwards what it has stored.
#include "AdminWorld.h"
#include "admin/ActionReports.h"
#include "admin/ActivityLog.h"
#include "admin/AdminPanel.h"
#include "admin/AdminPanelDoor.h"
#include "admin/AssistantSettings.h"
#include "admin/NewMember.h"
#include "admin/RoomMembers.h"
#include "admin/RoomSettingsForm.h"
#include "admin/RoomSongList.h"
#include "base/Assets.h"
#include "support/ScriptedFilePicker.h"
#include "support/ServedWorld.h"
#include "ui/CardRows.h"

#include <QImage>
#include <QTemporaryDir>
#include <QTest>

using namespace std::chrono_literals;
using enum Permission;

namespace {

constexpr int roomNumber = 101;
const QString camille = "user_1203_9"; // a plain member of the room, and an account of the service

// One of the staff with a program of his own, whose requests go to the service.
struct StaffMember : ServedWorld {
    StaffMember(DevService &service, const QString &account) : ServedWorld(service, account)
    {
        connectToRoom(roomNumber);
        if (!rooms.last())
            throw std::runtime_error(room.errorText().toStdString());
        const QString record = metadataOf(roles::member, {{"google_id", "1088120355137"}, {"user_id", 1203}});
        media().addParticipant({.identity = camille, .name = "Camille", .metadata = record});
        room.setRoomDetails(true, {}); // a premium room has more to set
        dialogs.answers["ConfirmDialog"] = {true};
    }

    QObject &open(const QString &tab)
    {
        openers.open("admin_panel");
        panel.reset(dialogs.latest["panel"].value<AdminPanel *>());
        panel->open(tab);
        return *panel->content();
    }

    static QList<CardRows *> lists(const QObject &tab)
    {
        QList<CardRows *> all;
        const QVariantList pages = tab.property("pages").toList();
        for (const QVariant &page : pages)
            all << page.toMap()["rows"].value<CardRows *>();
        if (auto *rows = tab.property("rows").value<CardRows *>())
            all << rows;
        return all;
    }

    static CardContent card(const CardRows &rows, int row)
    {
        return rows.data(rows.index(row, 0), CardRows::Card).value<CardContent>();
    }

    // Chooses an entry in the menu of the card with that name; without a name, of the first card.
    void choose(const QString &tab, const QString &entry, const QString &name = {})
    {
        open(tab);
        chooseOnScreen(entry, name);
    }
    void chooseOnScreen(const QString &entry, const QString &name)
    {
        const auto all = lists(*panel->content());
        for (CardRows *rows : all) {
            for (int row = 0; row < rows->count(); ++row) {
                if (name.isEmpty() || card(*rows, row).name == name)
                    return rows->choose(row, entry);
            }
        }
        throw std::runtime_error("no card of " + name.toStdString());
    }

    // What the open tab shows, but for what changes with time.
    QString screen() const
    {
        if (!panel)
            return {};
        const QObject &tab = *panel->content();
        QStringList shown;
        const auto all = lists(tab);
        for (const CardRows *rows : all) {
            for (int row = 0; row < rows->count(); ++row) {
                const CardContent content = card(*rows, row);
                shown << content.name + QString::fromUtf8(
                                            QJsonDocument::fromVariant(content.badges).toJson(QJsonDocument::Compact));
            }
        }
        if (const auto *form = qobject_cast<const RoomSettingsForm *>(&tab)) {
            const auto settings = form->property("settings").value<RoomSettings>();
            shown << encodeJson(savedValues(settings)) << settings.roomImageUrl << form->pickedImage().toString();
        }
        for (const char *property : {"isMusicEnabled", "isActive", "savedName", "botName"})
            shown << tab.property(property).toString();
        return shown.join(u'\n');
    }

    // The commands about somebody that the room has heard.
    QString told(const QString &target)
    {
        QStringList commands;
        const auto all = sent("floor_control");
        for (const QJsonObject &command : all) {
            if (command["target"] == target)
                commands << command["action"].toString();
        }
        return commands.join(u' ');
    }

    Warnings warnings{ui, api, room};
    Admin admin{ui, api, room, warnings};
    ScriptedFilePicker files;
    AdminPanelDoor adminPanelDoor{ui, api, room, files};
    std::unique_ptr<AdminPanel> panel;
};

} // namespace

class LostAnswersTest : public QObject
{
    Q_OBJECT

    // One change that staff can make, and how to find out whether the service has it.
    struct Change {
        const char *name;
        QString call;
        std::function<void(LostAnswersTest &)> act;
        std::function<bool(LostAnswersTest &)> holds;
        std::function<void(LostAnswersTest &)> prepare = {};
        bool isForm = false; // what the user has written stays until it is saved
    };

private Q_SLOTS:
    void initTestCase()
    {
        assets::setFolder(places::assets());
        QImage picture(300, 200, QImage::Format_RGB32);
        picture.fill(Qt::red);
        QVERIFY(picture.save(m_folder.filePath("room.png")));
        QFile song(m_folder.filePath("song.mp3"));
        QVERIFY(song.open(QFile::WriteOnly) && song.write("sound"));
    }
    void init()
    {
        m_menu.reset();
        m_omar.reset();
        m_service.control("POST", "reset");
        const QJsonObject staff{{"omar", roles::master}, {"james", roles::root}};
        m_service.changeRoom(roomNumber, {{"is_premium", 1}, {"staff", staff}});
        m_omar = std::make_unique<StaffMember>(m_service, "omar");
    }
    void cleanup() { QCOMPARE(m_service.problems(), QJsonArray()); }

    // In the end the message to the user, his screen and the service must agree.
    void tellWhatTheServiceHas_data()
    {
        QTest::addColumn<int>("change"); // of all
        QTest::addColumn<QJsonObject>("fault");
        QTest::addColumn<QString>("notice"); // nothing: it was done after all
        const QString nothing = "The connection failed, and nothing was done. Please try again.";
        for (int change = 0; change < changes().size(); ++change) {
            for (const LostAnswer &answer : lostAnswers()) {
                const QString notice = answer.isDone ? QString() : answer.reason.isEmpty() ? nothing : answer.reason;
                QTest::addRow("%s: %s", changes()[change].name, answer.name) << change << answer.fault << notice;
            }
        }
    }
    void tellWhatTheServiceHas()
    {
        QFETCH(int, change);
        QFETCH(QJsonObject, fault);
        QFETCH(QString, notice);
        const Change &tried = changes()[change];
        StaffMember &omar = *m_omar;
        if (tried.prepare)
            tried.prepare(*this);
        QVERIFY(!tried.holds(*this));
        fault.insert("endpoint", tried.call);
        m_service.control("POST", "faults", fault);
        tried.act(*this);
        QTRY_VERIFY(isOver());
        m_service.control("DELETE", "faults");

        QCOMPARE(tried.holds(*this), notice.isEmpty());
        const QString told = omar.notices.text();
        const bool hasFailed = omar.notices.kind() == Notices::Failure || omar.notices.kind() == Notices::Warning;
        QVERIFY2(hasFailed != notice.isEmpty(), qPrintable(told));
        // A banned person is out in any case. Whether a log was cleared or a picture replaced can't be told by looking.
        const bool isUnsure = told.contains("the service didn’t confirm") || told.contains("isn’t known");
        QVERIFY2(told.contains(notice) || isUnsure, qPrintable(told));
        if (!omar.panel || (tried.isForm && hasFailed))
            return;
        const QString seen = omar.screen();
        omar.open(omar.panel->openTab());
        QCOMPARE(seen, omar.screen());
    }

    // Each of them opened the panel before the other one saved.
    void loseNothingOfEachOther()
    {
        StaffMember james(m_service, "james");
        StaffMember &omar = *m_omar;
        const auto change = [](QObject &form, const std::function<void(RoomSettings &)> &edit) {
            auto settings = form.property("settings").value<RoomSettings>();
            edit(settings);
            form.setProperty("settings", QVariant::fromValue(settings));
            qobject_cast<RoomSettingsForm *>(&form)->save();
        };
        QObject &his = omar.open("settings"), &hers = james.open("settings");
        change(his, [](RoomSettings &settings) { settings.roomLocked = true; });
        change(hers, [](RoomSettings &settings) { settings.welcomeMessage = "Hello"; });
        change(his, [](RoomSettings &settings) { settings.cameraMode = 2; });
        const QJsonValue settings = ask("get_room_settings")["settings"];
        QCOMPARE(settings["room_locked"], true);
        QCOMPARE(settings["welcome_message"], "Hello");
        QCOMPARE(settings["camera_mode"], 2);

        const QString salman = "سلمان القحطاني";
        const Permissions before = defaultPermissionMask(roles::admin);
        omar.open("members");
        james.open("members");
        const auto giveRights = [&](StaffMember &staff, Permissions rights) {
            staff.dialogs.answers["RecordSheet"] = {"edit_permissions"};
            staff.dialogs.answers["PermissionEditorDialog"] = {rights.toInt()};
            staff.chooseOnScreen("", salman);
        };
        giveRights(omar, before & ~Permissions(CanKick));
        giveRights(james, before & ~Permissions(CanBan));
        QCOMPARE(member(salman)["permissions"].toInt(), (before & ~(CanKick | CanBan)).toInt());

        ask("/kit/manage_mute.php",
            {{"action", "add"}, {"mute_type", "chat"}, {"target_identity", camille}, {"target_name", "B64:QQ=="}});
        omar.open("mutes");
        james.open("mutes");
        omar.dialogs.answers["EditMuteTypeDialog"] = {"mic"};
        omar.chooseOnScreen("edit", "A");
        QCOMPARE(omar.told(camille), "UNMUTE_CHAT MUTE_MIC");
        const QString &sender = omar.room.localUser()->localIdentity();
        james.media().addParticipant({.identity = sender, .name = "Omar", .metadata = metadataOf(roles::root)});
        for (const QJsonObject &command : omar.sent("floor_control"))
            james.media().receive(command, {}, sender);
        james.chooseOnScreen("remove", "A");
        QCOMPARE(m_service.control("GET", "moderation")["mutes"].toArray().size(), 0);
        QVERIFY(!james.room.mutes()->of(camille).isAny());
        QVERIFY(james.told(camille).endsWith("UNMUTE_MIC"));
    }

private:
    static const QList<Change> &changes()
    {
        using Test = LostAnswersTest;
        const auto menu = [](const char *entry) {
            return [entry](Test &test) {
                test.m_omar->dialogs.answers["RestrictionDialog"] = {"5"};
                test.m_menu = test.m_omar->admin.openMenu(camille);
                AdminWorld::choose(*test.m_menu, entry);
            };
        };
        const auto card = [](const char *tab, const char *entry, const char *name) {
            return [=](Test &test) { test.m_omar->choose(tab, QLatin1String(entry), QString::fromUtf8(name)); };
        };
        const auto sheet = [](const char *tab, const char *entry, const char *name) {
            return [=](Test &test) {
                test.m_omar->dialogs.answers["RecordSheet"] = {QLatin1String(entry)};
                test.m_omar->choose(tab, "", QString::fromUtf8(name));
            };
        };
        const auto has = [](const char *list, const char *key, const QJsonValue &value, int count = 1) {
            return [=](Test &test) {
                const QJsonArray all = test.m_service.control("GET", "moderation")[QLatin1String(list)].toArray();
                return count == std::count_if(all.begin(), all.end(), [&](const auto &each) {
                           return each.toObject()[QLatin1String(key)] == value;
                       });
            };
        };
        const auto bans = [](int count) { // with those that the room has had for long
            return [count](Test &test) {
                return test.m_service.control("GET", "moderation")["bans"].toArray().size() == count;
            };
        };
        const auto muted = [](Test &test) {
            test.ask("/kit/manage_mute.php", {{"action", "add"},
                                              {"mute_type", "mic"},
                                              {"target_identity", camille},
                                              {"target_name", "B64:Q2FtaWxsZQ=="}});
            test.m_omar->room.mutes()->decide(camille, MuteStatus::kindsNamed("mic"), {.isOn = true});
        };
        const auto disabled = [](Test &test) {
            test.ask("/kit/manage_member.php", {{"action", "disable"}, {"target_name", encodeB64Text("قمر")}});
        };
        const auto banned = [](Test &test) {
            for (int i = 0; i < 2; ++i)
                test.ask("/kit/ban_user.php",
                         {{"ban_type", "device"}, {"target_user_id", 1203}, {"banned_name", "B64:Q2FtaWxsZQ=="}});
        };
        const auto member = [](const char *name, const char *key, const QJsonValue &value) {
            return [=](Test &test) { return test.member(QString::fromUtf8(name))[QLatin1String(key)] == value; };
        };
        const auto settings = [](const char *key, const QJsonValue &value) {
            return [=](Test &test) { return test.ask("get_room_settings")["settings"][QLatin1String(key)] == value; };
        };
        const auto songs = [](const char *titles) { // the first two letters of each
            return [=](Test &test) {
                QStringList all;
                for (const auto &song : test.ask("get_room_songs")["songs"].toArray())
                    all << song.toObject()["title"].toString().left(2);
                return all.join(u' ') == QString::fromUtf8(titles);
            };
        };
        const auto assistant = [](const char *key, const QJsonValue &value) {
            return [=](Test &test) { return test.ask("tavu_ai/config")["tavu_ai"][QLatin1String(key)] == value; };
        };
        const char *mutes = "/kit/manage_mute.php", *members = "/kit/manage_member.php";
        const char *qamar = "قمر", *salman = "سلمان القحطاني", *nameOfCamille = "Camille";
        static const QList<Change> all{
            {"mute", mutes, menu("mute_chat"), has("mutes", "type", "chat")},
            {"unmute", mutes, menu("unmute_mic"), has("mutes", "type", "mic", 0), muted},
            {"ban", "/kit/ban_user.php", menu("ban_device"), has("bans", "userId", 1203)},
            {"give a role", members, menu("add_admin"), member(nameOfCamille, "stored_tp", roles::admin)},

            {"lift a mute", mutes, card("mutes", "remove", nameOfCamille), has("mutes", "type", "mic", 0), muted},
            {"change a mute", mutes,
             [card, nameOfCamille](Test &test) {
                 test.m_omar->dialogs.answers["EditMuteTypeDialog"] = {"camera"};
                 card("mutes", "edit", nameOfCamille)(test);
             },
             has("mutes", "type", "camera"), muted},
            {"lift a ban", "unban", card("bans", "unban", nameOfCamille), has("bans", "userId", 1203, 0), banned},
            {"ban from the log", "/kit/ban_user.php", sheet("activity_log", "device", salman), bans(5)},
            {"ban a network from the log", "/kit/ban_user.php", sheet("activity_log", "ip", salman), bans(5)},
            {"clear the log", "clear_activity_log",
             [](Test &test) { qobject_cast<ActivityLog *>(&test.m_omar->open("activity_log"))->clearActivityLog(); },
             [](Test &test) {
                 return test.ask("get_room_activity_log", {{"offset", 0}, {"limit", 25}})["total"] == 0;
             }},

            {"delete the reports", "get_admin_reports",
             [](Test &test) { qobject_cast<ActionReports *>(&test.m_omar->open("reports"))->deleteAllReports(); },
             [](Test &test) { return test.ask("get_admin_dashboard")["reports"]["total"] == 0; }, muted},

            {"promote", members, sheet("members", "promote_to_admin", qamar), member(qamar, "stored_tp", roles::admin)},
            {"change rights", members,
             [sheet, salman](Test &test) {
                 test.m_omar->dialogs.answers["PermissionEditorDialog"] = {int(CanKick)};
                 sheet("members", "edit_permissions", salman)(test);
             },
             member(salman, "permissions", int(CanKick))},
            {"disable", members, sheet("members", "disable_member", qamar), member(qamar, "is_active", false)},
            {"enable", members, sheet("members", "enable_member", qamar), member(qamar, "is_active", true), disabled},
            {"add", members,
             [](Test &test) {
                 StaffMember &omar = *test.m_omar;
                 qobject_cast<RoomMembers *>(&omar.open("members"))->addMember();
                 auto *added = qobject_cast<NewMember *>(omar.dialogs.latest["member"].value<QObject *>());
                 const Sending *sending = added->sending();
                 connect(sending, &Sending::done, added,
                         [&](const QVariant &name) { omar.dialogs.answer("AddMemberSheet", name); });
                 connect(sending, &Sending::changed, added, [&omar, sending] { // what he reads in the sheet
                     if (!sending->errorText().isEmpty())
                         omar.notices.showSnackBar(sending->errorText(), Notices::Failure);
                 });
                 added->submitAddMember("James", "1204");
             },
             member("James", "display_name", "James")},
            {"remove", members, sheet("members", "remove_from_list", qamar),
             member(qamar, "display_name", QJsonValue::Undefined)},
            {"move a login", "/kit/switch_master_login.php",
             [sheet, qamar](Test &test) {
                 test.m_omar->dialogs.answers["UserIdDialog"] = {"1204"};
                 sheet("members", "switch_login_button", qamar)(test);
             },
             member(qamar, "google_id", "1088120455137")},

            {"save settings",
             "update_room_settings",
             [](Test &test) {
                 QObject &form = test.m_omar->open("settings");
                 auto wanted = form.property("settings").value<RoomSettings>();
                 wanted.welcomeMessage = "Welcome";
                 form.setProperty("settings", QVariant::fromValue(wanted));
                 qobject_cast<RoomSettingsForm *>(&form)->save();
             },
             settings("welcome_message", "Welcome"),
             {},
             true},
            {"change the picture", "upload_room_image",
             [](Test &test) {
                 test.m_omar->files.choice = test.m_folder.filePath("room.png");
                 qobject_cast<RoomSettingsForm *>(&test.m_omar->open("settings"))->chooseImage();
             },
             [](Test &test) {
                 return test.ask("get_room_settings")["settings"]["room_image_url"].toString().contains("own/1");
             }},
            {"switch the music off", "toggle_room_music",
             [](Test &test) { qobject_cast<RoomSongList *>(&test.m_omar->open("songs"))->enableMusic(false); },
             [](Test &test) { return test.ask("get_room_songs")["music_enabled"] == false; }},
            {"delete a song", "delete_room_song", card("songs", "delete", ""), songs("نس سم")},
            {"order songs", "reorder_room_songs",
             [](Test &test) { qobject_cast<RoomSongList *>(&test.m_omar->open("songs"))->moveSong(0, 3); },
             songs("نس سم يا")},
            {"add a song", "upload_room_song",
             [](Test &test) {
                 test.m_omar->files.choice = test.m_folder.filePath("song.mp3");
                 test.m_omar->dialogs.answers["TextDialog"] = {"New"};
                 qobject_cast<RoomSongList *>(&test.m_omar->open("songs"))->addSong();
             },
             songs("يا نس سم Ne")},
            {"rename the assistant",
             "tavu_ai/update_room",
             [](Test &test) {
                 QObject &tab = test.m_omar->open("tavu_ai");
                 tab.setProperty("botName", "Rawi");
                 qobject_cast<AssistantSettings *>(&tab)->save();
             },
             assistant("bot_name", "Rawi"),
             {},
             true},
            {"start the assistant", "tavu_ai/set_active",
             [](Test &test) {
                 qobject_cast<AssistantSettings *>(&test.m_omar->open("tavu_ai"))->toggleRoomAssistant(true);
             },
             assistant("active", true)},
        };
        return all;
    }

    bool isOver()
    {
        if (m_omar->told(camille).contains("KICK") && m_omar->room.session().connection().find(camille))
            m_omar->media().removeParticipant(camille, true);
        const bool isQuiet = m_omar->staysQuiet();
        const auto *changes = qobject_cast<RoomSettingsForm *>(m_omar->panel ? m_omar->panel->content() : nullptr);
        const auto *songs = qobject_cast<RoomSongList *>(m_omar->panel ? m_omar->panel->content() : nullptr);
        const bool isUploading = (changes && changes->isUploading()) || (songs && songs->isUploading());
        return !isUploading && isQuiet;
    }

    // Asks the service directly, as Omar.
    const QJsonObject ask(const QString &call, QJsonObject question = {})
    {
        question.insert("session_token", m_omar->room.localUser()->join().sessionToken);
        question.insert("room_number", roomNumber);
        const QUrl address(m_service.origin() + (call.startsWith(u'/') ? call : "/api/" + call));
        const HttpHeaders headers{{"Content-Type", "application/json"}, {"X-App-Key", DevService::appKey}};
        HttpRequest request{.method = "POST", .address = address, .headers = headers, .body = encodeJson(question)};
        return decodeJson(wait(m_omar->network.send(std::move(request))).body).toObject();
    }

    const QJsonObject member(const QString &name)
    {
        const QJsonObject members = ask("get_admin_dashboard")["members"].toObject();
        for (const char *list : {"admins", "members"}) {
            const QJsonArray all = members[QLatin1String(list)].toArray();
            for (const auto &each : all) {
                if (each.toObject()["display_name"] == name)
                    return each.toObject();
            }
        }
        return {};
    }

    DevService m_service{DevService::kind}; // its replies are compared as they come
    QTemporaryDir m_folder;
    std::unique_ptr<StaffMember> m_omar;
    std::unique_ptr<MemberMenu> m_menu;
};

QTEST_MAIN(LostAnswersTest)
#include "test_lost_answers.moc"
