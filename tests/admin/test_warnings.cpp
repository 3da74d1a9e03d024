// Warnings: who may write one, what is sent, and what its writer is told.
#include "AdminWorld.h"
#include "base/Assets.h"
#include "support/Places.h"

#include <QTest>

using namespace std::chrono_literals;

// A world in which the dialog for warning Ali is already open. By default its writer has root's
// rights and Ali is a member, so a test that cares about neither can send at once.
struct Writer : AdminWorld {
    explicit Writer(const QJsonObject &grant = grantOf(roles::root), int roleOfAli = roles::member)
        : AdminWorld(grant, roleOfAli)
    {
        // The text is all that submitUserWarning() takes, so the target must come from this
        // opening.
        openers.open("warn_member", {{"identity", ali}});
    }

    // Sends the warning. Returns "sent", "unrecorded", or the key of the error that its writer reads.
    QString send(const QString &text = "Please be kind")
    {
        bool isSent = false;
        // Ends the connection when send() returns. Tests call send() repeatedly on one world, and
        // an older lambda would write to an isSent that is gone.
        const QObject context;
        QObject::connect(warnings.sending(), &Sending::done, &context, [&] { isSent = true; });
        warnings.submitUserWarning(text);
        clock.advance(8s);
        // The signal comes in both cases, so only the notice tells an unrecorded warning from a
        // recorded one.
        if (isSent)
            return notices.text() == texts.text("warning.unrecorded", {{"name", "Ali"}}) ? "unrecorded" : "sent";
        for (const char *key : {"forbidden", "invalid_text", "too_many", "send_failed", "gone", "muted", "unseen"}) {
            const QString error = texts.text(QStringLiteral("warning.") + QLatin1String(key), {{"name", "Ali"}});
            if (warnings.sending()->errorText() == error)
                return key;
        }
        // Matches no expectation, so an error text that isn't listed above fails the test.
        return "nothing";
    }

    qsizetype requests() const { return calls.count("send_warning.php"); }
};

class WarningsTest : public QObject
{
    Q_OBJECT

private Q_SLOTS:
    // QTest runs this before the other slots, so the folder is set before a world is built.
    void initTestCase() { assets::setFolder(places::assets()); }

    void goesToOneAlone()
    {
        // Not the default root, so that senderTp below shows the writer's own role.
        Writer world(grantOf(roles::blueSupervisor));
        // The service answers with another text than it was asked with, so the test can see that
        // the member gets the service's one.
        world.replies["send_warning.php"] = {{"success", true}, {"text", "Please be ****"}};
        // The spaces at both ends and the direction mark U+202E must be gone from the request.
        QCOMPARE(world.send("  Please be\u202E kind "), "sent");
        QCOMPARE(world.asked("send_warning.php")["text"], "Please be kind");
        QCOMPARE(world.asked("send_warning.php")["target_tp"], roles::member);
        const auto &sent = world.media().sent;
        const auto &warning = *std::find_if(sent.begin(), sent.end(),
                                            [](const auto &each) { return each.message["type"] == "user_warning"; });
        QCOMPARE(warning.to, QStringList{ali});
        QCOMPARE(warning.message["text"], "Please be ****");
        QCOMPARE(warning.message["senderTp"], roles::blueSupervisor);
    }

    void tellsWhyNot_data()
    {
        QTest::addColumn<QJsonObject>("reply");
        QTest::addColumn<QString>("told");
        const auto row = [](const char *name, const QJsonObject &reply, const char *told) {
            QTest::newRow(name) << reply << told;
        };
        // The reason may stand in "error" or in "code". The last row has neither and gets the
        // general text.
        row("too many", {{"error", "rate_limited"}}, "too_many");
        row("not allowed", {{"success", false}, {"code", "unauthorized"}}, "forbidden");
        row("bad words", {{"error", "invalid_text"}}, "invalid_text");
        row("unknown", {{"success", false}}, "send_failed");
    }
    void tellsWhyNot()
    {
        QFETCH(QJsonObject, reply);
        Writer world;
        world.replies["send_warning.php"] = reply;
        QTEST(world.send(), "told");
        QCOMPARE(world.told(), QStringList());
        // The dialog stays open after a refusal.
        QCOMPARE(world.dialogs.open, QStringList{"WarnUserDialog"});
    }

    // The service may have counted the warning although its answer was lost. So it isn't sent there again, and she reads it.
    void isSentOnce()
    {
        Writer world;
        world.isServiceAway = true;
        QCOMPARE(world.send(), "unrecorded");
        QCOMPARE(world.requests(), 1);
        QCOMPARE(world.told(), QStringList{"user_warning"});
    }

