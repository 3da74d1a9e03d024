// Whatever happens to an answer on its way, the screen, the message to the user and the service must agree in the end.
// One table has all that can be changed with gifts and activities, over the real media engine and the stand-in service.
#include "GiftParts.h"
#include "activities/SoundLibrary.h"
#include "base/Assets.h"
#include "base/Identity.h"
#include "platform/media/MediaEngine.h"
#include "support/LivePerson.h"
#include "support/Places.h"
#include "support/ScriptedFilePicker.h"
#include "support/Tone.h"

#include <QTemporaryDir>
#include <QTest>

using namespace std::chrono_literals;

namespace {

// The rows only give roses, so that even after many of them Omar's balance hardly moves; palaces
// are what Camille gives him beforehand, to have something to redeem.
constexpr int rose = 1, palace = 10; // the stand-in service's numbers for these gifts

// One user with the whole program behind him. Bases are built in the order in which they are
// named, so LivePerson is complete when GiftParts gets it, and the members below may use what both
// of them offer.
struct Member : LivePerson, GiftParts {
    Member(DevService &service, MediaRooms rooms, const QString &account)
        : LivePerson(service, std::move(rooms), account), GiftParts(static_cast<LivePerson &>(*this))
    {
        // This can't move into a base, as the library is a member and exists only once both bases
        // are built.
        room.addFeature(library);
        gifts.wentToBackground(); // nobody waits for celebrations
    }

    // It must stay above the library, whose constructor takes it: members are built in the order
    // of their declaration.
    ScriptedFilePicker files;
    SoundLibrary library{ui, api, session, files, room};
};

// One thing the user can do, with two ways of reading its result. The test compares served and
// shown as they are, so both must give the same kind of value and be equal whenever nothing is
// under way. A deed counts as done when served differs from what it was before, so act has to
// change that value each time; prepare sees to it where the state left by an earlier row could
// prevent this.
struct Deed {
    const char *call;
    std::function<void()> act;
    std::function<QVariant()> served; // the value on the service
    std::function<QVariant()> shown; // the value on the screen
    QStringList failures; // the keys of what may be said when it wasn't done
    std::function<void()> prepare = {};
};

// The service is told to send this text with a refusal. Finding it on the screen shows that the
// service's own words reached the user, so it counts as a failure told for every deed.
const QString reason = QStringLiteral("لا، هذا غير ممكن الآن");

} // namespace

