// Polls in a room. The test plays the other members.
#include "activities/Polls.h"
#include "base/Assets.h"
#include "support/Places.h"
#include "support/RoomWorld.h"

#include <QTest>

using namespace std::chrono_literals;

namespace {

// Layla is the local user, because her id is the identity in the token. The other three enter the
// room as participants: Omar and Sara with a role whose polls are accepted, Ali as a plain member
// whose polls are not. So a test can send the same message from both sides of that line.
const QString omar = "user_9_77", sara = "user_8_77", ali = "user_2_77", layla = "user_7_77";

// A room in which Layla sits with the Polls object under test. Messages of the others go in
// through receive(), which hands them to the scripted media. What the program answers is read from
// sent(), from the poll's own state and from the scripted dialogs. Time passes only when a test
// advances the clock, so closing, fading and retrying happen at exact moments.
struct PollWorld : RoomWorld {
    explicit PollWorld(int role = roles::admin, Permissions permissions = Permission::CanSendPoll)
    {
        // This reply has to be in place before enter(), as it gives the local user the role and
        // permissions that the test has chosen.
        replies["generate_token"] = {
            {"token", "a.b.c"}, {"identity", layla}, {"tp", role}, {"member_permissions", permissions.toInt()}};
        const auto metadata = [](int role) { return QString(R"({"tp":%1})").arg(role); };
        enter({{.identity = omar, .name = "Omar", .metadata = metadata(roles::blueSupervisor)},
               {.identity = sara, .name = "Sara", .metadata = metadata(roles::blueSupervisor)},
               {.identity = ali, .name = "Ali", .metadata = metadata(roles::member)}});
        // Drops whatever was sent on the way in, so that sent("poll_create").value(0) and the
        // sizes compared later concern the test's own steps.
        media().sent.clear();
    }

    RoomPoll &poll() { return *polls.poll(); }

    // Entries of "more" replace those with the same key, since insert() overwrites. So record("b",
    // {{"allowMultiple", true}}) keeps the question, the three options and the 30 seconds and adds
    // one entry, while passing "options" swaps the list.
    static QJsonObject record(const QString &id, const QJsonObject &more = {})
    {
        QJsonObject poll{
            {"id", id}, {"question", "Tea?"}, {"options", QJsonArray{"Yes", "No", "Later"}}, {"durationSeconds", 30}};
        for (const QString &key : more.keys())
            poll.insert(key, more[key]);
        return poll;
    }
    void receive(const QString &sender, const QString &type, const QJsonObject &content)
    {
        QJsonObject message = content;
        message.insert("type", type);
        media().receive(message, "floor_control", sender);
    }
    void ask(const QString &id, const QJsonObject &more = {}, const QString &sender = omar)
    {
        receive(sender, "poll_create", {{"poll", record(id, more)}});
    }
    // A vote that is added has no "action" at all; a withdrawn one says "remove". The option is an
    // index from 0, and it goes out unchecked, so that tests can send 3 or -1 too.
    void vote(const QString &sender, int option, const QString &id = "a", bool remove = false)
    {
        QJsonObject message{{"pollId", id}, {"optionIndex", option}};
        if (remove)
            message.insert("action", "remove");
        receive(sender, "poll_vote", message);
    }
    // Gives one number for each option of the current poll, in their order. The length counts in a
    // comparison, too: a poll with two options can equal {1, 1} but never {1, 1, 0}.
    QList<int> tally()
    {
        QList<int> votes;
        for (int option = 0; option < poll().poll().options.size(); ++option)
            votes << poll().poll().votes.of(option);
        return votes;
    }

    // Opens the dialog for a new poll, as staff do.
    void start()
    {
        // The answer is queued before the dialog is opened. Its spaces are deliberate: " Tea? "
        // has to be sent as "Tea?", and of the three options the blank one has to vanish, which
        // leaves "Yes" and "No".
        dialogs.answers["NewPollDialog"] << QVariant(QVariantMap{{"question", " Tea? "},
                                                                 {"options", QStringList{"Yes", " ", " No "}},
                                                                 {"allowMultiple", false},
                                                                 {"durationSeconds", 45}});
        openers.open("new_poll");
    }

    // As a member it is built after the RoomWorld base, whose ui, sounds and room it takes, and
    // before the constructor's body, so it is already there when enter() runs. It is also
    // destroyed before that base.
    Polls polls{ui, sounds, room};
};

} // namespace

