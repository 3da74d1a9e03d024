// The user changes his own profile. The test is the service, whose short keys readUserProfile() explains. "ALK" is the
// key with which the owner changes his profile.
#include "ProfileParts.h"
#include "base/Assets.h"
#include "base/Roles.h"
#include "profile/ProfileEditor.h"
#include "support/Places.h"
#include "support/RoomWorld.h"
#include "support/ScriptedFilePicker.h"
#include "support/Wait.h"

#include <QImage>
#include <QTemporaryDir>

namespace {

// The editor runs against scripted replies, and the tests look at what it sends, shows and tells.
// EditorWorld puts the replies in place and enters the room; a test then changes them, opens the
// editor and reads the recorded requests. A reply changed while the editor is open plays the part
// of another device, or of a service that knows more than the screen. The clock is scripted as
// well, so waiting times pass only when a test advances it. The last test needs nothing but a
// ProfileForm.
const QJsonObject layla{{"display_name", "Layla"},
                        {"google_id", "g7"},
                        {"ALK", "key"},
                        {"RT", "P"},
                        {"RNM", "  Layla H. "},
                        {"GND", "F"},
                        {"BDT", "a secret"},
                        {"MOD", "Coffee first"},
                        {"name_bg", "r12.png"},
                        {"created_at", "2024-03-05 10:00:00"},
                        {"is_active", 1}};

// The token and the profile carry the same key, which makes this profile the user's own. Both
// replies must be there before enter(), which signs him in with them.
struct EditorWorld : RoomWorld, ProfileParts {
    EditorWorld() : ProfileParts(static_cast<RoomWorld &>(*this))
    {
        replies["generate_token"] = {{"token", "a.b.c"},      {"identity", "user_7_77"},  {"tp", roles::member},
                                     {"is_registered", true}, {"registration_type", "P"}, {"registration_alk", "key"}};
        replies["get_registered_name"] = {{"success", true}, {"data", layla}};
        showPhotos({});
        enter();
        // A real picture is written, since the editor has to read the file that the picker names.
        QImage(40, 30, QImage::Format_RGB32).save(folder.filePath("a.png"));
        files.choice = folder.filePath("a.png");
        // One answer is used up each time the sheet opens, so there are two for tests that choose
        // twice.
        dialogs.answers["ProfilePictureSheet"] = {"gallery", "gallery"};
    }

    // This changes only what the service will answer next. An open editor keeps its photos until
    // it asks again. The ids 1 and 2 give the files 1.png and 2.png.
    void showPhotos(const QList<int> &ids)
    {
        QJsonArray images;
        for (const int id : ids)
            images << QJsonObject{{"id", id}, {"filename", QString("%1.png").arg(id)}};
        replies["get_profile_gallery"] = {{"success", true}, {"images", images}};
    }

    void open() { openers.open("profile_editor"); }
    // An empty object means that no save was sent, and tests compare with it to prove just that.
    QJsonObject lastSaved() const
    {
        const QList<HttpRequest> sent = requestsTo("update_profile.php");
        return sent.isEmpty() ? QJsonObject() : decodeJson(sent.last().body).toObject();
    }
    QList<HttpRequest> requestsTo(const QString &call) const
    {
        QList<HttpRequest> found;
        for (const HttpRequest &request : http.requests) {
            // The slash keeps out calls whose longer names merely end in the same letters.
            if (request.address.path().endsWith(u'/' + call))
                found << request;
        }
        return found;
    }
    // A dialog that is still listed as open hides later notices and keeps its old text. So tests
    // clear dialogs.open before they try a second time.
    QString told() const // in a dialog, and while the editor is closed in a notice
    {
        return dialogs.open.contains("ConfirmDialog") ? dialogs.latest["text"].toString() : notices.text();
    }

    QTemporaryDir folder;
    ScriptedFilePicker files;
    ProfileEditor editor{needs, files, room};
};

} // namespace

class ProfileEditorTest : public QObject
{
    Q_OBJECT

private Q_SLOTS:
    void initTestCase() { assets::setFolder(places::assets()); }

    void isForRegisteredNames()
    {
        EditorWorld world;
        QVERIFY(world.openers.offers("profile_editor"));
        world.replies["generate_token"].remove("registration_type");
        // What is offered depends on the token's reply, so he has to enter again for the change to
        // count.
        world.enter();
        QVERIFY(!world.openers.offers("profile_editor"));
    }

