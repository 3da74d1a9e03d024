// Looking at other people's profiles, and the comments on their photos.
#include "ProfileParts.h"
#include "base/Assets.h"
#include "support/Places.h"
#include "support/RoomWorld.h"

#include <QTest>

using namespace std::chrono_literals;

namespace {

const QString ali = "user_2_77";

// A room with the user Layla, the registered member Ali and the guest Omar, and with the parts
// that profiles need. The service's replies are plain JSON that a test may change before the
// request that should get them.
struct ProfileWorld : RoomWorld, ProfileParts {
    // RoomWorld is the first base, so it is complete when ProfileParts receives it. The cast makes
    // clear which base is meant: this object is a ProfileParts too, so without it the copy
    // constructor would also come into question.
    ProfileWorld() : ProfileParts(static_cast<RoomWorld &>(*this))
    {
        // The token's reply has to be ready before enter(). The type "R" comes back later as
        // commenter_rt when the user writes a comment.
        replies["generate_token"].insert("is_registered", true);
        replies["generate_token"].insert("registration_type", "R");
        replies["get_registered_name"] = {
            {"success", true}, {"data", QJsonObject{{"display_name", "Ali"}, {"google_id", "g2"}, {"ALK", "key"}}}};
        replies["get_profile_gallery"] = {{"success", true},
                                          {"images", QJsonArray{QJsonObject{{"id", 5}, {"filename", "a.png"}}}}};
        replies["get_image_comments"] = {{"success", true}, {"comments", comments}};
        // Ali's registered name ends with an invisible character. It lets the tests tell the
        // registered name from "Ali", which is what menus show.
        enter({{.identity = ali, .name = "Ali\u200B", .metadata = R"({"is_registered": true, "RT": "P"})"},
               {.identity = "user_3_77", .name = "Omar", .metadata = R"({"is_guest": true})"}});
        // Entering the room makes calls and sends messages of its own. They are forgotten here, so
        // that a test finds only what it has caused itself.
        calls.clear();
        media().sent.clear();
    }

    // Goes through the opener as the program does, and takes the profile from the properties of
    // the panel opened last. The reference holds only as long as that profile lives, so a test
    // that closes the panel keeps a QPointer instead.
    OpenProfile &open(const QString &identity, const QString &name)
    {
        openers.open("profile", {{"identity", identity}, {"name", name}, {"hasProfile", true}});
        return *dialogs.latest["profile"].value<OpenProfile *>();
    }

    // The reply holds its own copy of the array, so changing the member alone would leave the
    // service's answer as it was.
    void setComments(const QJsonArray &now)
    {
        comments = now;
        replies["get_image_comments"]["comments"] = comments;
    }
    static QJsonObject comment(int id, const QString &name, const QString &text)
    {
        return {{"id", id}, {"commenter_name", name}, {"comment_text", text}};
    }

    // The record in the middle has an id that is no number, so two rows remain of the three. "
    // layla " differs from the user's name in case and spaces, and still counts as the user.
    QJsonArray comments{comment(1, "Omar", "Nice"), QJsonObject{{"id", "x"}}, comment(2, " layla ", "Yes")};
};

// Takes one field from each row and keeps what follows the last slash. An address that ends in
// "/vi1.png" becomes "vi1.png", and a text without a slash stays whole. A row without the field
// gives an empty text.
QStringList values(const QVariantList &rows, const QString &key)
{
    QStringList values;
    for (const QVariant &row : rows)
        values << row.toMap()[key].toString().section(u'/', -1);
    return values;
}

} // namespace

class ProfilesTest : public QObject
{
    Q_OBJECT

private Q_SLOTS:
    void initTestCase() { assets::setFolder(places::assets()); }

    // The panel opens at once. Meanwhile the service and the member are told of the visit.
    void opensAtOnceAndTellsHim()
    {
        ProfileWorld world;
        // An arrival that isn't set holds the replies back. The profile therefore stays in its
        // loading state for the checks below.
        world.http.arrival = Eventual<>();
        const OpenProfile &profile = world.open(ali, "Ali");
        QCOMPARE(world.dialogs.open, QStringList{"FloatingProfilePanel"});
        QVERIFY(profile.isLoading() && !profile.isOwn());
        // The visit is reported while the profile itself is still loading, so it doesn't depend on
        // that reply.
        QVERIFY(world.calls.contains("record_profile_view"));
        const auto &notice = world.media().sent.last();
        QCOMPARE(notice.message["action"], "profile_view");
        QCOMPARE(notice.message["targetName"], "Ali\u200B"); // as he is registered, not as menus show it
        QCOMPARE(notice.to, QStringList{ali});
        world.open(ali, "Ali Baba"); // from a list of accounts, whatever he calls himself in the room
        QCOMPARE(world.media().sent.last().message["targetName"], "Ali Baba");

        // Emptied first, as the visits above have left messages here. Looking at one's own profile
        // must add none.
        world.media().sent.clear();
        QVERIFY(world.open(world.self.identity, "Layla").isOwn());
        QVERIFY(world.media().sent.isEmpty());
    }