// Qt Test runs the private slots one after the other and feeds a test from the slot of the same
// name with "_data". A test builds its own PollWorld, so polls, votes and the clock never carry
// over from one to the next.
class PollsTest : public QObject
{
    Q_OBJECT

private Q_SLOTS:
    void initTestCase() { assets::setFolder(places::assets()); }

    void staffMayAsk_data()
    {
        QTest::addColumn<int>("role");
        QTest::addColumn<Permissions>("permissions");
        QTest::addColumn<bool>("mayAsk");
        const Permissions all = defaultPermissionMask(roles::master), toAsk = Permission::CanSendPoll;
        QTest::newRow("admin") << roles::admin << toAsk << true;
        // Takes away this single right and leaves the others, which shows that the right itself
        // decides and not the role alone. The next row shows the reverse: the right is no use to a
        // member.
        QTest::newRow("admin without the right") << roles::admin << (all & ~toAsk) << false;
        QTest::newRow("member with the right") << roles::member << toAsk << false;
        QTest::newRow("master") << roles::master << all << true;
    }
    void staffMayAsk()
    {
        QFETCH(int, role);
        QFETCH(Permissions, permissions);
        PollWorld world(role, permissions);
        // QTEST compares with the "mayAsk" column of the current row.
        QTEST(world.openers.offers("new_poll"), "mayAsk");
        QVERIFY(!world.openers.offers("running_poll"));
        world.ask("a"); // members who can only vote return to the poll through another door
        // While a poll runs, one of the two entries is offered and not both: new_poll to those who
        // may ask, running_poll to the rest.
        QCOMPARE(world.openers.offers("running_poll"), !world.openers.offers("new_poll"));
        // The mute takes new_poll away from staff as well, so in all rows running_poll has to step
        // in as the way back to the poll.
        world.room.mutes()->setOwn(MuteStatus::kindsNamed("chat"), {.isOn = true}); // he may still vote
        QVERIFY(!world.openers.offers("new_poll") && world.openers.offers("running_poll"));
    }

    void ownPollRunsOut()
    {
        PollWorld world;
        world.start();
        const QJsonObject sent = world.sent("poll_create").value(0)["poll"].toObject();
        QCOMPARE(sent["question"], "Tea?");
        QCOMPARE(sent["options"], (QJsonArray{"Yes", "No"}));
        // The id is made of the creation time and the creator's id, so the test can't know it
        // beforehand and reads it from the message before it lets Ali vote.
        QCOMPARE(sent["id"], QString::number(sent["createdAt"].toInteger()) + "_" + layla);
        QCOMPARE(world.dialogs.open, QStringList{"PollVotingView"});

        const QString id = sent["id"].toString();
        world.vote(ali, 1, id);
        world.poll().choose(0);
        QCOMPARE(world.tally(), (QList{1, 1}));
        world.clock.advance(44s);
        // The poll was made for 45 seconds. After 44 a vote still counts; the next second closes
        // it and sends both the closing message and the results, without a click.
        QVERIFY(world.poll().canVote());
        world.clock.advance(1s);
        QCOMPARE(world.sent("poll_close").size(), 1);
        const QJsonObject results = world.sent("poll_results").value(0)["poll"].toObject();
        // Votes travel as lists of user ids under the option's index, written as text. An option
        // is thus tied to its voters and not just to a number.
        QCOMPARE(results["votes"], (QJsonObject{{"0", QJsonArray{layla}}, {"1", QJsonArray{ali}}}));
        QVERIFY(results["isClosed"].toBool());
        world.clock.advance(200ms); // the results open when the voting dialog has faded out
        QCOMPARE(world.dialogs.open, QStringList{"PollResultsView"});
        QCOMPARE(world.dialogs.latest["totalVoters"], 2);
    }

