// A slow service: each answer takes ten seconds, and nobody waits for it. Whatever somebody has ordered goes on when he
// closes the view, leaves the room or signs out. He is told how it ended, and whoever is signed in by then is not.
#include "account/AccountDialogs.h"
#include "activities/LuckyWheel.h"
#include "activities/Quiz.h"
#include "activities/SoundLibrary.h"
#include "admin/StaffTrials.h"
#include "base/Assets.h"
#include "chat/ChatPhotos.h"
#include "gifts/GiftParts.h"
#include "profile/OwnDeeds.h"
#include "support/Tone.h"

#include <QTest>

using namespace std::chrono_literals;

namespace {

// Somebody with all that a person can do beside moderating a room and changing his profile.
struct Member : ServedWorld, GiftParts {
    // ServedWorld has to stand first among the bases: they are built in the order of their
    // declaration, and GiftParts takes a reference to the world.
    Member(DevService &service, const QString &song)
        : ServedWorld(service, "omar"), GiftParts(static_cast<RoomWorld &>(*this))
    {
        files.choice = song;
        room.addFeature(library);
        flows.run(auth.initializeAuth());
        connectToRoom(77);
        // The same user number, 1203, appears in the showcase below, so the person in the room and
        // the one whose showcase is open are one.
        const QString record = metadataOf(roles::member, {{"google_id", "1088120355137"}, {"user_id", 1203}});
        media().addParticipant({.identity = camille, .name = "Camille", .metadata = record});
        flows.run(catalog.fetchGiftCatalog());
        flows.run(wallet.refreshGiftWallet());
        const GiftShowcases::Person person{.userId = 1203};
        others = std::make_unique<GiftShowcase>(needs, showcases, redemption, person, "Omar");
        const GiftShowcases::Person self{.userId = changes.account()};
        own = std::make_unique<GiftShowcase>(needs, showcases, redemption, self, "Omar");
        redemption.readWallet();
        // Matches the one minute that member() sets for the wheel at the service, which therefore
        // has to happen before a Member is made.
        clock.advance(1min); // the wheel comes
        openers.open("sound_library");
        FloorState stage;
        // Camille must be waiting in the queue before her menu is opened, as one of the deeds
        // gives her the microphone from it.
        stage.queue << camille;
        room.floor()->applyFloorState(stage);
        menu = admin.openMenu(camille);
    }

    void press(const QString &entry) { AdminWorld::choose(*menu, entry); }