    // The service records each warning, so it is only asked when the member can read it.
    void isNotRecordedWhenNobodyReadsIt()
    {
        Writer gone;
        // He leaves after the dialog has opened, so sending has to look again whether he is there.
        gone.media().removeParticipant(ali);
        QCOMPARE(gone.send(), "gone");
        Writer muted;
        muted.room.mutes()->setOwn(MuteStatus::kindsNamed("chat"), {.isOn = true});
        QCOMPARE(muted.send(), "muted");
        // Closes the dialog from the constructor, so that the list below can only hold one that
        // the second opening brought.
        muted.dialogs.answer("WarnUserDialog", std::nullopt);
        muted.openers.open("warn_member", {{"identity", ali}}); // he isn't even asked for the text
        QVERIFY(muted.dialogs.open.isEmpty());
        QCOMPARE(gone.requests() + muted.requests(), 0);
    }

    void tellsThatSheNeverReadIt()
    {
        for (const bool isWriterGone : {true, false}) {
            Writer world;
            // Holds the answer back until late.set(), so that somebody can leave while the request
            // is under way.
            const Eventual<> late;
            world.http.arrival = late;
            world.warnings.submitUserWarning("Please");
            if (isWriterGone)
                world.room.leaveRoom();
            else
                world.media().removeParticipant(ali);
            late.set();
            const QString unseen = world.texts.text("warning.unseen", {{"name", "Ali"}});
            // A writer who has left the room reads it as a notice, one who is still there as the
            // dialog's error.
            QCOMPARE(isWriterGone ? world.notices.text() : world.warnings.sending()->errorText(), unseen);
        }
    }

    void fitsItsLength()
    {
        // Spaces at the ends don't count: these 202 characters pass as 200, while 201 letters
        // fail. Only blanks count as no text.
        QVERIFY(Warnings::isWarningTextValid(QString(200, 'a') + "  "));
        QVERIFY(!Warnings::isWarningTextValid(QString(201, 'a')));
        QVERIFY(!Warnings::isWarningTextValid(" \n "));
    }

    // The roles' numbers (base/Roles.h) are no ranks: an admin, 2, stands above the supervisors, 4 and 5.
    void needsARankAboveOrBeside()
    {
        using namespace roles;
        // Equal roles may warn each other in the rows for members and green supervisors, but not
        // visitors. Between the supervisors it goes one way, from blue to green.
        for (const auto &[own, target, isOffered] : {std::tuple{visitor, visitor, false},
                                                     {member, visitor, true},
                                                     {member, member, true},
                                                     {member, blueSupervisor, false},
                                                     {admin, greenSupervisor, true},
                                                     {femaleAdmin, admin, false},
                                                     {blueSupervisor, greenSupervisor, true},
                                                     {blueSupervisor, admin, false},
                                                     {greenSupervisor, blueSupervisor, false},
                                                     {greenSupervisor, greenSupervisor, true},
                                                     {root, master, true}}) {
            AdminWorld world(grantOf(own), target);
            QCOMPARE(world.openers.offers("warn_member", {{"identity", ali}}), isOffered);
        }
    }

    void hasItsLimits()
    {
        // Each send() takes 8 seconds, so the first five warnings go out at 0, 8, 16, 32 and 40
        // seconds, with refusals at 24 and 48.
        Writer world;
        const auto warn = [&](const QString &whom) {
            world.openers.open("warn_member", {{"identity", whom}});
            return world.send();
        };
        for (int i = 0; i < 3; ++i)
            QCOMPARE(warn(ali), "sent");
        QCOMPARE(warn(ali), "too_many"); // his program would drop a fourth one
        for (int i = 3; i < 5; ++i)
            QCOMPARE(warn(omar), "sent");
        QCOMPARE(warn(omar), "too_many");
        // The two refused warnings never reached the service.
        QCOMPARE(world.requests(), 5);
        world.clock.advance(1min);
        for (int i = 5; i < 20; ++i) {
            // With the 8 seconds of send() they are 23 seconds apart, too slow for the short
            // limits, so only the long one is left to fill.
            world.clock.advance(15s);
            QCOMPARE(warn(i % 2 ? ali : omar), "sent");
        }
        world.clock.advance(1min);
        QCOMPARE(world.send(), "too_many"); // 20 in ten minutes
        // Now 829 seconds have passed since the first warning. The ten sent up to second 223 are
        // older than ten minutes, which makes room again.
        world.clock.advance(5min);
        QCOMPARE(world.send(), "sent");
    }

    void tellsTheResultWhenTheDialogIsClosed()
    {
        Writer world;
        const Eventual<> late;
        world.http.arrival = late;
        world.warnings.submitUserWarning("Please");
        QVERIFY(world.warnings.sending()->isRunning());
        // Only the first request is held back; later ones are answered as usual.
        world.http.arrival.reset();
        world.openers.open("warn_member", {{"identity", omar}}); // the next one
        late.set();
        QCOMPARE(world.told(), QStringList{"user_warning"});
        // The late result must not touch the dialog that is now open for Omar.
        QVERIFY(!world.warnings.sending()->isRunning() && world.warnings.sending()->errorText().isEmpty());
        QCOMPARE(world.notices.text(), world.texts.text("warning.sent", {{"name", "Ali"}}));
    }
};

// Needs no display, as it starts a QCoreApplication. The moc file is included because the class
// with Q_OBJECT stands in a .cpp file.
QTEST_GUILESS_MAIN(WarningsTest)
#include "test_warnings.moc"
