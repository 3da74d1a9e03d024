// All that staff can change in a room, each with a way to do it, and one to find out whether the service has it. The peer
// is the stand-in service.
#pragma once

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
#include "support/ScriptedFilePicker.h"
#include "support/ServedWorld.h"
#include "ui/CardRows.h"

#include <QImage>
#include <QTemporaryDir>

// Drives each staff action through Omar's own program and then looks at the service itself to see
// whether the change arrived. begin() resets the service and makes a fresh StaffMember. An entry
// of changes() may then prepare a state directly at the service, act through a menu, a panel tab
// or a dialog, and check with holds, which asks the service and not the screen. The dialogs'
// answers and the file picker's choice must be set before the action that needs them. Nothing but
// the constructor works before begin(), since the requests of ask() go through Omar's network.
inline constexpr int roomNumber = 101;
inline const QString camille = "user_1203_9"; // a plain member of the room, and an account of the service

// One of the staff with a program of his own, whose requests go to the service.
struct StaffMember : ServedWorld {
    StaffMember(DevService &service, const QString &account) : ServedWorld(service, account)
    {
        // Without a room there is nothing to test, so a failed entry throws with the room's own
        // error text instead of leaving later steps to fail for unclear reasons.
        connectToRoom(roomNumber);
        if (!rooms.last())
            throw std::runtime_error(room.errorText().toStdString());
        // The numeric id in this record, 1203, is the one that `banned` sends and that the checks
        // look for in the list of bans. A change here has to be made there too.
        const QString record = metadataOf(roles::member, {{"google_id", "1088120355137"}, {"user_id", 1203}});
        media().addParticipant({.identity = camille, .name = "Camille", .metadata = record});
        room.setRoomDetails(true, {}); // a premium room has more to set
        // Set beforehand, so that an action that asks for confirmation goes on without the test
        // stepping in.
        dialogs.answers["ConfirmDialog"] = {true};
    }

    // Opens a new panel each time. The former one is destroyed once the new one is there, so a tab
    // returned by an earlier call must no longer be used. isReady runs after the tab is opened and
    // before the caller gets it, hence before the caller can order anything.
    QObject &open(const QString &tab)
    {
        openers.open("admin_panel");
        panel.reset(dialogs.latest["panel"].value<AdminPanel *>());
        panel->open(tab);
        isReady();
        return *panel->content();
    }

    // A tab holds its cards either in several pages or in a single `rows` property. A missing
    // property gives an empty list or a null pointer, so a tab without cards, such as a form,
    // yields an empty result.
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
        // Works on the tab that is already open, so open() must have run. Lists and rows are
        // searched in order and the first match wins: of two cards with the same name, the later
        // one is never reached.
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
        // Actions that go through a member's menu open no panel, and then there is no screen to
        // describe.
        if (!panel)
            return {};
        const QObject &tab = *panel->content();
        QStringList shown;
        const auto all = lists(tab);
        for (const CardRows *rows : all) {
            for (int row = 0; row < rows->count(); ++row) {
                const CardContent content = card(*rows, row);
                // The badges are part of the text, so a card whose name stays the same still makes
                // a difference when its badges change.
                shown << content.name + QString::fromUtf8(
                                            QJsonDocument::fromVariant(content.badges).toJson(QJsonDocument::Compact));
            }
        }
        // A form has no cards to tell its state. Its values are taken as they would be saved,
        // together with the current picture and the one that was picked but may not be uploaded
        // yet.
        if (const auto *form = qobject_cast<const RoomSettingsForm *>(&tab)) {
            const auto settings = form->property("settings").value<RoomSettings>();
            shown << encodeJson(savedValues(settings)) << settings.roomImageUrl << form->pickedImage().toString();
        }
        // A tab without one of these properties adds an empty line, so every tab adds four lines
        // here and two texts of the same tab stay comparable.
        for (const char *property : {"isMusicEnabled", "isActive", "savedName", "botName"})
            shown << tab.property(property).toString();
        return shown.join(u'\n');
    }

    // The commands about somebody that the room has heard.
    QString told(const QString &target)
    {
        // Keeps the order in which the commands were sent and keeps repeated ones, so a command
        // sent twice shows up twice. The result is empty if nobody gave that person an order.
        QStringList commands;
        const auto all = sent("floor_control");
        for (const QJsonObject &command : all) {
            if (command["target"] == target)
                commands << command["action"].toString();
        }
        return commands.join(u' ');
    }

    // Called when all that he needs is on the screen, and he is about to order something.
    std::function<void()> isReady = [] {};

    // The order of these members matters: `admin` refers to `warnings`, and the door refers to
    // `files`. The panel comes last and is therefore destroyed first, while all that it was opened
    // with still exists.
    Warnings warnings{ui, api, room};
    Admin admin{ui, api, room, warnings};
    ScriptedFilePicker files;
    AdminPanelDoor adminPanelDoor{ui, api, room, files};
    std::unique_ptr<AdminPanel> panel;
};