    ScriptedFilePicker files;
    SoundLibrary library{ui, api, session, files, room};
    EntryHints hints{ui, api, room};
    LuckyWheel wheel{ui, api, sounds, room, hints};
    Quiz quiz{ui, sounds, api, session, room};
    ChatPrivacy privacy{preferences, ignored};
    const ChatNeeds chatNeeds{ui, settings, sounds, privacy, api, session};
    Chat chat{chatNeeds, room};
    ChatPhotos photos{chatNeeds, room, chat, files};
    Warnings warnings{ui, api, room};
    Admin admin{ui, api, room, warnings};
    AuthService auth{time, session};
    // The co_return makes this lambda a coroutine, which its return type Task<> requires although
    // nothing is awaited.
    AccountDialogs account{ui, auth, api, links, [this]() -> Task<> {
                               room.leaveRoom();
                               co_return;
                           }};
    // Declared after the parts they are made from, and so destroyed before them. The test drops
    // the showcases even earlier, to close the view.
    std::unique_ptr<MemberMenu> menu;
    std::unique_ptr<GiftShowcase> own, others;
};

// One order that a member can give. The call names the service's endpoint: it finds the request in
// the service's log, and marks the endpoint as tried. What prepare does happens at normal speed,
// before the service becomes slow and before the log is cleared.
struct Deed {
    QString call;
    std::function<void(Member &)> act;
    // Whoever stays in the room sees the result there, so checkEnd() then doesn't insist on a
    // notice.
    bool isSeen = false; // in the room, when it is done
    std::function<void(Member &)> prepare = {};
};

constexpr int rose = 1;

// The keys become the names of the test's rows. The map is built on the first call and outlives
// the helpers above it, so the lambdas must capture these by value: a reference would dangle from
// the second call on.
const QMap<QString, Deed> &memberDeeds()
{
    // The answer is laid ready before the deed opens the dialog, so each deed that asks for
    // confirmation calls this first.
    const auto yes = [](Member &omar) { omar.dialogs.answers["ConfirmDialog"] = {true}; };
    const auto create = [](Member &omar) { omar.quiz.host()->createCompetition("en", 5, 30); };
    const auto start = [=](Member &omar) {
        yes(omar);
        omar.quiz.host()->startAutoCompetition("عام", "سهل");
    };
    // The preparations build on each other: a quiz is created, then started, with 5 s after each
    // for the answers to come. Starting needs the first of them, while ending a question,
    // finishing and withdrawing need both.
    const auto created = [=](Member &omar) {
        create(omar);
        omar.clock.advance(5s);
    };
    const auto started = [=](Member &omar) {
        created(omar);
        start(omar);
        omar.clock.advance(5s);
    };
    // The dialog gets the title, and the file comes from the picker, whose choice the constructor
    // has set.
    const auto addSong = [](Member &omar) {
        omar.dialogs.answers["TextDialog"] = {"New"};
        omar.library.addSong();
    };
    static const QMap<QString, Deed> all{
        {"gift", {"gifts/send", [](Member &omar) { omar.sending.sendGift(rose, camille, "Camille"); }, true}},
        {"redemption", {"gifts/redeem", [](Member &omar) { omar.redemption.redeemEarnings("gift", 5300); }}},
        {"follow", {"gifts/showcase/social", [](Member &omar) { omar.others->people()->follow(); }}},
        {"privacy",
         {"gifts/showcase/privacy",
          [](Member &omar) {
              // Turned over rather than set to a fixed value, so that there is a change to save
              // whatever the service holds.
              omar.own->setPrivacy(0, !omar.own->privacy().first().toMap()["isOn"].toBool());
              omar.own->savePrivacy();
          }}},
        {"add a song", {"upload_user_song", addSong}},
        {"delete a song",
         {"delete_user_song",
          [=](Member &omar) {
              yes(omar);
              omar.library.rows()->choose(0, "delete");
          },
          false,
          [=](Member &omar) {
              addSong(omar);
              // Waits in real time for the upload to appear as a row, since row 0 is what gets
              // deleted. On failure the macro leaves just this lambda, and the test goes on with
              // the failure recorded.
              QTRY_VERIFY(omar.library.rows()->count() > 0);
          }}},
        {"create a quiz", {"competition/create", create, true}},
        {"start a quiz", {"competition/start_auto", start, true, created}},
        {"end a question",
         {"competition/end_question",
          [=](Member &omar) {
              yes(omar);
              omar.quiz.host()->endCompetitionQuestion();
          },
          true, started}},
        {"finish a quiz",
         {"competition/finish",
          [=](Member &omar) {
              yes(omar);
              omar.quiz.host()->finishCompetition();
          },
          true, started}},
        {"leave a quiz",
         {"competition/withdraw",
          [=](Member &omar) {
              yes(omar);
              omar.quiz.player()->withdrawFromCompetition();
          },
          true, started}},
        {"spin the wheel", {"lucky_wheel/spin", [](Member &omar) { omar.wheel.spin(); }, true}},
        {"warn somebody",
         {"/kit/send_warning.php",
          [](Member &omar) {
              // The dialog has to be opened first, as it says whom the warning is for. After the
              // submission it is closed without an answer, while the request is still under way.
              omar.warnings.showWarnUserDialog({omar.room.session(), camille});
              omar.warnings.submitUserWarning("Be kind");
              omar.dialogs.answer("WarnUserDialog", std::nullopt);
          }}},
        {"give the microphone", {"floor", [](Member &omar) { omar.press("give_mic_user"); }, true}},
        {"delete the account",
         {"/kit/delete_account.php",
          [](Member &omar) {
              omar.dialogs.answers["DeleteAccountDialog"] = {true};
              omar.flows.run(omar.account.showDeleteAccountConfirm());
          }}},
    };
    return all;
}

} // namespace