    void votesMoveAndAreWithdrawn()
    {
        PollWorld world;
        world.ask("a");
        QCOMPARE(world.player.played.last(), "mention.wav");
        world.vote(ali, 0);
        world.vote(ali, 2);
        world.vote(ali, 3);
        world.vote(ali, -1);
        world.vote(ali, 1, "other");
        world.vote(layla, 1); // the user's own vote comes back
        // Ali's first vote moves from option 0 to 2, as this poll allows one choice. Options 3 and
        // -1 lie outside 0 to 2, "other" is not the running poll, and Layla's vote from outside is
        // ignored. That leaves {0, 0, 1}.
        QCOMPARE(world.tally(), (QList{0, 0, 1}));
        // The numbers stay hidden until the user has voted, even though Ali's vote is already
        // counted.
        QVERIFY(!world.poll().isTallyShown());
        world.poll().choose(1);
        world.poll().choose(1);
        // Choosing the same option twice in a poll with one choice neither withdraws the vote nor
        // sends it again.
        QCOMPARE(world.sent("poll_vote").size(), 1);
        world.poll().choose(0);
        QCOMPARE(world.tally(), (QList{1, 0, 1}));
        QVERIFY(world.poll().isTallyShown());

        world.ask("b", {{"allowMultiple", true}});
        QVERIFY(!world.poll().isTallyShown());
        world.vote(ali, 0, "b");
        world.vote(ali, 1, "b");
        world.poll().choose(1);
        world.poll().choose(2);
        world.poll().choose(1);
        QCOMPARE(world.sent("poll_vote").last()["action"], "remove");
        // Ali has 0 and 1. Layla took 1 and 2 and then gave 1 back, as a second click withdraws a
        // vote where several are allowed. So each option has one vote, while totalVoters() counts
        // two people and not three votes.
        QCOMPARE(world.tally(), (QList{1, 1, 1}));
        QCOMPARE(world.poll().totalVoters(), 2);
        world.vote(ali, 0, "b", true);
        QCOMPARE(world.tally(), (QList{0, 1, 1}));
    }

    void onlyWhoMayIsObeyed()
    {
        PollWorld world;
        world.ask("a", {}, ali);
        world.ask("");
        world.ask("a", {{"options", QJsonArray()}});
        world.ask("a", {{"options", "Yes"}});
        // None of these may start a poll: one from a plain member, one with an empty id, one
        // without options, and one whose options are a text and not a list.
        QVERIFY(!world.poll().isActive());
        world.ask("a", {{"options", QJsonArray{"1", "2", "3", "4", "5"}}}, sara); // more than the dialog allows
        QVERIFY(!world.poll().isActive());
        world.clock.advance(1min); // a member can ask only three times in half a minute
        world.ask("a");
        world.vote(ali, 0);
        world.ask("a"); // again
        // The repeated poll has the id of the running one. It must not start afresh, or Ali's vote
        // would be lost.
        QCOMPARE(world.tally(), (QList{1, 0, 0}));
        world.receive(ali, "poll_close", {{"pollId", "a"}});
        QVERIFY(world.poll().canVote());
        // Sara did not create this poll, so her results don't end it, whether they name the
        // running poll or another. Yet her closing message further down is obeyed, as soon as it
        // has the right id.
        world.receive(sara, "poll_results", {{"poll", world.record("a")}});
        world.receive(sara, "poll_results", {{"poll", world.record("old")}});
        QVERIFY(world.poll().isActive());
        world.receive(sara, "poll_close", {{"pollId", "old"}});
        QVERIFY(world.poll().canVote());
        world.receive(sara, "poll_close", {{"pollId", "a"}});
        QVERIFY(!world.poll().canVote());
        world.vote(ali, 1); // too late
        QCOMPARE(world.tally(), (QList{1, 0, 0}));
    }

    // A vote may arrive just when the poll closes, and others may count differently. So everybody shows the creator's
    // numbers.
    void creatorTellsTheTally()
    {
        PollWorld world;
        world.ask("a");
        world.vote(ali, 0);
        const QJsonObject results = world.record("a", {{"votes", QJsonObject{{"1", QJsonArray{ali, sara}}}}});
        world.receive(omar, "poll_results", {{"poll", results}});
        // The creator's votes replace the local ones. Were they added to Ali's earlier vote, the
        // result would be {1, 2, 0}.
        QCOMPARE(world.tally(), (QList{0, 2, 0}));
        world.clock.advance(200ms);
        // The same results arrive twice, but their dialog may open just once.
        world.receive(omar, "poll_results", {{"poll", results}});
        world.clock.advance(200ms);
        QCOMPARE(world.dialogs.shown.count("PollResultsView"), 1);

        // Who has missed a poll sees its results, too. Votes under a key that is no number count for the first option,
        // as in the other programs.
        world.receive(ali, "poll_results", {{"poll", world.record("b")}});
        world.clock.advance(200ms);
        QCOMPARE(world.dialogs.shown.count("PollResultsView"), 1);
        world.receive(omar, "poll_results",
                      {{"poll", world.record("b", {{"votes", QJsonObject{{"x", QJsonArray{ali}}}}})}});
        world.clock.advance(200ms);
        QCOMPARE(world.dialogs.shown.count("PollResultsView"), 2);
        QCOMPARE(world.tally(), (QList{1, 0, 0}));
    }