struct StaffTrials {
    StaffTrials()
    {
        // The file picker answers with a path, so the picture and the song have to exist as files
        // on disk before an upload can begin.
        QImage picture(300, 200, QImage::Format_RGB32);
        picture.fill(Qt::red);
        picture.save(folder.filePath("room.png"));
        QFile song(folder.filePath("song.mp3"));
        if (!song.open(QFile::WriteOnly) || !song.write("sound"))
            throw std::runtime_error("no song");
    }

    // Another service, in which nothing is changed yet.
    void begin()
    {
        // The menu was opened by Omar's Admin and goes before him. He goes before the reset, so
        // that no program of the last trial is still connected to the service while its state is
        // replaced.
        menu.reset();
        omar.reset();
        service.control("POST", "reset");
        const QJsonObject staff{{"omar", roles::master}, {"james", roles::root}};
        service.changeRoom(roomNumber, {{"is_premium", 1}, {"staff", staff}});
        omar = std::make_unique<StaffMember>(service, "omar");
        // ask() sends this token. It belongs to the join just made, so it has to be fetched anew
        // after each reset.
        session = omar->room.localUser()->join().sessionToken;
    }

    // One change that staff can make, and how to find out whether the service has it.
    struct Change {
        const char *name;
        // Written as ask() takes it: with a leading slash it is a whole path, otherwise a name
        // below /api/.
        QString call;
        std::function<void(StaffTrials &)> act;
        // Asks the service afresh at each call, so it can be repeated until the change has
        // arrived.
        std::function<bool(StaffTrials &)> holds;
        // Brings about what the action needs, such as a mute to lift. It is empty for many changes
        // and must be tested before it is called, because calling an empty std::function throws.
        std::function<void(StaffTrials &)> prepare = {};
        bool isForm = false; // what the user has written stays until it is saved
    };