// Staff, owners of a profile and plain members go through the same course: prepare, make the
// service slow, give the order, close the view, perhaps leave the room or change the account, and
// turn the clock until all has settled. Then the tests check both what the user was told and that
// the order took effect at the service. The three lists of deeds also feed
// triesAllThatCanBeChanged(), which compares them with the calls the service knows.
class LeavingAtOnceTest : public QObject
{
    Q_OBJECT

private Q_SLOTS:
    void initTestCase()
    {
        assets::setFolder(places::assets());
        // The file that the member's picker hands over as his song.
        writeTones(m_trials.folder.filePath("tone.wav"), 1, {440});
    }

    // Whoever adds a call that changes something tries here what becomes of it.
    void triesAllThatCanBeChanged()
    {
        // An endpoint in one of these three lists is excused from a trial. Any other that the
        // service names has to appear among the deeds, or the test fails with it in the list of
        // missing ones.
        const QStringList readOnly{"check_version",
                                   "check_registered_name",
                                   "get_rooms_list",
                                   "get_room_settings",
                                   "get_room_songs",
                                   "check_mute_status",
                                   "/kit/check_mute_status.php",
                                   "get_chat_template",
                                   "get_chat_templates",
                                   "get_user_songs",
                                   "get_room_music_status",
                                   "get_admin_permissions",
                                   "/kit/get_user_info.php",
                                   "get_admin_dashboard",
                                   "get_room_activity_log",
                                   "get_my_stickers",
                                   "lucky_wheel/status",
                                   "talk_challenge/room_hint",
                                   "tavu_ai/config",
                                   "tavu_ai/voices",
                                   "get_registered_name",
                                   "get_image_comments"};
        // The program's own, by which nobody orders anything
        const QStringList reports{"update_registered_name_stats",
                                  "client/join_trace",
                                  "/kit/apple_app_callback.php",
                                  "disconnect",
                                  "update_user_stats",
                                  "record_profile_view",
                                  "competition/join"};
        // What ends with a stay, or begins one
        const QStringList ofStay{"login",
                                 "desktop_auth",
                                 "generate_token",
                                 "prepare_audio_transition_rejoin",
                                 "abort_audio_transition",
                                 "play_user_song",
                                 "stop_user_song",
                                 "pause_user_song",
                                 "resume_user_song",
                                 "seek_user_song",
                                 "/kit/ai_chat.php",
                                 "/photos/upload.php",
                                 "competition/submit_answer"};
        QStringList tried;
        for (const StaffTrials::Change &change : StaffTrials::changes())
            tried << change.call;
        for (const OwnDeed &deed : ownDeeds())
            tried << deed.call;
        for (const Deed &deed : memberDeeds())
            tried << deed.call;
        QStringList missing;
        // The service itself names its calls, so a new endpoint shows up here without an entry by
        // hand.
        const QJsonArray calls = service().control("GET", "calls")["calls"].toArray();
        for (const auto &call : calls) {
            if (!(readOnly + reports + ofStay + tried).contains(call.toString()))
                missing << call.toString();
        }
        QCOMPARE(missing, QStringList());
    }