    void endsWithoutItsCreator()
    {
        PollWorld world;
        world.ask("a", {{"createdAt", world.clock.msSinceEpoch() - 60'000}}); // by the creator's clock, which is slow
        // Judged by createdAt, this poll would have ended half a minute ago. It still gets its 30
        // seconds, counted from its arrival.
        QCOMPARE(world.poll().remainingSeconds(), 30);
        world.vote(ali, 0);
        world.media().removeParticipant(omar);
        // The poll's 30 seconds are over, but it waits ten more for word from its creator. At 40
        // seconds it ends by itself and shows the votes counted here.
        world.clock.advance(39s);
        QVERIFY(world.poll().isActive());
        QVERIFY(world.openers.offers("new_poll") && !world.openers.offers("running_poll"));
        world.clock.advance(1s);
        QVERIFY(!world.poll().isActive());
        world.clock.advance(200ms);
        QCOMPARE(world.dialogs.latest["totalVoters"], 1);
        world.receive(omar, "poll_results", {{"poll", world.record("a")}});
        // The creator's results come after the poll has ended here. They hold no votes and must
        // not wipe out what has been shown.
        QCOMPARE(world.tally(), (QList{1, 0, 0}));
        world.start();
        QVERIFY(world.poll().isActive() && world.poll().isOwn());
    }

    // A question hides nothing for good: the poll's card stays while it runs, and that of its results until somebody
    // clicks it. Results open by themselves only while people know what they are about.
    void givesWayToAQuestion()
    {
        PollWorld world;
        bool isAsked = false;
        // The flag is captured by reference, so the test can start and end a question by setting
        // it. The dialogs follow when the clock moves on, hence the steps of a second.
        world.dialogs.isAsked = [&] { return isAsked; };
        const auto cards = [&] {
            QStringList texts;
            for (const QVariant &card : world.dialogs.waiting())
                texts << card.toMap()["text"].toString();
            return texts;
        };
        world.ask("a");
        QCOMPARE(world.dialogs.open, QStringList{"PollVotingView"});
        isAsked = true;
        world.clock.advance(1s);
        QCOMPARE(world.dialogs.open, QStringList());
        QCOMPARE(cards(), QStringList{world.texts.text("poll.is_here")});
        // A click on the card opens the poll although the question is still there, and the next
        // ticks must not close it again.
        world.dialogs.call(world.dialogs.waiting()[0].toMap()["id"].toInt());
        world.clock.advance(5s);
        QCOMPARE(world.dialogs.open, QStringList{"PollVotingView"}); // he wants it now

        world.receive(omar, "poll_results", {{"poll", world.record("a")}});
        world.clock.advance(50s);
        QCOMPARE(world.dialogs.open, QStringList());
        isAsked = false;
        world.clock.advance(1s);
        // The results are 51 seconds old when the question has gone, and still open without a
        // click.
        QCOMPARE(world.dialogs.open, QStringList{"PollResultsView"});
        isAsked = true;
        world.clock.advance(10s);
        isAsked = false;
        world.clock.advance(10min);
        QCOMPARE(world.dialogs.open, QStringList());
        // This time the question lasts until the results are over a minute old. From then on they
        // stay behind their card, even ten minutes later with nothing in the way.
        QCOMPARE(cards(), QStringList{world.texts.text("poll.results_are_here")});
        world.dialogs.call(world.dialogs.waiting()[0].toMap()["id"].toInt());
        QCOMPARE(world.dialogs.open, QStringList{"PollResultsView"});
    }

    // Their messages cross, so each program gets the polls in another order. All must end with the same one.
    void severalAskAtTheSameMoment()
    {
        PollWorld world;
        const auto ask = [&](const QString &id, int later, const QString &sender) {
            world.ask(id, {{"createdAt", world.clock.msSinceEpoch() + later}}, sender);
        };
        world.start();
        ask("earlier", -1, omar);
        // The poll made a millisecond before the own one loses and the one made a millisecond
        // after wins, whatever the order of arrival. That rule gives all programs the same poll.
        QVERIFY(world.poll().isOwn());
        ask("later", 1, sara);
        ask("earlier", -1, omar);
        QCOMPARE(world.poll().poll().id, "later");
        world.clock.advance(10s);
        ask("by a slow clock", -60'000, omar);
        // Ten seconds later the creation time no longer decides. Otherwise a member whose clock is
        // a minute slow could not replace a poll.
        QCOMPARE(world.poll().poll().id, "by a slow clock");
    }

    // Who was away gets the poll late, and has only the rest of its time.
    void lateIsBetterThanNever()
    {
        PollWorld world;
        const auto receive = [&](const QString &id, int age) {
            world.receive(omar, "poll_create", {{"poll", PollWorld::record(id)}, {"age", age}});
        };
        receive("over", 30'000);
        QVERIFY(!world.poll().isActive());
        receive("late", 20'000);
        // The age is in milliseconds and is taken off the duration: 30 - 20 leaves 10 seconds.
        // With an age of 30'000 nothing is left, so that poll never starts.
        QCOMPARE(world.poll().remainingSeconds(), 10);
        receive("earlier", 27'000);
        // This one still had three seconds, but it began before the poll that is running and so
        // doesn't replace it.
        QCOMPARE(world.poll().poll().id, "late");
    }

    void whatIsNotSentIsTakenBack()
    {
        PollWorld world;
        const auto wasTold = [&](const char *key) { return world.notices.text() == world.texts.text(key); };
        world.media().failure = Failure{Failure::Offline};
        world.start();
        QVERIFY(wasTold("poll.not_sent"));
        QVERIFY(!world.poll().isActive());
        // The form opens again with what the user has written.
        QCOMPARE(world.dialogs.open, QStringList{"NewPollDialog"});
        QCOMPARE(world.dialogs.latest["draft"].toMap()["question"], " Tea? ");

        world.media().failure.reset();
        // Whether the user may ask is checked again when he submits the form, not just when it
        // opens. Here he is muted in between, and after that he loses his role; either way he is
        // told why, and the form is there again.
        world.room.mutes()->setOwn(MuteStatus::kindsNamed("chat"), {.isOn = true}); // while he is writing
        world.dialogs.answer("NewPollDialog", world.dialogs.latest["draft"]);
        QVERIFY(wasTold("error.muted_chat"));
        world.room.mutes()->setOwn(MuteStatus::kindsNamed("chat"), {});
        world.room.localUser()->setRole(roles::member, Permission::CanSendPoll);
        world.dialogs.answer("NewPollDialog", world.dialogs.latest["draft"]);
        QVERIFY(wasTold("poll.forbidden"));
        QCOMPARE(world.dialogs.open, QStringList{"NewPollDialog"});
        world.room.localUser()->setRole(roles::admin, Permission::CanSendPoll);
        world.start();
        world.poll().choose(0);
        world.media().failure = Failure{Failure::Offline};
        world.poll().choose(1);
        QVERIFY(wasTold("poll.vote_not_sent"));
        // The vote had moved to the second option. When it can't be sent it goes back to the
        // first, so the tally shows what the others have.
        QCOMPARE(world.tally(), (QList{1, 0}));
        world.poll().closePoll();
        // A closing message that fails is kept and tried again. Until it is out, the poll stays
        // open for votes, as it does for everybody else; two seconds later it has been closed.
        QVERIFY(world.poll().isSending() && world.poll().canVote());
        world.media().failure.reset();
        world.clock.advance(2s);
        // Closed is not finished: the poll remains active until its results are shared.
        QVERIFY(!world.poll().canVote() && world.poll().isActive());
        world.poll().sharePollResults();
        QVERIFY(!world.poll().isActive());
        QCOMPARE(world.sent("poll_results").size(), 1);
    }
};

// Makes a main() without a GUI application. The include after it is needed because a class with
// Q_OBJECT is declared in this source file.
QTEST_GUILESS_MAIN(PollsTest)
#include "test_polls.moc"
