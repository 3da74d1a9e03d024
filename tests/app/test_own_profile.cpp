// The user sees and changes his own profile.
#include "WalkFixture.h"

#include <QTest>

using namespace std::chrono_literals;

// Opens the user's own profile from the room, changes it and checks the result on screen or at the
// service. openEditor() signs in, enters the room and opens the editor; openAgain() does only the
// last part, for a user who is already in the room. The tests cover saving and discarding text,
// losing the room, failing requests, the photos, and the choice of background and picture. Faults
// are set at the service before the step that is to meet them.
class OwnProfileTest : public WalkFixture
{
    Q_OBJECT

private Q_SLOTS:
    void tellsOfHimself_data() { addLooks(); }
    void tellsOfHimself()
    {
        QFETCH(Look, look);
        Walk walk(m_service);
        openEditor(walk, look, "layla", "ليلى");
        walk.see("معلمة لغة عربية");
        walk.save("own-profile");
        // The click gives the field the focus, but may put the cursor anywhere in the text. End
        // makes sure that the addition goes behind the last word.
        walk.click("معلمة لغة عربية");
        walk.press(Qt::Key_End);
        walk.type(" ونحو");
        walk.save("own-profile-texts");
        walk.click(walk.text("profile.save.save_all"));
        walk.see(walk.text("profile.success.saved"));
        walk.save("own-profile-saved");
        walk.click(walk.text("profile.save.ok"));

        // The saved text is in the profile as others see it.
        walk.click(walk.text("profile.header.close_tooltip"));
        // openAgain() waits for this same title. Without this line it could take the editor that
        // is still closing for the new one.
        walk.seeNoMore(walk.text("profile.header.title"));
        openAgain(walk, "ليلى");
        walk.see("معلمة لغة عربية ونحو");
    }

    void asksBeforeItLosesWhatIsWritten_data() { addLooks(); }
    void asksBeforeItLosesWhatIsWritten()
    {
        QFETCH(Look, look);
        Walk walk(m_service);
        openEditor(walk, look, "layla", "ليلى");
        const QString title = walk.text("profile.header.title");
        walk.click("معلمة لغة عربية");
        walk.press(Qt::Key_End);
        walk.type(" ونحو");
        walk.clickAt({20, 20}); // a click beside the panel closes it
        walk.see(walk.text("common.unsaved_title"));
        walk.save("own-profile-unsaved");
        walk.click(walk.text("common.unsaved_stay"));
        walk.seeNoMore(walk.text("common.unsaved_title"));
        walk.see("معلمة لغة عربية ونحو");
        // Escape is the second way to close the editor and has to lead to the same question as the
        // click beside the panel.
        walk.press(Qt::Key_Escape);
        walk.click(walk.text("common.unsaved_leave"));
        walk.seeNoMore(title);

        openAgain(walk, "ليلى");
        walk.see("معلمة لغة عربية");
        walk.clickAt({20, 20});
        walk.seeNoMore(title); // he has changed nothing, so he isn't asked
    }

    void goesOnWhenTheRoomIsLost()
    {
        Walk walk(m_service);
        openEditor(walk, {"ar"}, "layla", "ليلى");
        walk.click("معلمة لغة عربية");
        walk.press(Qt::Key_End);
        walk.type(" ونحو");
        // The connection goes while the text is still unsaved. The editor has to outlive the room,
        // and saving has to work from the list of rooms too.
        walk.mediaRooms.last()->becomeDisconnected(MediaRoom::ConnectionLost);
        walk.see(walk.text("login.menu.options_tooltip")); // the list of rooms
        walk.save("own-profile-room-lost");
        walk.click(walk.text("profile.save.save_all"));
        walk.see(walk.text("profile.success.saved"));
    }

    void offersToLoadItAgain()
    {
        Walk walk(m_service);
        // Set before the editor opens, so that its first read fails. It counts for one request
        // only, so the retry below gets a real answer.
        m_service.control("POST", "faults", {{"endpoint", "get_registered_name"}, {"status", 500}, {"times", 1}});
        openEditor(walk, {"fr", false, {800, 600}}, "layla", "ليلى");
        walk.see(walk.text("profile.error.load_failed"));
        // Nothing has been loaded, so there is nothing that could be saved, and the button must
        // not be offered.
        QVERIFY(!walk.find(walk.text("profile.header.save_tooltip")));
        walk.save("own-profile-failed");
        walk.click(walk.text("common.retry"));
        walk.see("معلمة لغة عربية");
        walk.save("own-profile-small");

        // The service turns out to be gone after he has closed the editor, so nobody can tell whether it was saved.
        m_service.control("POST", "faults",
                          {{"endpoint", "/kit/update_profile.php"}, {"swallow", "drop"}, {"times", 3}});
        const QString profile = "get_registered_name"; // can still be read before the save, but not afterwards
        // A delay of 0 ms changes nothing, but uses up one request. The test counts on the faults
        // being taken in the order they are set: one read passes, and the next nine get status
        // 500.
        m_service.control("POST", "faults", {{"endpoint", profile}, {"delay_ms", 0}, {"times", 1}});
        m_service.control("POST", "faults", {{"endpoint", profile}, {"status", 500}, {"times", 9}});
        walk.click(walk.text("profile.header.save_tooltip"));
        // Closes the editor right after the click on save, without waiting for the result. The
        // message about the outcome therefore has to appear outside the editor.
        walk.click(walk.text("profile.header.close_tooltip"));
        walk.seeNoMore(walk.text("profile.header.title"));
        walk.seeInTime(walk.text("error.outcome_unknown")); // after the last try
        walk.save("own-profile-not-saved");
    }