    // The list is built at the first call and lives until the program ends. Its functions
    // therefore capture by value, and get the StaffTrials they work on as an argument: a captured
    // reference to a local would dangle after the return.
    static const QList<Change> &changes()
    {
        using Test = StaffTrials;
        const auto menu = [](const char *entry) {
            return [entry](Test &test) {
                test.omar->dialogs.answers["RestrictionDialog"] = {"5"};
                // The menu is stored in the test so that it outlives this function. begin() drops
                // it. An entry that the menu doesn't offer makes choose() throw.
                test.menu = test.omar->admin.openMenu(camille);
                test.omar->isReady();
                AdminWorld::choose(*test.menu, entry);
            };
        };
        const auto card = [](const char *tab, const char *entry, const char *name) {
            // Ids of tabs and entries are plain Latin text, but names may be Arabic and have to be
            // read as UTF-8.
            return [=](Test &test) { test.omar->choose(tab, QLatin1String(entry), QString::fromUtf8(name)); };
        };
        const auto sheet = [](const char *tab, const char *entry, const char *name) {
            return [=](Test &test) {
                StaffMember &omar = *test.omar;
                // open() would call isReady as soon as the tab is there, which is too early here.
                // The hook is taken out, leaving one that does nothing, and handed to the dialogs
                // to run when the sheet is shown. Omar's own isReady stays idle afterwards.
                const auto isReady = std::exchange(omar.isReady, [] {});
                omar.open(tab);
                omar.dialogs.whenShown = isReady; // the sheet asks the service first what he may do
                // Choosing the card brings up its sheet, and this prepared answer names the entry
                // to take there. It must be set before the card is chosen.
                omar.dialogs.answers["RecordSheet"] = {QLatin1String(entry)};
                omar.chooseOnScreen("", QString::fromUtf8(name));
            };
        };
        const auto has = [](const char *list, const char *key, const QJsonValue &value, int count = 1) {
            return [=](Test &test) {
                const QJsonArray all = test.service.control("GET", "moderation")[QLatin1String(list)].toArray();
                // The count must match exactly. has("mutes", "type", "chat") fails with no chat
                // mute and also with two, and a count of 0 checks that something is gone.
                return count == std::count_if(all.begin(), all.end(), [&](const auto &each) {
                           return each.toObject()[QLatin1String(key)] == value;
                       });
            };
        };
        const auto bans = [](int count) { // with those that the room has had for long
            return [count](Test &test) {
                return test.service.control("GET", "moderation")["bans"].toArray().size() == count;
            };
        };
        const auto muted = [](Test &test) {
            test.ask("/kit/manage_mute.php", {{"action", "add"},
                                              {"mute_type", "mic"},
                                              {"target_identity", camille},
                                              {"target_name", "B64:Q2FtaWxsZQ=="}});
            // The request above went past Omar's program, so its own record of mutes is brought in
            // line by hand.
            test.omar->room.mutes()->decide(camille, MuteStatus::kindsNamed("mic"), {.isOn = true});
        };
        const auto disabled = [](Test &test) {
            test.ask("/kit/manage_member.php", {{"action", "disable"}, {"target_name", encodeB64Text("قمر")}});
        };
        const auto banned = [](Test &test) {
            // Bans the same person twice. The matching check wants 0 bans of 1203, so if both are
            // stored, lifting just one leaves 1 and the check fails.
            for (int i = 0; i < 2; ++i)
                test.ask("/kit/ban_user.php",
                         {{"ban_type", "device"}, {"target_user_id", 1203}, {"banned_name", "B64:Q2FtaWxsZQ=="}});
        };
        const auto member = [](const char *name, const char *key, const QJsonValue &value) {
            // member() gives an empty object for an unknown name, and a missing key reads as
            // Undefined. So comparing display_name with Undefined holds once the person is
            // removed, while a comparison with a real value fails for somebody who isn't listed.
            return [=](Test &test) { return test.member(QString::fromUtf8(name))[QLatin1String(key)] == value; };
        };
        const auto settings = [](const char *key, const QJsonValue &value) {
            return [=](Test &test) { return test.ask("get_room_settings")["settings"][QLatin1String(key)] == value; };
        };
        const auto songs = [](const char *titles) { // the first two letters of each
            return [=](Test &test) {
                // Compares number and order at once. If the songs start as "يا نس سم", deleting
                // the first has to leave "نس سم", and a new song titled "New" has to appear at the
                // end as "Ne".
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
                 test.omar->dialogs.answers["EditMuteTypeDialog"] = {"camera"};
                 card("mutes", "edit", nameOfCamille)(test);
             },
             has("mutes", "type", "camera"), muted},
            {"lift a ban", "unban", card("bans", "unban", nameOfCamille), has("bans", "userId", 1203, 0), banned},
            {"ban from the log", "/kit/ban_user.php", sheet("activity_log", "device", salman), bans(5)},
            {"ban a network from the log", "/kit/ban_user.php", sheet("activity_log", "ip", salman), bans(5)},
            {"clear the log", "clear_activity_log",
             [](Test &test) { qobject_cast<ActivityLog *>(&test.omar->open("activity_log"))->clearActivityLog(); },
             [](Test &test) {
                 return test.ask("get_room_activity_log", {{"offset", 0}, {"limit", 25}})["total"] == 0;
             }},

            {"delete the reports", "get_admin_reports",
             [](Test &test) { qobject_cast<ActionReports *>(&test.omar->open("reports"))->deleteAllReports(); },
             [](Test &test) { return test.ask("get_admin_dashboard")["reports"]["total"] == 0; }, muted},

            {"promote", members, sheet("members", "promote_to_admin", qamar), member(qamar, "stored_tp", roles::admin)},
            {"change rights", members,
             [sheet, salman](Test &test) {
                 // The answer is the whole set of rights. The check compares the stored mask for
                 // equality, so a service that added this right to the former ones would fail.
                 test.omar->dialogs.answers["PermissionEditorDialog"] = {int(Permission::CanKick)};
                 sheet("members", "edit_permissions", salman)(test);
             },
             member(salman, "permissions", int(Permission::CanKick))},
            {"disable", members, sheet("members", "disable_member", qamar), member(qamar, "is_active", false)},
            {"enable", members, sheet("members", "enable_member", qamar), member(qamar, "is_active", true), disabled},
            {"add", members,
             [](Test &test) {
                 StaffMember &omar = *test.omar;
                 // As with `sheet`, the hook waits: what Omar needs here is the sheet for a new
                 // member and not the tab beneath it. It runs once addMember() has been called and
                 // before anything is submitted.
                 const auto isReady = std::exchange(omar.isReady, [] {});
                 qobject_cast<RoomMembers *>(&omar.open("members"))->addMember();
                 isReady();
                 auto *added = qobject_cast<NewMember *>(omar.dialogs.latest["member"].value<QObject *>());
                 const Sending *sending = added->sending();
                 // These connections do the work of the sheet: success closes it with the new
                 // name, and an error becomes a notice that can be read. They are made before
                 // submitting, so that even an immediate result is caught, and they end with
                 // `added`.
                 QObject::connect(sending, &Sending::done, added,
                                  [&omar](const QVariant &name) { omar.dialogs.answer("AddMemberSheet", name); });
                 QObject::connect(sending, &Sending::changed, added, [&omar, sending] { // what he reads in the sheet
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
                 // A user id is typed here, but the check looks at the google_id that the service
                 // then has for the member.
                 test.omar->dialogs.answers["UserIdDialog"] = {"1204"};
                 sheet("members", "switch_login_button", qamar)(test);
             },
             member(qamar, "google_id", "1088120455137")},

            {"save settings",
             "update_room_settings",
             [](Test &test) {
                 QObject &form = test.omar->open("settings");
                 // The property hands out a copy. One field is changed and the whole set is put
                 // back, so the other settings are saved with the values that the form had loaded.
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
                 test.omar->files.choice = test.folder.filePath("room.png");
                 qobject_cast<RoomSettingsForm *>(&test.omar->open("settings"))->chooseImage();
             },
             [](Test &test) {
                 return test.ask("get_room_settings")["settings"]["room_image_url"].toString().contains("own/1");
             }},
            {"switch the music off", "toggle_room_music",
             [](Test &test) { qobject_cast<RoomSongList *>(&test.omar->open("songs"))->enableMusic(false); },
             [](Test &test) { return test.ask("get_room_songs")["music_enabled"] == false; }},
            {"delete a song", "delete_room_song", card("songs", "delete", ""), songs("نس سم")},
            {"order songs", "reorder_room_songs",
             [](Test &test) { qobject_cast<RoomSongList *>(&test.omar->open("songs"))->moveSong(0, 3); },
             songs("نس سم يا")},
            {"add a song", "upload_room_song",
             [](Test &test) {
                 // Adding a song needs both a file and a title, so both answers are laid ready
                 // before addSong() starts.
                 test.omar->files.choice = test.folder.filePath("song.mp3");
                 test.omar->dialogs.answers["TextDialog"] = {"New"};
                 qobject_cast<RoomSongList *>(&test.omar->open("songs"))->addSong();
             },
             songs("يا نس سم Ne")},
            {"rename the assistant",
             "tavu_ai/update_room",
             [](Test &test) {
                 QObject &tab = test.omar->open("tavu_ai");
                 tab.setProperty("botName", "Rawi");
                 qobject_cast<AssistantSettings *>(&tab)->save();
             },
             assistant("bot_name", "Rawi"),
             {},
             true},
            {"start the assistant", "tavu_ai/set_active",
             [](Test &test) {
                 qobject_cast<AssistantSettings *>(&test.omar->open("tavu_ai"))->toggleRoomAssistant(true);
             },
             assistant("active", true)},
        };
        return all;
    }

    // Asks the service directly, as Omar.
    const QJsonObject ask(const QString &call, QJsonObject question = {})
    {
        // Overwrites a session or room number that the caller may have put into the question, so
        // each request concerns this room and comes from the current session.
        question.insert("session_token", session);
        question.insert("room_number", roomNumber);
        // "get_room_songs" becomes /api/get_room_songs below the service's origin, while
        // "/kit/ban_user.php" is appended as it is.
        const QUrl address(service.origin() + (call.startsWith(u'/') ? call : "/api/" + call));
        const HttpHeaders headers{{"Content-Type", "application/json"}, {"X-App-Key", DevService::appKey}};
        HttpRequest request{.method = "POST", .address = address, .headers = headers, .body = encodeJson(question)};
        return decodeJson(wait(omar->network.send(std::move(request))).body).toObject();
    }

    // Looks through both lists, so somebody is found whether he counts as an admin or as a member;
    // the first one with exactly that name is returned. The result is const for a reason, as in
    // ask(): on a temporary that isn't const, the operator[] of QJsonObject would insert a missing
    // key as null, and the comparison with Undefined would fail.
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

    DevService service{DevService::kind}; // its replies are compared as they come
    QTemporaryDir folder;
    // Declared after the service and before the menu, so that destruction follows the same order
    // as begin(): first the menu, then Omar, and the service last.
    std::unique_ptr<StaffMember> omar;
    QString session; // his
    std::unique_ptr<MemberMenu> menu;
};
