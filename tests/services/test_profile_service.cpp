/*
 * Checks how ProfileService fetches profiles and galleries, turns the service's loose records into
 * typed values, and keeps them for a while. World wires a real ServiceApi, session and
 * ProfileService to a scripted HTTP layer, which answers each request with the current value of
 * reply. A case changes reply, the session or the clock, asks again, and compares the result and
 * the number of requests. Some cases call the parsing functions directly, without World.
 */
#include "services/ProfileService.h"
#include "support/ManualClock.h"
#include "support/Platform.h"
#include "support/Wait.h"

#include <QTest>

using namespace std::chrono_literals;

namespace {

// readUserProfile() tells what these short keys mean. "ALK" is the key with which the owner changes his profile.
QJsonObject fullProfile()
{
    // The values are untidy on purpose of the checks below: spaces around the gender, a time
    // behind the birth date and the age as a text must all be read correctly.
    return {
        {"id", 1201},      {"display_name", "ليلى"},       {"google_id", "g1"}, {"ALK", "key"}, {"RT", "P"},
        {"GND", " male "}, {"BDT", "1990-05-17 08:00:00"}, {"age", "34"},       {"VWS", 12},    {"name_bg", "r3.png"}};
}

struct World {
    World()
    {
        // The reply is looked up at each request, so a case can change it later. The lambda holds
        // this object's address, so a World must stay where it was built.
        http.answer = [this](const HttpRequest &) { return ScriptedHttp::json(reply); };
        // The clock counts milliseconds and the session's end is given in seconds, here one hour
        // ahead.
        session.saveSession("token", clock.msSinceEpoch() / 1000 + 3600, {.id = 1201, .googleId = "g1"});
    }

    std::optional<UserProfile> profile(const QString &name = "ليلى", ProfileService::Age age = ProfileService::Recent)
    {
        return wait(profiles.fetchRegisteredProfile(name, age));
    }

    ManualClock clock;
    ScriptedHttp http;
    ServiceAddresses addresses{"https://tavu.example"};
    ServiceTime time{clock};
    ServiceApi api{time, http, addresses, "key"};
    MemoryStorage storage;
    MemoryPreferences preferences;
    SecureSessionStore session{clock, storage, preferences};
    // Members are built in the order of declaration, so each one comes after those that it is
    // given.
    ProfileService profiles{clock, api, session};
    QJsonObject reply{{"success", true}, {"data", fullProfile()}};
};

} // namespace

class ProfileServiceTest : public QObject
{
    Q_OBJECT

private Q_SLOTS:
    void readsWhoSomebodyIs()
    {
        World world;
        // The spaces are cut off before the name is encoded. A name of nothing but spaces gives no
        // profile and, as the count at the end shows, no request.
        const auto profile = world.profile(" ليلى ");
        QCOMPARE(world.http.body(), QJsonObject({{"display_name", encodeB64Text("ليلى")}, {"increment_views", false}}));
        QCOMPARE(profile->accountType, RegistrationType::Premium);
        QCOMPARE(profile->gender, Gender::Male);
        QCOMPARE(profile->birthDate, QDate(1990, 5, 17));
        QCOMPARE(profile->age, 34);
        QVERIFY(isProfileUsable(*profile, world.clock));
        QVERIFY(!world.profile("  "));
        QCOMPARE(world.http.requests.size(), 1);
    }

    // The service sends the key with every profile, but only that of the user's own may be kept.
    void keepsTheKeyOfTheOwnProfileOnly()
    {
        World world;
        QCOMPARE(world.profile()->editKey(), "key");
        QJsonObject other = fullProfile();
        other["google_id"] = "g2";
        world.reply["data"] = other;
        // Another name is asked for, because the profile fetched above would still count as
        // recent.
        QVERIFY(world.profile("سارة")->own.isEmpty());

        // Signed in with Apple
        world.session.saveSession("token", world.clock.msSinceEpoch() / 1000 + 3600, {.id = 1201});
        // This session has no Google id, so the account number 1201 must show whose profile it is.
        // Newest is needed, as the clock stands still and Recent would give the profile kept from
        // before.
        QCOMPARE(world.profile("ليلى", ProfileService::Newest)->editKey(), "key");
        other["id"] = 1202;
        world.reply["data"] = other;
        QVERIFY(world.profile("عمر")->own.isEmpty());
    }

    void refusesOddRecords_data()
    {
        QTest::addColumn<QJsonObject>("odd");
        QTest::newRow("a number for a text") << QJsonObject{{"RNM", 5}};
        // The views must be a number, although the age is accepted as a text in fullProfile().
        QTest::newRow("a text for a number") << QJsonObject{{"VWS", "12"}};
        QTest::newRow("a list for a text") << QJsonObject{{"formatted", QJsonObject{{"gender_label", QJsonArray{1}}}}};
    }
    void refusesOddRecords()
    {
        QFETCH(QJsonObject, odd);
        World world;
        world.reply["data"] = odd;
        // One wrong type spoils the whole record: the call has to throw and not return a profile
        // with a gap.
        QVERIFY_THROWS_EXCEPTION(FailureError, world.profile());
    }