    // The service may leave out whose profile it is.
    void knowsTheOwnProfileByItsKey()
    {
        EditorWorld world;
        QJsonObject profile = layla;
        profile.remove("google_id");
        profile.remove("id");
        // An empty key is accepted, as the service may leave it out, and so is his own. Only a
        // different key shows that the profile is somebody else's.
        for (const char *key : {"", "key", "another"}) {
            profile["ALK"] = key;
            world.replies["get_registered_name"]["data"] = profile;
            world.open();
            QCOMPARE(world.editor.isKnown(), QByteArray(key) != "another");
        }
    }

    // A field that the user hasn't changed is saved as the service has it, also when he has changed it on another
    // device since he opened the editor.
    void keepsWhatHeHasNotTouched()
    {
        EditorWorld world;
        // Only the service's reply changes here. The form still shows what it loaded before.
        const auto changeElsewhere = [&](const char *code, const char *text) {
            QJsonObject now = world.replies["get_registered_name"]["data"].toObject();
            now[code] = text;
            world.replies["get_registered_name"]["data"] = now;
        };
        world.open();
        QVERIFY(world.editor.isKnown());
        // The spaces around an entered text are dropped: "Tea first" is what must be sent.
        world.editor.form()->enter("MOD", "  Tea first ");
        changeElsewhere("LIV", "Rabat");
        world.editor.saveProfile();
        // A save sends the whole set of fields. MOD comes from the form and LIV from the other
        // device. Fields that the profile lacks, such as CNT, are sent as empty texts, and the
        // untouched RNM keeps its spaces.
        QJsonObject expected{{"ALK", "key"}, {"MOD", "Tea first"}, {"LIV", "Rabat"}};
        for (const char *code :
             {"GND", "RNM", "BDT", "CNT", "RSP", "WRK", "ABT", "FCB", "TWT", "TIKTOK", "INST", "name_bg"})
            expected[code] = layla[code].toString();
        QCOMPARE(world.lastSaved(), expected);
        QCOMPARE(world.told(), world.texts.text("profile.success.saved"));

        // After the save, MOD counts as untouched again. So "Water" from the other device wins
        // over the "Tea first" that he entered earlier.
        changeElsewhere("MOD", "Water");
        world.editor.form()->enter("WRK", "Pilot");
        world.editor.saveProfile();
        expected["MOD"] = "Water";
        expected["WRK"] = "Pilot";
        QCOMPARE(world.lastSaved(), expected);
    }

    void readsTheProfileOnlyWhenItIsSaved()
    {
        EditorWorld world;
        world.open();
        // Answers are held back until arrival.set(), so the save is still under way when reload()
        // is called.
        const Eventual<> arrival = world.http.arrival.emplace();
        world.editor.saveProfile();
        const auto requests = world.http.requests.size();
        world.editor.reload();
        QCOMPARE(world.http.requests.size(), requests);
        arrival.set();
        QVERIFY(world.editor.isKnown());
        // The profile is read after the save, so the form ends with what was stored and not with
        // an older state.
        QVERIFY(world.http.requests.last().address.path().endsWith("get_registered_name"));
    }

    void showsTheGenderAsAWord_data()
    {
        QTest::addColumn<QString>("entered");
        QTest::addColumn<QString>("saved");
        QTest::newRow("untouched") << "" << "F";
        // Case and spaces at the end don't matter: "homme " is recognised as the French word and
        // saved as "M". Words that aren't recognised are saved as they were entered.
        QTest::newRow("in the user's language") << "homme " << "M";
        QTest::newRow("as the service writes it") << "m" << "M";
        QTest::newRow("in his own words") << "secret" << "secret";
    }
    void showsTheGenderAsAWord()
    {
        QFETCH(QString, entered);
        EditorWorld world;
        // The language must be set before the editor opens, since the form turns "F" into "Femme"
        // when it shows the profile.
        world.texts.setLocale("fr");
        world.open();
        QCOMPARE(world.editor.form()->text("GND"), "Femme");
        if (!entered.isEmpty())
            world.editor.form()->enter("GND", entered);
        world.editor.saveProfile();
        QTEST(world.lastSaved()["GND"].toString(), "saved");
    }

    // Saving replaces the whole profile. So it must not be possible before the profile is loaded.
    void savesNothingThatHasNotCome()
    {
        EditorWorld world;
        world.isServiceAway = true;
        world.open();
        // A minute is long enough for the attempts to load to be given up, and only then is there
        // an error to show.
        world.clock.advance(std::chrono::minutes(1));
        QCOMPARE(world.editor.errorText(), world.texts.text("profile.error.load_failed"));
        world.isServiceAway = false;
        // The service is back, but the form has nothing loaded. Saving now would replace the
        // stored profile with empty fields, so nothing may be sent until reload() has worked.
        world.editor.saveProfile();
        QCOMPARE(world.lastSaved(), QJsonObject());
        world.editor.reload();
        QVERIFY(world.editor.isKnown());
        world.editor.saveProfile();
        QCOMPARE(world.lastSaved()["RNM"], layla["RNM"]);

        // Otherwise lastSaved() would find the successful save from above.
        world.http.requests.clear();
        world.isServiceAway = true;
        world.editor.saveProfile();
        world.clock.advance(std::chrono::minutes(1));
        // Saving first reads the profile again to fill in untouched fields. When that read fails,
        // no update is sent.
        QCOMPARE(world.lastSaved(), QJsonObject());
        QVERIFY2(world.told().contains(world.texts.text("error.internet_issue")), qPrintable(world.told()));
    }