    void isOpenForWhoIsRegistered()
    {
        ProfileWorld world;
        // Asks whether the opener would offer a profile, without opening one. The default for
        // hasProfile stands for callers that know nothing about the person.
        const auto isOpen = [&](const QString &identity, bool hasProfile = false) {
            return world.openers.offers("profile", {{"identity", identity}, {"name", "x"}, {"hasProfile", hasProfile}});
        };
        QVERIFY(isOpen(ali) && isOpen(world.self.identity));
        // Omar is in the room but a guest, and nobody called user_9_77 is in it. Neither is enough
        // without the word of a list.
        QVERIFY(!isOpen("user_3_77") && !isOpen("user_9_77"));
        QVERIFY(isOpen("user_9_77", true)); // opened from a list that knows that he has a profile

        world.media().removeParticipant(ali); // his messages are still there
        world.media().removeParticipant("user_3_77");
        // Both have left five minutes ago. What the room knew about them still decides: Ali was
        // registered, Omar was not.
        world.clock.advance(std::chrono::minutes(5));
        QVERIFY(isOpen(ali) && !isOpen("user_3_77"));
        world.open(ali, "Ali");
        const auto isVisit = [](const HttpRequest &request) {
            return request.address.path().endsWith("record_profile_view");
        };
        // Takes the first report of a visit from the recorded requests. The panel was opened with
        // the name "Ali", but the service must get the registered name with its invisible
        // character.
        const QByteArray visit = std::ranges::find_if(world.http.requests, isVisit)->body;
        QCOMPARE(decodeJson(visit)["profile_name"], "Ali\u200B"); // the service doesn't know him as menus show him
    }

    void tellsWhatIsMissing()
    {
        ProfileWorld world;
        // A showcase with an odd user id and a number for its social part can't be read. The
        // profile is still known, only people() stays null, so one broken part doesn't take the
        // others with it.
        world.replies["showcase"] = {{"success", true}, {"user_id", "odd"}, {"social", 5}};
        world.replies["get_profile_gallery"] = {{"success", false}};
        OpenProfile &profile = world.open(ali, "Ali");
        QVERIFY(profile.isKnown() && !profile.people());
        QCOMPARE(profile.photosError(), world.texts.text("profile.view.photos_failed"));
        // A null list in a successful reply means that there are no photos. That isn't an error,
        // so the message of the failed attempt before has to disappear.
        world.replies["get_profile_gallery"] = {{"success", true}, {"images", QJsonValue()}}; // none
        profile.reloadPhotos();
        QCOMPARE(profile.photosError(), QString());

        // Without this the profile loaded above could be used again, and the refusal set up in the
        // next line would not be seen.
        world.profiles.clear();
        world.replies["get_registered_name"] = {{"success", false}};
        QCOMPARE(world.open(ali, "Ali").errorText(), world.texts.text("profile.view.not_found"));
    }

    // One tap on "try again" loads the profile, its photos and its showcase.
    void loadsAllPartsAgain()
    {
        ProfileWorld world;
        world.isServiceAway = true;
        OpenProfile &profile = world.open(ali, "Ali");
        QCOMPARE(profile.errorText(), world.texts.text("profile.view.load_failed"));
        world.isServiceAway = false;
        // An empty social object is enough for people() to exist, unlike the number in the test
        // above.
        world.replies["showcase"] = {{"success", true}, {"user_id", 2}, {"social", QJsonObject()}};
        profile.reload();
        QVERIFY(profile.isKnown() && !profile.photos().isEmpty() && profile.people());
    }

