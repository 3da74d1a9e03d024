// Profiles as people see them: a full one with photos, an empty one, and missing ones.
#include "WalkFixture.h"

#include <QTest>

using namespace std::chrono_literals;

// Enters a room with simulated participants and opens their profiles by clicking their names.
// enter() starts the program and puts four people into the room; both tests sign in first and then
// build on it. looksAround() goes through a full profile, one with a very long name, a bare one
// and one that isn't found. keepsWhatHeWrites() stays with one photo and tries its comment field,
// up to the question that is asked before unsaved text is lost.
class LookingAtProfilesTest : public WalkFixture
{
    Q_OBJECT

    static void enter(Walk &walk)
    {
        walk.start();
        walk.clock.advance(1s);
        walk.enterRoom();
        // Uses the media room made last, so it has to come after enterRoom(). The id goes into the
        // identity: 1202 gives "user_1202_77".
        const auto add = [&](int id, const char *name, const char *type) {
            const QString metadata = QString(R"({"is_registered": true, "RT": "%1"})").arg(type);
            walk.mediaRooms.last()->addParticipant(
                {.identity = QString("user_%1_77").arg(id), .name = name, .metadata = metadata});
        };
        add(1202, "عمر الشامي", "P");
        add(5001, "أبو فيصل", "P");
        add(5003, "سلمان القحطاني", "R");
        add(5010, "سارة", "R");
    }

private Q_SLOTS:
    void looksAround_data()
    {
        addLooks();
        QTest::newRow("french-small") << Look{"fr", false, {800, 600}};
    }
    void looksAround()
    {
        QFETCH(Look, look);
        Walk walk(m_service);
        walk.beSignedIn(look);
        enter(walk);
        walk.click("عمر الشامي");
        walk.click(walk.text("participants.quick.profile"));
        walk.see(walk.text("profile.view.my_message"));
        walk.see("45"); // his followers
        walk.save("profile");
        walk.click(walk.text("profile.view.tab_info"));
        walk.see(walk.text("profile.field.real_name"));
        walk.save("profile-info");
        walk.click(walk.text("profile.view.tab_photos"));
        walk.click("سهرة الخميس 1");
        walk.see("كانت سهرة لا تُنسى 🎉");
        walk.save("profile-photo");
        // The first Escape closes only the single photo, so the other photos are seen again. The
        // second one closes the profile, which frees the list for the next name.
        walk.press(Qt::Key_Escape);
        walk.see("سهرة الخميس 5");
        walk.save("profile-photos");
        walk.press(Qt::Key_Escape);

        walk.click("أبو فيصل");
        walk.click(walk.text("participants.quick.profile"));
        walk.click(walk.text("profile.view.tab_info"));
        walk.see("عبدالعزيز بن فيصل بن عبدالرحمن آل سعيد الدوسري");
        walk.save("profile-long-name");
        walk.press(Qt::Key_Escape);
        walk.click("سلمان القحطاني");
        walk.click(walk.text("participants.quick.profile"));
        walk.see(walk.text("profile.view.no_message"));
        walk.save("profile-bare");
        walk.press(Qt::Key_Escape);
        walk.click("سارة");
        walk.click(walk.text("participants.quick.profile"));
        walk.see(walk.text("profile.view.not_found"));
        walk.save("profile-expired");
    }

    // A letter that is typed beyond the limit is dropped, not the end of the text. He is asked before he loses it.
    void keepsWhatHeWrites()
    {
        Walk walk(m_service);
        walk.beSignedIn();
        enter(walk);
        walk.click("عمر الشامي");
        walk.click(walk.text("participants.quick.profile"));
        walk.click(walk.text("profile.view.tab_photos"));
        walk.click("سهرة الخميس 1");
        walk.see("🔥");
        // Looked up before the first click: afterwards the comment holds the same character, and a
        // search by text could find that instead of the button.
        const QQuickItem *emoji = walk.find("🔥");
        walk.click("🔥");
        // QTest moves its mouse time on by the double-click interval after each release, to keep
        // clicks apart. Taking back all but 100 ms makes Qt see a double click.
        QTest::lastMouseTimestamp -= QTest::mouseDoubleClickInterval - 100; // a fast second click writes another one
        QTest::mouseClick(emoji->window(), Qt::LeftButton, {},
                          emoji->mapToScene(emoji->boundingRect().center()).toPoint());
        walk.see("🔥🔥");
        // Selects both flames, so that the typed text replaces them and its length is exactly 501.
        walk.press(Qt::Key_A, Qt::ControlModifier);
        const QString written(501, u'a');
        walk.type(written);
        walk.press(Qt::Key_Return);
        walk.see(walk.text("common.too_long", {{"count", 1}}));
        walk.see(written); // not without its end
        walk.mediaRooms.last()->becomeDisconnected(MediaRoom::ConnectionLost); // the profile stays open
        walk.see(walk.text("login.menu.options_tooltip"));
        const QString question = walk.text("common.unsaved_title");
        walk.clickAt({20, 20}); // beside the panel
        walk.see(question);
        walk.save("profile-comment-unsaved");
        walk.click(walk.text("common.unsaved_stay"));
        walk.seeNoMore(question);
        walk.see(written);
        // Choosing to stay has settled nothing for later: the next attempt to close asks again.
        walk.press(Qt::Key_Escape);
        walk.click(walk.text("common.unsaved_leave"));
        walk.see("سهرة الخميس 5"); // back among his photos
        walk.press(Qt::Key_Escape);
        walk.seeNoMore("سهرة الخميس 5");
    }
};

QTEST_MAIN(LookingAtProfilesTest)
#include "test_looking_at_profiles.moc"