    void tellsAlsoWhenTheEditorIsClosed()
    {
        EditorWorld world;
        // There is one answer for each of the two times the editor is opened. As it closes at
        // once, the result has to be told in a notice.
        world.dialogs.answers["ProfileEditorScreen"] = {std::nullopt, std::nullopt}; // closed at once
        world.replies["update_profile.php"] = {{"success", false}, {"error", "Too many changes " + QString(200, 'x')}};
        world.open();
        world.editor.form()->enter("MOD", "Tea first");
        world.editor.saveProfile();
        // A long reason is cut to 100 characters and gets three dots. "Too many changes " has 17,
        // so 83 of the 200 letters remain.
        QCOMPARE(world.told(), "Too many changes " + QString(83, 'x') + "...");
        world.open();
        QCOMPARE(world.editor.form()->text("MOD"), "Tea first"); // he needn't write it again
        QVERIFY(world.editor.form()->hasChanged());
        world.replies.remove("update_profile.php");
        world.editor.saveProfile();
        QCOMPARE(world.told(), world.texts.text("profile.success.saved"));
        // One request failed and one succeeded. A refusal isn't tried again without the user.
        QCOMPARE(world.requestsTo("update_profile.php").size(), 2);
    }

    void showsTheRoomHisNewPicture()
    {
        EditorWorld world;
        world.replies["upload_profile_image"] = {{"success", true}, {"filename", "new.jpg"}};
        world.open();
        world.editor.pickAndUploadProfilePicture();
        QTRY_COMPARE(world.editor.pictureAddress(), "https://tavu.example/profile/profiles_photos/new.jpg");
        // The others in the room learn the new address from this message, so it must name the
        // stored picture and not the local file.
        QCOMPARE(world.sent("floor").last()["avatar"].toString(), world.editor.pictureAddress());
        QVERIFY(world.editor.pickedPicture().isEmpty());
        // value(0) gives an empty request if none was sent, so the checks below fail instead of
        // reading past the end. The file sent has a .jpg name although a.png was chosen.
        const QByteArray form = world.requestsTo("upload_profile_image").value(0).body;
        for (const char *part : {"name=\"ALK\"", "name=\"google_id\"", "name=\"profile_image\"", ".jpg\""})
            QVERIFY2(form.contains(part), part);
    }

    // The service has stored the photo, but its answer is lost. Then the service is away for a while.
    void sendsAPhotoOnce()
    {
        EditorWorld world;
        world.showPhotos({1, 2});
        world.open();
        // The usual answers are kept, so that only the upload is treated differently.
        const auto answer = world.http.answer;
        world.http.answer = [&](const HttpRequest &request) {
            if (!request.address.path().endsWith("upload_gallery_image"))
                return answer(request);
            // From here on the service is away, so the editor can't look whether the photo has
            // arrived and has to say that it doesn't know.
            world.isServiceAway = true;
            return ScriptedHttp::fail(Failure::TimedOut);
        };
        // Each try of the comparison below also advances the clock by a second, which lets the
        // repeated looks take place.
        world.editor.gallery()->addGalleryPhoto();
        // After a lost answer it looks more than once.
        QTRY_COMPARE((world.clock.advance(std::chrono::seconds(1)), world.told()),
                     world.texts.text("error.outcome_unknown"));
        QVERIFY(!world.editor.isSaving());

        world.isServiceAway = false;
        // Photo 3 wasn't there before the first try. The second try finds it and takes it for the
        // photo already sent, so it reports success without another upload.
        world.showPhotos({1, 2, 3});
        world.dialogs.open.clear();
        world.editor.gallery()->addGalleryPhoto();
        QTRY_COMPARE(world.told(), world.texts.text("profile.success.image_uploaded"));
        QCOMPARE(world.requestsTo("upload_gallery_image").size(), 1);
        QTRY_COMPARE(world.editor.gallery()->images()->count(), 3);
    }