    void showsHisPhotos_data() { addLooks(); }
    void showsHisPhotos()
    {
        QFETCH(Look, look);
        Walk walk(m_service);
        openEditor(walk, look, "layla", "ليلى");
        walk.click(walk.text("profile.tabs.photos"));
        walk.see(walk.text("profile.gallery.delete"));
        walk.save("own-photos");
        // The file is laid ready before the click, because the program asks for it as soon as he
        // adds a photo.
        walk.files.choice = places::assets() + "/background/bgs13.png";
        walk.click(walk.text("profile.gallery.add_title"));
        walk.see(walk.text("profile.success.image_uploaded"));
        walk.click(walk.text("profile.save.ok"));
        QCOMPARE(photos(), 4);
        walk.save("own-photos-added");
        // Deletes one photo in each round and compares what remains at the service: 3, 2, 1 and at
        // last 0, where the gallery has to say that it is empty.
        for (int left = 3; left >= 0; --left) {
            walk.click(walk.text("profile.gallery.delete"));
            walk.see(walk.text("profile.gallery.delete_confirm"));
            if (left == 3)
                walk.save("own-photos-delete");
            // Answers the question from the keyboard: Tab moves the focus to the button that
            // confirms, and Return presses it.
            walk.press(Qt::Key_Tab);
            walk.press(Qt::Key_Return);
            walk.see(walk.text("profile.gallery.delete_success"));
            walk.click(walk.text("profile.save.ok"));
            QCOMPARE(photos(), left);
        }
        walk.see(walk.text("profile.gallery.empty"));
        walk.save("own-photos-none");
    }

    void choosesHowHeLooks_data() { addLooks(); }
    void choosesHowHeLooks()
    {
        QFETCH(Look, look);
        Walk walk(m_service);
        openEditor(walk, look, "omar", "عمر الشامي");
        walk.see(walk.text("profile.name_bg.title"));
        walk.save("own-premium");
        walk.click(walk.text("profile.name_bg.picker_title"));
        walk.see(walk.text("profile.name_bg.number", {{"n", 14}}));
        walk.save("own-backgrounds");
        walk.click(walk.text("profile.name_bg.number", {{"n", 14}}));
        // Choosing a background closes the picker, so its number must disappear before the test
        // goes on to the picture.
        walk.seeNoMore(walk.text("profile.name_bg.number", {{"n", 14}}));
        walk.files.choice = places::assets() + "/background/bgs13.png";
        walk.click(walk.text("profile.image.change_title"));
        walk.see(walk.text("profile.image.existing_photo"));
        walk.save("own-picture-source");
        walk.click(walk.text("profile.image.from_gallery"));
        walk.see(walk.text("profile.image.upload_success"));
        walk.click(walk.text("profile.save.ok"));
        walk.save("own-premium-changed");
    }

private:
    // The name serves twice: it is typed when he enters the room, and openAgain() then clicks it
    // there to reach his own menu. It waits for the room's menu button in between, since the name
    // can only be clicked once he is inside.
    static void openEditor(Walk &walk, const Look &look, const QString &account, const QString &name)
    {
        walk.startSignedIn(look, account);
        walk.click("ديوان القصيد");
        walk.see(walk.text("login.profile.name_hint"));
        walk.type(name);
        walk.press(Qt::Key_Return);
        walk.see(walk.text("room.menu.tooltip"));
        openAgain(walk, name);
    }
    // Needs the room on view and the editor closed, since the title it waits for at the end would
    // otherwise be there already.
    static void openAgain(Walk &walk, const QString &name)
    {
        walk.click(name);
        walk.click(walk.text("participants.local.manage_profile"));
        walk.see(walk.text("profile.header.title"));
    }

    // Asks the service itself, with a client of its own, so the count doesn't depend on what the
    // program shows. The user name is fixed, so it only serves tests that are signed in as layla.
    // A reply without "images" counts as 0.
    qsizetype photos()
    {
        NetworkHttpClient http;
        const HttpReply reply =
            wait(http.send({.address = QUrl(m_service.origin() + "/api/get_profile_gallery?user_name=ليلى"),
                            .headers = {{"X-App-Key", DevService::appKey}}}));
        return decodeJson(reply.body)["images"].toArray().size();
    }
};

QTEST_MAIN(OwnProfileTest)
#include "test_own_profile.moc"