    void tellsWhetherItCanBeShown()
    {
        ManualClock clock;
        const auto isUsable = [&](const QJsonObject &reply) { return isProfileUsable(readUserProfile(reply), clock); };
        // A record that names neither a state nor an end has no restriction.
        QVERIFY(isUsable({}));
        QVERIFY(!isUsable({{"is_active", 2}}));
        QVERIFY(isUsable({{"is_active", 1.5}})); // a fraction is cut off
        // The dates are reckoned from the manual clock, which isProfileUsable() is given, and not
        // from the computer's time.
        const QDateTime now = QDateTime::fromMSecsSinceEpoch(clock.msSinceEpoch());
        QVERIFY(isUsable({{"EXP", now.addSecs(60).toString(Qt::ISODate)}}));
        QVERIFY(!isUsable({{"EXP", now.addSecs(-60).toString(Qt::ISODate)}}));
    }

    void readsTheMood_data()
    {
        QTest::addColumn<QString>("mood");
        QTest::addColumn<bool>("hasMarker");
        QTest::addColumn<QString>("text");
        QTest::newRow("nothing") << " " << false << "";
        // Four dots stand for a golden mark in place of a text.
        QTest::newRow("marker") << "gold....on air" << true << "";
        // Only the part before the first » is the text, and the spaces around it go.
        QTest::newRow("first part") << " on air » r3 » x" << false << "on air";
        QTest::newRow("nothing before the mark") << "» r3" << false << "";
        // Each moon takes two UTF-16 units, so the limit must count 35 whole characters. Cutting
        // after 35 units would leave 17 moons and half of another.
        QTest::newRow("too long") << QString("🌙").repeated(40) << false << QString("🌙").repeated(35);
    }
    void readsTheMood()
    {
        QFETCH(QString, mood);
        QFETCH(bool, hasMarker);
        QFETCH(QString, text);
        QCOMPARE(parseProfileMood(mood), (ProfileMood{hasMarker, text}));
    }

    void keepsWhatCameLately()
    {
        World world;
        world.profile();
        // After 29 s the kept profile still serves. One second later, at 30 s, it is too old and
        // the second request goes out.
        world.clock.advance(29s);
        world.profile();
        QCOMPARE(world.http.requests.size(), 1);
        world.clock.advance(1s);
        world.profile();
        QCOMPARE(world.http.requests.size(), 2);

        // When the service doesn't answer, an older profile is shown. It isn't given to somebody who wants to change
        // the profile.
        world.clock.advance(1h);
        world.http.answer = [](const HttpRequest &) { return ScriptedHttp::fail(Failure::Offline); };
        QVERIFY(world.profile());
        // Newest must fail here and not fall back on the old profile. The last check fails for
        // another reason: this name was never fetched, so there is nothing to fall back on.
        QVERIFY_THROWS_EXCEPTION(FailureError, world.profile("ليلى", ProfileService::Newest));
        QVERIFY_THROWS_EXCEPTION(FailureError, world.profile("سارة"));
    }

    void forgetsWhatWasAskedForBeforeAChange()
    {
        World world;
        // Holds back the reply until set(), so that clear() comes while the request is still under
        // way.
        world.http.arrival = Eventual<>();
        Scope flows;
        flows.run([&]() -> Task<> { co_await world.profiles.fetchRegisteredProfile("ليلى"); });
        world.profiles.clear();
        world.http.arrival->set();
        QVERIFY(!flows.isRunning());
        world.clock.advance(1s);
        world.profile();
        // Only 1 s has passed, so a late reply that was kept despite clear() would have saved the
        // second request.
        QCOMPARE(world.http.requests.size(), 2);
    }

    void leavesOutOddPhotos()
    {
        World world;
        const auto gallery = [&] { return wait(world.profiles.fetchProfileGallery("ليلى الحربي")); };
        world.reply = {
            {"success", true},
            {"images", QJsonArray{QJsonObject{{"id", 7}, {"filename", "a.png"}, {"caption", " sea "}}, 5, QJsonObject{},
                                  QJsonObject{{"id", "8"}, {"filename", 3}, {"url", "https://cdn.example/b.png"}}}}};
        // The bare 5 and the empty object are dropped. The last entry survives: its id is read
        // from a text, and as its filename is no text, the url is used.
        const QList<ProfileGalleryImage> photos = gallery();
        QCOMPARE(photos, (QList<ProfileGalleryImage>{{7, "https://tavu.example/profile/profiles_images/a.png", "sea"},
                                                     {8, "https://cdn.example/b.png", ""}}));
        // The name has a space, which must be encoded in the address.
        QVERIFY(world.http.requests.last().address.toEncoded().contains("%20"));

        // None at all is another thing than photos that can't be had.
        world.profiles.clear();
        world.reply["images"] = QJsonObject();
        QVERIFY_THROWS_EXCEPTION(FailureError, gallery());
        world.reply["images"] = QJsonArray();
        QVERIFY(gallery().isEmpty());
    }
};

QTEST_GUILESS_MAIN(ProfileServiceTest)
#include "test_profile_service.moc"