    // The network was gone before he sent it, so nobody knew which photos were there.
    void sendsAPhotoOnceTheNetworkIsBack()
    {
        EditorWorld world;
        world.showPhotos({1});
        world.replies["upload_gallery_image"] = {{"success", true}};
        world.open();
        world.isServiceAway = true;
        world.editor.gallery()->addGalleryPhoto();
        QTRY_VERIFY(!world.told().isEmpty());
        world.isServiceAway = false;
        world.dialogs.open.clear();
        world.editor.gallery()->addGalleryPhoto();
        QTRY_VERIFY(!world.told().isEmpty());
        QCOMPARE(world.told(), world.texts.text("profile.success.image_uploaded"));
        // Both tries together may make just one upload, which is the one after the network is
        // back.
        QCOMPARE(world.requestsTo("upload_gallery_image").size(), 1);
    }

    // An earlier answer was lost, so the service has more than the screen shows. That isn't what he sends now.
    void takesNoOlderPhotoForTheNewOne()
    {
        EditorWorld world;
        world.showPhotos({1});
        world.open();
        // The editor still shows only photo 1. If it compared the service's list with the screen,
        // photo 2 would look like the one being sent and a failure would be told as a success. The
        // same holds for the picture "earlier.jpg".
        world.showPhotos({1, 2});
        QJsonObject now = layla;
        now["PIC"] = "earlier.jpg";
        world.replies["get_registered_name"]["data"] = now;
        const auto answer = world.http.answer;
        world.http.answer = [&](const HttpRequest &request) {
            // This matches the calls for gallery photos and for the profile picture, and
            // everything else is answered as usual.
            return request.address.path().contains("/upload_") ? ScriptedHttp::fail(Failure::Offline) : answer(request);
        };
        const QString failed = world.texts.text("profile.error.upload_failed");
        world.editor.gallery()->addGalleryPhoto();
        QTRY_VERIFY2(world.told().startsWith(failed), qPrintable(world.told()));
        world.dialogs.open.clear();
        world.editor.pickAndUploadProfilePicture();
        QTRY_VERIFY2(world.told().startsWith(failed), qPrintable(world.told()));
    }

    void deletesAPhoto()
    {
        EditorWorld world;
        world.showPhotos({1, 2});
        world.open();
        // The first answer refuses, so the first attempt must send nothing. The second one agrees.
        world.dialogs.answers["ConfirmDialog"] = {false, true};
        world.editor.gallery()->deleteGalleryImage(2);
        QCOMPARE(world.requestsTo("delete_gallery_image.php").size(), 0);
        world.editor.gallery()->deleteGalleryImage(2);
        QCOMPARE(decodeJson(world.requestsTo("delete_gallery_image.php").value(0).body).toObject(),
                 (QJsonObject{{"image_id", 2}, {"ALK", "key"}}));
        // The scripted gallery still has both photos, so the count of one shows that the deleted
        // photo is taken off the list without reading it again.
        QCOMPARE(world.editor.gallery()->images()->count(), 1);
    }

    void tellsOfTheAccount_data()
    {
        QTest::addColumn<QJsonObject>("profile");
        QTest::addColumn<QStringList>("facts");
        const auto row = [](const char *name, const QJsonObject &profile, const QStringList &facts) {
            QTest::newRow(name) << profile << facts;
        };
        // The facts come in a fixed order: the state, then the dates. What the profile doesn't
        // have is left out, as the other rows show.
        row("dates", {{"is_active", 1}, {"created_at", "2024-03-05 10:00:00"}, {"updated_at", "2025-01-02"}},
            {"Active", "5 March 2024", "2 January 2025"});
        // When created_at is null, FDT supplies the date. The time of day isn't shown.
        row("older names", {{"is_active", 0}, {"FDT", "2024-03-05T10:00:00"}, {"created_at", QJsonValue()}},
            {"Inactive", "5 March 2024"});
        row("nothing told", {{"RT", "P"}}, {"Active"});
        // The text "1" doesn't count as the number 1, so the account is inactive. A date that
        // can't be read is shown as it stands, and an empty EXP is listed as not given, while a
        // missing one isn't listed.
        row("odd ones", {{"is_active", "1"}, {"created_at", "long ago"}, {"EXP", ""}},
            {"Inactive", "long ago", "Not given"});
    }
    void tellsOfTheAccount()
    {
        QFETCH(QJsonObject, profile);
        Translations texts;
        // The expected words and month names are English, so the language is fixed here.
        texts.setLocale("en");
        ProfileForm form(texts);
        form.load(profile);
        QStringList facts;
        for (const QVariant &fact : form.accountFacts())
            facts << fact.toMap()["value"].toString();
        QTEST(facts, "facts");
    }
};

QTEST_MAIN(ProfileEditorTest)
#include "test_profile_editor.moc"