    void staff_data()
    {
        QStringList deeds;
        for (const StaffTrials::Change &change : StaffTrials::changes())
            deeds << change.name;
        addWays(deeds);
    }
    void staff()
    {
        QFETCH(QString, deed);
        QFETCH(int, way);
        // All rows share m_trials, so it begins anew before omar is taken from it.
        m_trials.begin();
        StaffMember &omar = *m_trials.omar;
        const auto &all = StaffTrials::changes();
        // Always finds its entry, because staff_data() took the names from this same list.
        const auto change =
            std::ranges::find_if(all, [&](const StaffTrials::Change &each) { return deed == each.name; });
        if (change->prepare)
            change->prepare(m_trials);
        // If the change held already, finding it at the end would prove nothing.
        QVERIFY(!change->holds(m_trials));
        // The slowing is left to this callback, while himself() and member() do it directly before
        // the act.
        omar.isReady = [&omar] { slowDown(omar); };
        const auto heard = listen(omar);
        change->act(m_trials);
        // The menu and the panel are destroyed while the order is under way, so its completion
        // can't depend on them.
        m_trials.menu.reset();
        omar.panel.reset();
        leave(omar, Way(way));
        // The scripted room doesn't remove anybody by itself, so Camille's part is played here:
        // once she is told KICK, she goes. It runs after every turn of the clock, and looks her up
        // first so that she is removed once.
        const auto obey = [&] { // who is told to go
            const bool isHere = way == View && omar.room.session().connection().find(camille);
            if (isHere && omar.told(camille).contains("KICK"))
                omar.media().removeParticipant(camille, true);
        };
        checkEnd(omar, Way(way), *heard, obey);
        QVERIFY(change->holds(m_trials));
    }

    void himself_data()
    {
        QStringList deeds;
        for (const OwnDeed &deed : ownDeeds())
            deeds << deed.name;
        addWays(deeds);
    }
    void himself()
    {
        QFETCH(QString, deed);
        QFETCH(int, way);
        service().control("POST", "reset");
        Owner omar(service());
        const auto &all = ownDeeds();
        const auto tried = std::ranges::find_if(all, [&](const OwnDeed &each) { return deed == each.name; });
        if (tried->prepare)
            tried->prepare(omar);
        // The state at the service before the deed. It is read while requests are still quick, and
        // compared with the state at the end.
        const QVariant before = tried->served(omar);
        const auto heard = listen(omar);
        slowDown(omar);
        tried->act(omar);
        // Closes the editor without a result, in case the deed has opened it.
        omar.dialogs.answer("ProfileEditorScreen", std::nullopt);
        leave(omar, Way(way));
        checkEnd(omar, way == View && tried->isSeen ? Seen : Way(way), *heard);
        // From here on nobody turns the clock, so a request that still slept on it would get no
        // answer.
        omar.http.travel = {};
        QVERIFY2(tried->served(omar) != before, qPrintable(heard->join(u'\n')));
    }

    void member_data() { addWays(memberDeeds().keys()); }
    void member()
    {
        QFETCH(QString, deed);
        QFETCH(int, way);
        service().control("POST", "reset");
        // Comes after the reset, which would undo it, and before the member is made, who waits a
        // minute for the wheel.
        service().control("POST", "wheel", {{"minutes", 1}, {"prize", 5}});
        Member omar(service(), m_trials.folder.filePath("tone.wav"));
        const Deed tried = memberDeeds()[deed];
        if (tried.prepare)
            tried.prepare(omar);
        const auto heard = listen(omar);
        slowDown(omar);
        // Clears away the requests of the constructor and the preparation, so that those found
        // below come from the deed itself.
        service().control("DELETE", "requests");
        tried.act(omar);
        omar.own.reset();
        omar.others.reset();
        leave(omar, Way(way));
        checkEnd(omar, way == View && tried.isSeen ? Seen : Way(way), *heard);
        const QJsonArray requests = service().control("GET", "requests?endpoint=" + tried.call)["requests"].toArray();
        // Shows that the order reached the service although its giver had left before it arrived.
        QVERIFY(!requests.isEmpty());
        if (tried.call != "floor") // the service refuses staff whom it doesn't see in its media room
            QCOMPARE(requests.first()["status"], 200);
    }

private:
    // The first three are ways to leave, each reaching further than the one before. Seen is none:
    // it stands for View where the result shows in the room, and addWays() makes no row of it.
    enum Way { View, Room, Account, Seen };