    void showsWhatHeSays()
    {
        const RoomWorld world;
        const auto cards = [&](const UserProfile &profile) {
            return values(buildProfileFieldCards(world.ui, profile), "value");
        };
        const QString unknown = world.texts.text("profile.name.placeholder");
        // A gender code that the program doesn't know is shown as it came. A blank text counts as
        // no text, and the placeholder takes its place. Three cards remain, so most fields without
        // a value get no card at all.
        QCOMPARE(cards({.genderCode = "X", .country = "  "}), (QStringList{unknown, "X", unknown}));
        const UserProfile full{.realName = "Ali",
                               .gender = Gender::Female,
                               .genderCode = "F",
                               .age = 30,
                               .country = "Jordan",
                               .livingIn = "Amman",
                               .relationship = "Single",
                               .work = "Baker"};
        QCOMPARE(cards(full), (QStringList{"Ali", "Female", "30 years", "Jordan", "Amman", "Single", "Baker"}));
        // The years are counted by birthdays. On the day before the twenty-fifth one he is still
        // 24, and on the day itself he is 25.
        QCOMPARE(ageInYears({2000, 6, 15}, {2025, 6, 14}), 24);
        QCOMPARE(ageInYears({2000, 6, 15}, {2025, 6, 15}), 25);
    }

    void countsHaveTheirPictures_data()
    {
        QTest::addColumn<QList<int>>("counts"); // views, presence, talk, bans
        QTest::addColumn<QStringList>("pictures");
        // A negative count gets the same picture as zero. Bans run the other way round: none gives
        // ban3.png, and more of them lead down to ban1.png.
        QTest::newRow("none") << QList{0, -5, 0, 0} << QStringList{"vi1.png", "av1.png", "mic1.png", "ban3.png"};
        // The bounds belong to the lower step. With 1000 views it is still vi1.png, and with 1001
        // it is vi2.png. Three bans give ban2.png, and a fourth gives ban1.png.
        QTest::newRow("up to the bound") << QList{1000, 500, 500, 3}
                                         << QStringList{"vi1.png", "av1.png", "mic1.png", "ban2.png"};
        QTest::newRow("beyond it") << QList{1001, 501, 501, 4}
                                   << QStringList{"vi2.png", "av2.png", "mic2.png", "ban1.png"};
        QTest::newRow("many") << QList{9001, 701, 6001, 4} << QStringList{"vi5.png", "av3.png", "mic5.png", "ban1.png"};
    }
    void countsHaveTheirPictures()
    {
        QFETCH(QList<int>, counts);
        QFETCH(QStringList, pictures);
        const RoomWorld world;
        const UserProfile profile{.views = counts[0], .presence = counts[1], .talk = counts[2], .bans = counts[3]};
        QCOMPARE(values(profileStats(world.ui, world.addresses, profile), "picture"), pictures);
    }

    // The member can write any text as his link.
    void linksLeadToWebPagesOnly()
    {
        const UserProfile profile{.facebook = "javascript:alert(1)",
                                  .twitter = "file:///etc/passwd",
                                  .tiktok = " tiktok.example/@ali ",
                                  .instagram = "https://instagram.example/ali"};
        QCOMPARE(values(socialLinks(profile), "name"), (QStringList{"TikTok", "Instagram"}));
        QCOMPARE(socialLinks(profile)[0].toMap()["address"].toUrl(), QUrl("https://tiktok.example/@ali"));
    }

    void findsPeopleByTheirNamesElsewhere()
    {
        // A bare name becomes an address at its network. A leading @ is dropped for Twitter and
        // added for TikTok, and the blank entry gives no link. "ali.7" has a dot and is still a
        // name, while "tiktok.example/@ali" above was taken as an address.
        const UserProfile profile{.facebook = " ", .twitter = "@layla", .tiktok = "ali.7", .instagram = "ليلى"};
        QList<QUrl> addresses;
        for (const QVariant &link : socialLinks(profile))
            addresses << link.toMap()["address"].toUrl();
        QCOMPARE(addresses, (QList<QUrl>{QUrl("https://twitter.com/layla"), QUrl("https://www.tiktok.com/@ali.7"),
                                         QUrl("https://www.instagram.com/ليلى")}));
    }