class LiveAnswersTest : public QObject
{
    Q_OBJECT

private Q_SLOTS:
    // Brings everything to the state from which each row can start: both are in the room, Omar has
    // earnings, his own and Camille's showcases are loaded, he may play songs and has one. The
    // rows share this state and change it as they go.
    void initTestCase()
    {
        assets::setFolder(places::assets());
        LivePerson::setTalkTime(m_service, 3600);
        m_engine = std::make_unique<MediaEngine>(places::data(), m_clock);
        m_omar = std::make_unique<Member>(m_service, m_engine->rooms(), "omar");
        m_camille = std::make_unique<Member>(m_service, m_engine->rooms(), "camille");
        QVERIFY(m_omar->enter("Omar"));
        QVERIFY(m_camille->enter("Camille"));
        QTRY_VERIFY(m_omar->room.participants()->find(m_camille->identity()));
        QTRY_COMPARE(m_omar->wallet.sendBalance(), 50'000);

        // Her balance is raised first, so that she can pay for five palaces.
        m_service.control("POST", "gifts", {{"account", "camille"}, {"balance", 100'000}});
        // Given one by one, since isOnItsWay() asks by gift and receiver and couldn't tell two
        // palaces for Omar apart. The six rows of the redemption ask for 5300 each, 31'800 in all,
        // out of what these gifts earn him.
        for (int given = 1; given <= 5; ++given) {
            m_camille->sending.sendGift(palace, m_omar->identity(), "Omar");
            QTRY_VERIFY(!m_camille->sending.isOnItsWay(palace, m_omar->identity()));
        }
        m_service.control("POST", "showcases/free"); // else he couldn't redeem these earnings for a week
        m_omar->openers.open("gift_showcase");
        QTRY_VERIFY(!m_omar->dialogs.latest.isEmpty());
        // Taken from the dialog that the opener has just shown. The pointer is kept, because each
        // row clears dialogs.latest.
        m_own = m_omar->dialogs.latest["showcase"].value<GiftShowcase *>();
        // Camille's showcase as Omar sees it: it is built from his parts but with her identity, so
        // following her here is his deed.
        m_others = std::make_unique<GiftShowcase>(m_omar->needs, m_omar->showcases, m_omar->redemption,
                                                  GiftShowcases::Person{.identity = m_camille->identity()}, "Omar");
        QTRY_VERIFY(m_own->isKnown() && m_others->isKnown() && m_omar->redemption.wallet());

        writeTones(m_folder.filePath("song.wav"), 300, {440}); // it doesn't end by itself
        // The picker's choice is set before the library opens, as addSong() further down has
        // nobody to pick a file.
        m_omar->files.choice = m_folder.filePath("song.wav");
        m_omar->openers.open("sound_library");
        m_omar->room.floor()->requestOrToggleFloor();
        QTRY_VERIFY(m_omar->library.isKnown() && m_omar->library.canPlay());
        // This first song gives the play, stop and pause rows their row 0.
        addSong();
        QTRY_COMPARE(m_omar->library.rows()->count(), 1);
    }
    void cleanupTestCase()
    {
        // Asked while both are still there, after all rows, so a complaint of the service about
        // any request fails the run even if its row passed.
        QCOMPARE(m_service.problems(), QJsonArray());
        // Goes before Omar, as it was made with references to his parts.
        m_others.reset();
        m_camille.reset();
        m_omar.reset();
    }

    // Crosses nine deeds with six faults, which makes 54 rows such as "gift, lost". Only the
    // deed's name goes into the row; the test looks up its functions again.
    void screenWordsAndServiceAgree_data()
    {
        QTest::addColumn<QString>("deed");
        QTest::addColumn<QJsonObject>("fault");
        // Both refusals carry the same body. The first comes without an error status of its own,
        // the second with one, so the program has to notice the refusal either way.
        const QJsonObject no{{"success", false}, {"message", reason}};
        const QList<std::pair<const char *, QJsonObject>> faults{
            // devservice/README.md explains their keys
            {"refused", {{"unhandled", true}, {"reply", no}, {"times", 1}}},
            {"refused by status", {{"error", "not_now"}, {"reply", no}, {"times", 1}}},
            {"lost", {{"swallow", "drop"}, {"times", 1}}},
            {"lost three times", {{"swallow", "drop"}, {"times", 3}}},
            {"somebody's page", {{"front", 502}, {"times", 1}}},
            {"somebody's pages", {{"front", 404}, {"times", 3}}},
        };
        for (const QString &deed : deeds().keys()) {
            for (const auto &[name, fault] : faults)
                QTest::addRow("%s, %s", qPrintable(deed), name) << deed << fault;
        }
    }
    // Does one deed under one fault and waits until everything is at rest. The deed may succeed or
    // fail; what counts is that the screen shows what the service has, and that the user is told
    // of a failure exactly when nothing was done.
    void screenWordsAndServiceAgree()
    {
        QFETCH(const QString, deed);
        QFETCH(QJsonObject, fault);
        const Deed is = deeds()[deed];
        if (is.prepare)
            is.prepare();
        // The screen has to catch up with the service first, else a difference left by the row
        // before would be taken for this deed's result.
        const QVariant before = is.served();
        QTRY_COMPARE(is.shown(), before);
        // Old words must go before the deed, as words() can't tell an earlier failure from a new
        // one.
        m_omar->notices.showSnackBar({});
        m_omar->dialogs.latest.clear();

        // Set only now, after prepare, because prepare may use the same call and would use up the
        // fault.
        fault.insert("endpoint", is.call);
        m_service.control("POST", "faults", fault);
        m_omar->clock.setSpeed(5); // the program waits a while before it asks again
        is.act();
        const Deadline limit;
        QVariant served, shown;
        bool isTold = false, isDone = false;
        // Each condition can be wrong for a moment: the service may have the change before the
        // screen does, or the words may come late. With a refused gift the balance stays, so
        // isDone is false and the loop goes on until isTold is true; with a gift that was paid
        // although its answer was lost, isDone is true and nothing may be said. When the time runs
        // out, the checks below report what didn't agree.
        do {
            QTest::qWait(20);
            served = is.served();
            shown = is.shown();
            isDone = served != before;
            isTold = saysItFailed(is.failures);
        } while ((isBusy() || served != shown || isDone == isTold) && !limit.hasExpired());
        // Both are undone before the checks, since a failing check leaves the function at once,
        // and an unused fault or a fast clock would then spoil the next row.
        m_omar->clock.setSpeed(1);
        m_service.control("DELETE", "faults");
        QCOMPARE(shown, served);
        QVERIFY2(isDone != isTold, qPrintable(words()));
        // Asked after every deed, as a redemption changes the wallet too, and the others must
        // leave it alone.
        QTRY_COMPARE(m_omar->wallet.sendBalance(), balance());
    }

private:
    // The map is built once and its functions run later. They may still use omar then, because it
    // is a reference to the member m_omar; songFailures is a local, so it is copied into the map
    // and must not be used inside a function. An unknown balance is shown as -1, which no real
    // balance equals.
    const QMap<QString, Deed> &deeds()
    {
        const auto &omar = m_omar;
        const QStringList songFailures{"user_songs.server_error", "user_songs.network_error", "user_songs.stop_failed"};
        static const QMap<QString, Deed> all{
            {"gift",
             {.call = "gifts/send",
              .act = [&] { omar->sending.sendGift(rose, m_camille->identity(), "Camille"); },
              .served = [&] { return QVariant(balance()); },
              .shown = [&] { return QVariant(omar->wallet.sendBalance().value_or(-1)); },
              .failures = {"gifts.send_failed"}}},
            {"redemption",
             {.call = "gifts/redeem",
              .act = [&] { omar->redemption.redeemEarnings("gift", 5300); },
              .served = [&] { return QVariant(earnings()); },
              .shown = [&] { return QVariant(omar->redemption.wallet()->availableEarnings); },
              .failures = {"gifts.showcase.redemption_failed"}}},
            {"follow",
             {.call = "gifts/showcase/social",
              .act = [&] { m_others->people()->follow(); },
              .served = [&] { return QVariant(showcaseOf(*m_camille).social.isFollowing); },
              .shown = [&] { return QVariant(m_others->people()->isFollowing()); },
              .failures = {"gifts.showcase.social.failed"}}},
            {"privacy", // a switch that couldn't be saved stays as he wants it
             {.call = "gifts/showcase/privacy",
              .act =
                  [&] {
                      // Switches the wall and saves. If it was off and the saving fails, the
                      // switch stays on and the failure is said, so shown gives on != told, which
                      // is off, as on the service. If it succeeds, nothing is said and shown is
                      // on.
                      m_own->setPrivacy(0, !isWallOn());
                      m_own->savePrivacy();
                  },
              .served = [&] { return QVariant(showcaseOf(*omar).privacySettings->showReceivedWall); },
              .shown = [&] { return QVariant(isWallOn() != saysItFailed({"gifts.showcase.privacy_failed"})); },
              .failures = {"gifts.showcase.privacy_failed"},
              .prepare =
                  [&] {
                      // Shown turns round while a failure is on the screen, so an old one would
                      // make the comparison before the deed fail.
                      omar->notices.showSnackBar({});
                      m_own->reload(); // this keeps his unsaved change, so it is taken back
                      QTRY_VERIFY(m_own->mayChangePrivacy());
                      // Puts the switch back to what the service has, so that the deed's change is
                      // a real one.
                      m_own->setPrivacy(0, showcaseOf(*omar).privacySettings->showReceivedWall);
                  }}},
            {"song added",
             {.call = "upload_user_song",
              .act = [&] { addSong(); },
              .served = [&] { return QVariant(songs()); },
              .shown = [&] { return QVariant(omar->library.rows()->count()); },
              .failures = {"user_songs.upload_failed", "user_songs.server_error"}}},
            {"song deleted",
             {.call = "delete_user_song",
              .act =
                  [&] {
                      // The answer is laid ready before the choice, since deleting asks through a
                      // ConfirmDialog.
                      omar->dialogs.answers["ConfirmDialog"] = {QVariant(true)};
                      omar->library.rows()->choose(1, "delete");
                  },
              .served = [&] { return QVariant(songs()); },
              .shown = [&] { return QVariant(omar->library.rows()->count()); },
              .failures = {"user_songs.delete_failed", "user_songs.server_error"},
              .prepare =
                  [&] {
                      // Row 1 must exist to be deleted, and row 0 must remain for the other deeds.
                      // The upload has to be over, or the count could still change during the
                      // deed.
                      addSong();
                      QTRY_VERIFY(omar->library.rows()->count() > 1 && !omar->library.isUploading());
                  }}},
            {"song played",
             {.call = "play_user_song",
              .act = [&] { omar->library.rows()->choose(0, "play"); },
              .served = [&] { return QVariant(isHeard()); },
              .shown = [&] { return QVariant(omar->library.ownSong()->isPlaying()); },
              .failures = songFailures,
              .prepare = [&] { setPlaying(false); }}},
            {"song stopped",
             {.call = "stop_user_song",
              .act = [&] { omar->library.ownSong()->stopUserSong(); },
              .served = [&] { return QVariant(isHeard()); },
              .shown = [&] { return QVariant(omar->library.ownSong()->isPlaying()); },
              .failures = songFailures,
              .prepare = [&] { setPlaying(true); }}},
            {"song paused",
             {.call = "pause_user_song",
              .act = [&] { omar->library.ownSong()->toggleUserSongPaused(); },
              .served = [&] { return m_service.control("POST", "songs", inRoom)["is_running"].toVariant(); },
              .shown = [&] { return QVariant(!omar->library.ownSong()->isPaused()); },
              .failures = songFailures,
              .prepare =
                  [&] {
                      // Stopped first, because setPlaying(true) does nothing to a song that counts
                      // as playing, and an earlier row may have left it paused. The toggle would
                      // then resume it instead.
                      setPlaying(false);
                      setPlaying(true);
                  }}},
        };
        return all;
    }

    // Returns all that the user reads at the moment.
    QString words() const { return m_omar->notices.text() + u'\n' + m_omar->dialogs.latest["text"].toString(); }
    bool saysItFailed(const QStringList &keys) const
    {
        const QString said = words();
        const auto isSaid = [&](const QString &key) { return said.contains(m_omar->texts.text(key)); };
        return said.contains(reason) || std::ranges::any_of(keys, isSaid);
    }
    // Asks for all deeds, not just the current one, so nothing left from before can change the
    // values while they are compared. A redemption of unclear outcome counts as busy, as the
    // program is still finding out about it.
    bool isBusy() const
    {
        const SoundLibrary &library = m_omar->library;
        return m_omar->sending.isOnItsWay(rose, m_camille->identity()) || m_omar->redemption.isRunning() ||
               m_omar->redemption.isUnclear() || m_others->people()->isBusy() || m_own->isSavingPrivacy() ||
               library.ownSong()->isBusy() || library.isUploading();
    }

    qint64 balance() { return m_service.control("GET", "gifts")["balances"].toObject()["omar"].toInteger(); }
    qint64 earnings()
    {
        return m_service.control("GET", "showcases?account=omar")["wallet"]
            .toObject()["available_earnings"]
            .toInteger();
    }
    bool isHeard() { return m_service.control("POST", "songs", inRoom)["owner"].isString(); }
    // Goes past the library and asks the service itself, so the count doesn't depend on what the
    // library believes. It uses another call than the ones that get a fault, and so doesn't use
    // one up.
    int songs()
    {
        const QString token = wait(m_omar->session.readSessionToken());
        const QJsonObject whose{{"session_token", token}};
        const ApiReply reply = wait(m_omar->api.postJson(m_omar->addresses.buildApiUrl("get_user_songs"), whose));
        return int(reply.json["songs"].toArray().size());
    }
    // The question is asked as Omar, whoever the person is, so isFollowing in Camille's profile
    // tells whether he follows her.
    ShowcaseProfile showcaseOf(const Member &person)
    {
        const GiftShowcases::Person whose{.userId = userIdFromIdentity(person.identity()).value_or(0)};
        return wait(m_omar->showcases.fetchGiftShowcase(whose, GiftShowcases::Newest));
    }
    bool isWallOn() const { return m_own->privacy().first().toMap()["isOn"].toBool(); }
    void addSong()
    {
        // Counts attempts, not songs that arrived, so no name comes twice even after a failed
        // upload.
        m_omar->dialogs.answers["TextDialog"] = {QVariant("Song " + QString::number(++m_songs))};
        m_omar->library.addSong();
    }
    // The same choice starts and stops the song, so it is made only if the state is the wrong one.
    // Waiting until the song is no longer busy keeps this call out of the way of the fault that
    // follows.
    void setPlaying(bool isWanted)
    {
        OwnSong &song = *m_omar->library.ownSong();
        if (song.isPlaying() != isWanted)
            m_omar->library.rows()->choose(0, "play");
        QTRY_COMPARE(song.isPlaying(), isWanted);
        QTRY_VERIFY(!song.isBusy());
    }

    static inline const QJsonObject inRoom{{"room_number", LivePerson::roomNumber}};

    // Members are destroyed from the last to the first, so the service, the clock and the engine
    // outlive the people who use them.
    DevService m_service;
    QTemporaryDir m_folder;
    int m_songs = 0;
    SystemClock m_clock;
    std::unique_ptr<MediaEngine> m_engine;
    std::unique_ptr<Member> m_omar;
    std::unique_ptr<Member> m_camille;
    GiftShowcase *m_own = nullptr;
    std::unique_ptr<GiftShowcase> m_others;
};

QTEST_GUILESS_MAIN(LiveAnswersTest)
#include "test_live_answers.moc"