    // Makes three rows of each deed, such as "gift, and leave the room", so the 15 deeds of a
    // member give 45.
    static void addWays(const QStringList &deeds)
    {
        QTest::addColumn<QString>("deed");
        QTest::addColumn<int>("way");
        const std::pair<Way, const char *> ways[] = {{View, "the view"}, {Room, "the room"}, {Account, "the account"}};
        for (const QString &deed : deeds) {
            for (const auto &[way, name] : ways)
                QTest::addRow("%s, and leave %s", qPrintable(deed), name) << deed << int(way);
        }
    }

    static void slowDown(RoomWorld &world)
    {
        // The request needs 100 ms to get there and its answer 9900 ms to return, ten seconds
        // together. As the tests leave without turning the clock first, they do so before the
        // order has even arrived.
        world.http.travel = [&clock = world.clock](ScriptedHttp::Way way) {
            return clock.sleep(way == ScriptedHttp::There ? 100ms : 9900ms);
        };
    }

    // What the user reads from now on.
    static std::shared_ptr<QStringList> listen(RoomWorld &world)
    {
        // Shared by the caller and the connection, so the list grows while the caller holds it.
        // Notices that just say that something is under way are left out, as they don't tell how
        // it ended.
        const auto heard = std::make_shared<QStringList>();
        connect(&world.notices, &Notices::shown, &world.notices, [heard, &notices = world.notices] {
            if (!notices.isBusy())
                *heard << notices.text();
        });
        return heard;
    }

    // For View nothing is left to do, as the caller has already closed the view. A change of
    // account includes leaving the room, which has to come first, while the former user is still
    // signed in.
    void leave(ServedWorld &world, Way way)
    {
        if (way != View)
            world.room.leaveRoom();
        if (way != Account)
            return;
        world.changes.setAccount(storeSession(world.session, service(), "james")); // as the program does it
        world.notices.forgetFormerUser();
    }

    // Turns the clock until all answers have come, and somewhat longer.
    void checkEnd(RoomWorld &world, Way way, const QStringList &heard, const std::function<void()> &step = [] {})
    {
        // Copies of what was told so far. The parameter refers to a list that goes on growing, and
        // cutting off the old length leaves what came after the leaving.
        const QStringList before = heard, dialogs = world.dialogs.shown;
        bool isSettled = false;
        // Waits beside the loop below, which turns the clock that the answers need.
        world.flows.run([&]() -> Task<> {
            co_await world.changes.allSettled();
            isSettled = true;
        });
        // The count goes down only once all has settled. A deed with a single request settles
        // after about ten turns, and sixty more follow to catch news that comes late.
        for (int rest = 60; rest > 0; rest -= isSettled ? 1 : 0) {
            world.clock.advance(1s);
            step();
            // Lets real events through, such as the service's replies, which the turned clock
            // doesn't bring about.
            QTest::qWait(1);
        }
        const QStringList told = heard.mid(before.size()) + world.dialogs.shown.mid(dialogs.size());
        // A dialog counts as news just as a notice does. Whoever is still signed in must have read
        // something, and after a change of account there must be nothing to read.
        if (way != Seen)
            QVERIFY2(told.isEmpty() == (way == Account), qPrintable(told.join(u'\n')));
        QCOMPARE(service().problems(), QJsonArray());
    }

    DevService &service() { return m_trials.service; }

    // Holds the one service and the folder that all tests share, so each trial begins by putting
    // the service back in order.
    StaffTrials m_trials;
};

QTEST_MAIN(LeavingAtOnceTest)
#include "test_leaving_at_once.moc"