    // Whatever a reply holds, the user sees what can be shown of it, or that it can't be shown.
    void noReplyBreaksAnything_data()
    {
        QTest::addColumn<QString>("call");
        QTest::addColumn<QString>("list"); // the list in the reply that contains the record; empty when it is in "data"
        QTest::addColumn<QStringList>("keys");
        QTest::newRow("profile") << "get_registered_name" << QString()
                                 << QStringList{"id",  "display_name", "RT",  "GND", "formatted", "BDT", "age",
                                                "MOD", "PIC",          "VWS", "EXP", "is_active", "FCB", "INST"};
        QTest::newRow("photos") << "get_profile_gallery" << "images" << QStringList{"id", "filename", "url", "caption"};
        QTest::newRow("comments") << "get_image_comments" << "comments"
                                  << QStringList{"id",           "commenter_name", "comment_type",
                                                 "comment_text", "emoji",          "commented_at"};
    }
    // Puts each odd value into each field in turn. The row for the profile alone gives 14 keys
    // times 15 values, which is 210 replies.
    void noReplyBreaksAnything()
    {
        QFETCH(QString, call);
        QFETCH(QString, list);
        QFETCH(QStringList, keys);
        // One value for each way to go wrong: other types, numbers that don't fit an integer,
        // schemes and paths that must not be followed, a very long text, half of a surrogate pair,
        // a mark that turns the writing direction, and a date that doesn't exist.
        const QJsonArray oddValues{QJsonValue(),
                                   true,
                                   -1,
                                   1.5,
                                   1e300,
                                   "",
                                   "javascript:alert(1)",
                                   "file:///etc/passwd",
                                   "../../../x",
                                   QString(70'000, u'ا'),
                                   QString(QChar(0xD83D)),
                                   "\u202Eabc",
                                   "9999-99-99",
                                   QJsonArray{1},
                                   QJsonObject{{"gender_label", 1}}};
        ProfileWorld world;
        const QJsonObject usual = world.replies[call];
        for (const QString &key : std::as_const(keys)) {
            for (const QJsonValue &odd : oddValues) {
                // When the key is "id" or "filename", the later entry replaces the usual one, as
                // an object holds each key once.
                const QJsonObject record{{"id", 5}, {"filename", "a.png"}, {key, odd}};
                // Puts the usual reply back first, so that a round has no other oddity than its
                // own.
                world.replies[call] = usual;
                // A profile is a single record under "data". The lists get the record and also the
                // bare odd value as a second entry, which needn't be an object at all.
                world.replies[call][list.isEmpty() ? "data" : list] =
                    list.isEmpty() ? QJsonValue(record) : QJsonArray{record, odd};
                // Otherwise a later round could show the profile of an earlier one instead of
                // reading the new reply.
                world.profiles.clear();
                // Ali's profile, which isn't the user's own
                const auto profile = std::make_unique<OpenProfile>(world.needs, world.room, "Ali", ali, false);
                PhotoComments &comments = *profile->comments(5);
                comments.reload();
                // Exactly one of the two must hold. A profile that is neither known nor has an
                // error text would leave the panel empty without a word.
                QVERIFY(profile->isKnown() != !profile->errorText().isEmpty());
                // Reads the properties by way of the meta-object, as QML would. The results aren't
                // compared: the point is that no getter fails on what the reply has left behind.
                // The cards below are read for the same reason.
                for (const QObject *object : std::initializer_list<const QObject *>{profile.get(), &comments}) {
                    for (int i = 0; i < object->metaObject()->propertyCount(); ++i)
                        object->metaObject()->property(i).read(object);
                }
                for (int row = 0; row < comments.rows()->count(); ++row)
                    comments.rows()->data(comments.rows()->index(row), CardRows::Card);
            }
        }
    }

    void readsAndWritesComments()
    {
        ProfileWorld world;
        PhotoComments &comments = *world.open(ali, "Ali").comments(5);
        comments.loadOnce();
        comments.loadOnce();
        QCOMPARE(world.calls.count("get_image_comments"), 1);
        QCOMPARE(comments.rows()->count(), 2); // without the odd one
        const auto mayDelete = [&](int row) {
            return comments.rows()->data(comments.rows()->index(row), CardRows::Card).toMap()["mayDelete"].toBool();
        };
        // The first comment is Omar's and the second the user's own. On somebody else's photo the
        // user may take back only the own one.
        QVERIFY(!mayDelete(0) && mayDelete(1));

        QVERIFY(comments.mayWrite());
        comments.write("  ");
        QVERIFY(!world.calls.contains("add_image_comment.php"));
        comments.write(" Lovely & bright ");
        const auto isPost = [](const HttpRequest &request) {
            return request.address.path().endsWith("add_image_comment.php");
        };
        const QByteArray body = std::ranges::find_if(world.http.requests, isPost)->body;
        // The text is trimmed before it is sent. Its ampersand has to be encoded, or the form
        // would end the comment there and begin a new field.
        QCOMPARE(
            body,
            "session_token=session&gallery_id=5&commenter_name=Layla&commenter_rt=R&comment_type=text&comment_text=Lovely%20%26%20bright");
        QCOMPARE(world.notices.text(), world.texts.text("profile.view.comment_sent"));
    }

    // He closes the panel before the service has answered.
    void sendsACommentAlsoWhenThePanelCloses()
    {
        ProfileWorld world;
        // Turns null when the profile is deleted, which is what the last line waits for.
        QPointer<OpenProfile> profile = &world.open(ali, "Ali");
        profile->comments(5)->reload();
        auto panel = std::make_unique<QObject>();
        profile->setOwner(panel.get());
        // Keeps a handle on the arrival that the next request waits for. It shares its state with
        // the one in the service, so it can still be set after the service's has been reset.
        const Eventual<> arrival = world.http.arrival.emplace();
        profile->comments(5)->write("Lovely");
        world.dialogs.answer("FloatingProfilePanel", std::nullopt);
        panel.reset();
        // New requests are answered at once from here on. The comment sent before still waits for
        // its own arrival.
        world.http.arrival.reset();
        PhotoComments &again = *world.open(ali, "Ali").comments(5);
        again.reload();
        // This is another profile object than the one that sent the comment. The state of sending
        // belongs to the photo, so reopening the panel doesn't invite the user to send the comment
        // twice.
        QVERIFY(again.isSending());
        const auto loaded = world.calls.count("get_image_comments");
        arrival.set();
        QVERIFY(!again.isSending());
        QVERIFY(world.calls.count("get_image_comments") > loaded); // the comment is in the list now
        QCOMPARE(world.notices.text(), world.texts.text("profile.view.comment_sent"));
        // The closed profile had to live on until its comment was sent. Now nothing holds it, and
        // it is deleted through the event loop, which is why this line waits.
        world.clock.advance(1s);
        QTRY_VERIFY(!profile);
    }

    // The service has stored the comment, but its answer is lost, and then the list can't be loaded either.
    void aLostAnswerDoublesNothing()
    {
        ProfileWorld world;
        PhotoComments &comments = *world.open(ali, "Ali").comments(5);
        comments.reload();
        // Kept so that the service can be brought back later. The replacement below fails each
        // request, including those that look for the comment in the list, and counts the attempts
        // to post.
        const auto answer = world.http.answer;
        int posts = 0;
        world.http.answer = [&](const HttpRequest &request) {
            posts += request.address.path().endsWith("add_image_comment.php");
            return ScriptedHttp::fail(Failure::TimedOut);
        };
        comments.write("Lovely");
        world.clock.advance(std::chrono::seconds(30)); // it looks for it more than once
        QCOMPARE(world.notices.text(), world.texts.text("error.outcome_unknown"));
        world.http.answer = answer;
        // The comment appears with id 3, which wasn't in the list loaded before the first attempt.
        // Writing the same text again finds it there and reports success without posting.
        world.setComments({ProfileWorld::comment(3, "Layla", "Lovely")});
        comments.write("Lovely");
        QCOMPARE(world.notices.text(), world.texts.text("profile.view.comment_sent"));
        // The count covers the time of the failures, and the recorded calls in the next line cover
        // the time after it. Only both together show that there was a single post.
        QCOMPARE(posts, 1);
        QVERIFY(!world.calls.contains("add_image_comment.php"));

        // He may write the same comment a second time.
        comments.write("Lovely");
        QVERIFY(world.calls.contains("add_image_comment.php"));
    }

    void theOwnerTidiesUp()
    {
        ProfileWorld world;
        world.replies["get_registered_name"] = {
            {"success", true}, {"data", QJsonObject{{"display_name", "Layla"}, {"google_id", "g7"}, {"ALK", "key"}}}};
        // The user opens the own profile, so the photo is the user's too. That gives the right to
        // remove what others wrote under it.
        PhotoComments &comments = *world.open(world.self.identity, "Layla").comments(5);
        comments.reload();
        // The answer to the question has to be waiting before the row is chosen. The shorter list
        // is also set in advance, because the comments are loaded again after the deletion.
        world.dialogs.answers["ConfirmDialog"] << QVariant(true);
        world.setComments({ProfileWorld::comment(2, "Layla", "Yes")});
        comments.rows()->choose(0, {});
        const auto isErasure = [](const HttpRequest &request) {
            return request.address.path().endsWith("delete_image_comment.php");
        };
        // The first row is Omar's comment with id 1. The key comes from the profile's own reply
        // above, so the deletion works only once that has been loaded.
        QCOMPARE(std::ranges::find_if(world.http.requests, isErasure)->body, "comment_id=1&ALK=key");
        QCOMPARE(comments.rows()->count(), 1);
    }
};

QTEST_GUILESS_MAIN(ProfilesTest)
#include "test_profiles.moc"
